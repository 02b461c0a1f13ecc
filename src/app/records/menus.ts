import { inject, Injectable } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { type TextKey, Texts } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import { followArrowKeys } from './pieces/arrow-keys';
import { controlInUse, nameOfOpener } from './opener';

export interface MenuAction {
  label?: TextKey;
  /** Words that are no text of the app's. */
  text?: string;
  /** Left out, the action is always there. */
  if?: boolean;
  /** Stands in red: it takes something away for good. */
  isDestructive?: boolean;
  /** Is marked as what holds now. */
  isChosen?: boolean;
  choose: () => unknown;
}

/** Menus of actions that rise from the foot of the screen. The last entry is always "Cancel". */
@Injectable({ providedIn: 'root' })
export class Menus {
  private readonly sheets = inject(ActionSheetController);
  private readonly texts = inject(Texts);
  private readonly toasts = inject(TavToastService);
  private isOpen = false;

  async open(actions: readonly MenuAction[]): Promise<void> {
    if (this.isOpen) return;
    this.isOpen = true;
    const opener = controlInUse();
    // It would lie over the lowest entries.
    this.toasts.hide();
    try {
      const sheet = await this.sheets.create({
        mode: 'ios',
        cssClass: 'rising',
        htmlAttributes: { 'aria-label': nameOfOpener() ?? this.texts.of('more') },
        buttons: [
          ...actions
            .filter((action) => action.if ?? true)
            .map(({ label, text, isDestructive, isChosen, choose }) => ({
              text: label ? this.texts.of(label) : text,
              role: isDestructive ? 'destructive' : isChosen ? 'selected' : undefined,
              htmlAttributes: isChosen ? { 'aria-current': 'true' } : undefined,
              handler: () => {
                void choose();
                // What opens next hands the focus back to where it was, and the menu's entry is gone by then.
                opener?.focus({ preventScroll: true });
              },
            })),
          { text: this.texts.of('cancel'), role: 'cancel', icon: 'close-outline' },
        ],
      });
      sheet.addEventListener('keydown', followArrowKeys);
      takeOneTap(sheet);
      // Whoever goes back while it rises closes it in the moment in which it stands.
      const leaving = sheet.onWillDismiss();
      await sheet.present();
      sheet.classList.remove('rising');
      await leaving;
      // A menu that was still rising has taken it again.
      if (sheet.contains(document.activeElement)) opener?.focus({ preventScroll: true });
    } finally {
      this.isOpen = false;
    }
  }
}

/** A menu that goes down brings other entries under the finger. What was tapped first holds. */
function takeOneTap(sheet: HTMLElement): void {
  let isTapped = false;
  const take = (tap: MouseEvent) => {
    if (isTapped) tap.stopPropagation();
    isTapped ||= !!(tap.target as Element).closest('button, ion-backdrop');
  };
  sheet.addEventListener('click', take, { capture: true });
}
