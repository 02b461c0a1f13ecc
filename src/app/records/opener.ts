/** The control that has the focus. The kit's controls take it within. */
export function controlInUse(): HTMLElement | null {
  const control = document.activeElement;
  return (control?.shadowRoot?.activeElement ?? control) as HTMLElement | null;
}

/** What the control is called that was used last: whatever it opens goes by the same name. */
export function nameOfOpener(): string | undefined {
  const control = document.activeElement;
  if (!control || control === document.body) return undefined;
  // The kit's controls hold their name within.
  const within = controlInUse()!;
  // A field is called by its label, without its value.
  const words = control.querySelector('.label') ?? control;
  return within.getAttribute('aria-label') ?? words.textContent?.trim();
}
