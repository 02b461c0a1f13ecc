/** Arrow keys lead from one button of a group to the next, and round: from tab to tab, from choice to choice. */
export function followArrowKeys(event: KeyboardEvent): void {
  const group = event.currentTarget as HTMLElement;
  const buttons = [...group.querySelectorAll<HTMLElement>('button:enabled')];
  const at = buttons.indexOf(event.target as HTMLElement);
  const by = stepOf(event.key);
  if (at < 0 || !by) return;
  // It would scroll, too.
  event.preventDefault();
  buttons.at((at + by) % buttons.length)!.focus();
}

function stepOf(key: string): number {
  const isMirrored = document.dir === 'rtl';
  if (key === 'ArrowDown' || key === (isMirrored ? 'ArrowLeft' : 'ArrowRight')) return 1;
  if (key === 'ArrowUp' || key === (isMirrored ? 'ArrowRight' : 'ArrowLeft')) return -1;
  return 0;
}
