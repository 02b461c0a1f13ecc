/** Where words are put together from signs, "Go" ends a word first. iPhones only tell by the code. */
export function endsWord(event: Event): boolean {
  const { isComposing, keyCode } = event as KeyboardEvent;
  return isComposing || keyCode === 229;
}

/** Whether "Go" on the phone's keyboard was meant for a field. In an area it starts a new row. */
export function endsField(event: Event): boolean {
  const { target } = event;
  const isTyped = target instanceof HTMLInputElement && !['file', 'color'].includes(target.type);
  return isTyped && !event.defaultPrevented && !endsWord(event);
}

/** "Go" ends a field, and not the whole record: that may be far from done. */
export function endField(event: Event): void {
  if (!endsField(event)) return;
  event.preventDefault();
  (event.target as HTMLInputElement).blur();
}

/** Ends what is still being written. On iPhones a tap on a button leaves the field in use. */
export const leaveField = (): void =>
  document.querySelector<HTMLElement>('input:focus, textarea:focus')?.blur();
