import { inject, Injectable } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { Texts } from '../core/texts';

export interface MenuEntry {
  text: string;
  choose: () => unknown;
}

/** Menus of actions that rise from the foot of the screen. The last entry is always "Cancel". */
@Injectable({ providedIn: 'root' })
export class Menus {
  private readonly sheets = inject(ActionSheetController);
  private readonly texts = inject(Texts);

  /** Entries that don't apply may come as false. */
  async open(entries: (MenuEntry | false)[]): Promise<void> {
    const sheet = await this.sheets.create({
      mode: 'ios',
      buttons: [
        ...entries
          .filter((entry) => entry !== false)
          .map(({ text, choose }) => ({ text, handler: () => void choose() })),
        { text: this.texts.of('cancel'), role: 'cancel', icon: 'close-outline' },
      ],
    });
    await sheet.present();
  }
}
