/** "Go" on the phone's keyboard ends a field, and not the whole record: that may be far from done. */
export function endField(event: Event): void {
  if (event.defaultPrevented || !(event.target instanceof HTMLInputElement)) return;
  event.preventDefault();
  event.target.blur();
}
