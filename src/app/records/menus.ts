import { inject, Injectable } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { type TextKey, Texts } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import { nameOfOpener } from './opener';

export interface MenuEntry {
  label?: TextKey;
  /** Words that are no text of the app's. */
  text?: string;
  /** Left out, the entry is always there. */
  if?: boolean;
  /** Stands in red: it takes something away for good. */
  isDestructive?: boolean;
  choose: () => unknown;
}

/** Menus of actions that rise from the foot of the screen. The last entry is always "Cancel". */
@Injectable({ providedIn: 'root' })
export class Menus {
  private readonly sheets = inject(ActionSheetController);
  private readonly texts = inject(Texts);
  private readonly toasts = inject(TavToastService);
  private isOpen = false;

  async open(entries: readonly MenuEntry[]): Promise<void> {
    if (this.isOpen) return;
    this.isOpen = true;
    // It would lie over the lowest entries.
    this.toasts.hide();
    try {
      const sheet = await this.sheets.create({
        mode: 'ios',
        htmlAttributes: { 'aria-label': nameOfOpener() ?? this.texts.of('more') },
        buttons: [
          ...entries
            .filter((entry) => entry.if ?? true)
            .map(({ label, text, isDestructive, choose }) => ({
              text: label ? this.texts.of(label) : text,
              role: isDestructive ? 'destructive' : undefined,
              handler: () => void choose(),
            })),
          { text: this.texts.of('cancel'), role: 'cancel', icon: 'close-outline' },
        ],
      });
      await sheet.present();
      await sheet.onWillDismiss();
    } finally {
      this.isOpen = false;
    }
  }
}
