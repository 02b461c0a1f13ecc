import { inject, Injectable } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';

/**
 * Covers the screen while something runs, and is gone before the outcome shows. Until it stands, a second tap
 * can reach the button again: ask `isBusy` first.
 */
@Injectable({ providedIn: 'root' })
export class BusyOverlay {
  private readonly overlays = inject(LoadingController);
  isBusy = false;

  async during<T>(work: () => Promise<T>): Promise<T> {
    this.isBusy = true;
    try {
      const overlay = await this.overlays.create();
      await overlay.present();
      try {
        return await work();
      } finally {
        await overlay.dismiss();
      }
    } finally {
      this.isBusy = false;
    }
  }
}
