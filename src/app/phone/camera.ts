import { inject, Injectable } from '@angular/core';
import { Phone } from './phone';

@Injectable({ providedIn: 'root' })
export class Camera {
  private readonly phone = inject(Phone);

  /** One photo as a data address. It fails when the user thinks better of it. */
  async takePhoto(): Promise<string | undefined> {
    const { Camera: plugin, CameraResultType, CameraSource } = await import('@capacitor/camera');
    if (!this.phone.isPhoneApp) {
      // A browser has no camera screen of its own; these elements stand in for it.
      const { defineCustomElements } = await import('@ionic/pwa-elements/loader');
      await defineCustomElements(window);
    }
    const photo = await plugin.getPhoto({
      source: CameraSource.Camera,
      resultType: CameraResultType.DataUrl,
      quality: 90,
      allowEditing: true,
    });
    return photo.dataUrl;
  }
}
