import { inject, Injectable } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';

/** Covers the screen while something runs, and is gone before the outcome shows. */
@Injectable({ providedIn: 'root' })
export class BusyOverlay {
  private readonly overlays = inject(LoadingController);

  async during<T>(work: () => Promise<T>): Promise<T> {
    const overlay = await this.overlays.create();
    await overlay.present();
    try {
      return await work();
    } finally {
      await overlay.dismiss();
    }
  }
}
