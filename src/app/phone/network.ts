import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Network as NetworkPlugin } from '@capacitor/network';
import { fromEvent, map, merge, Observable } from 'rxjs';

/** A browser answers by itself: the plugin's code would come too late for a network lost at the start. */
@Injectable({ providedIn: 'root' })
export class Network {
  readonly changes: Observable<boolean> = Capacitor.isNativePlatform()
    ? new Observable((subscriber) => {
        const listener = NetworkPlugin.addListener('networkStatusChange', ({ connected }) =>
          subscriber.next(connected),
        );
        return () => void listener.then((handle) => handle.remove());
      })
    : merge(fromEvent(window, 'online'), fromEvent(window, 'offline')).pipe(
        map(({ type }) => type === 'online'),
      );

  async isConnected(): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return navigator.onLine;
    return (await NetworkPlugin.getStatus()).connected;
  }
}
