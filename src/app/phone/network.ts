import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Network as NetworkPlugin } from '@capacitor/network';
import { Observable } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class Network {
  readonly changes = new Observable<boolean>((subscriber) => {
    const listener = NetworkPlugin.addListener('networkStatusChange', ({ connected }) =>
      subscriber.next(connected),
    );
    return () => void listener.then((handle) => handle.remove());
  });

  /** Every request asks, so a browser answers by itself instead of fetching the plugin's code first. */
  async isConnected(): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return navigator.onLine;
    return (await NetworkPlugin.getStatus()).connected;
  }
}
