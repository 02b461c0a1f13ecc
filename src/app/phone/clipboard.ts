/*
 * Copies text through the Clipboard API, and through a copy command if that is refused.
 */
import { Injectable } from '@angular/core';

@Injectable({ providedIn: 'root' })
export class Clipboard {
  async write(text: string): Promise<void> {
    try {
      await navigator.clipboard.writeText(text);
    } catch (error) {
      // Android's web view allows nobody the new way.
      if (!copyTheOldWay(text)) throw error;
    }
  }
}

function copyTheOldWay(text: string): boolean {
  let isCopied = false;
  const fill = (event: ClipboardEvent) => {
    event.preventDefault();
    event.clipboardData?.setData('text/plain', text);
    isCopied = true;
  };
  // The event fires during execCommand, so isCopied is settled before the return. Removing the
  // listener keeps later copies by the user untouched.
  document.addEventListener('copy', fill);
  document.execCommand('copy');
  document.removeEventListener('copy', fill);
  return isCopied;
}
