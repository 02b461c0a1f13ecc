import { Injectable } from '@angular/core';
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

  async isConnected(): Promise<boolean> {
    return (await NetworkPlugin.getStatus()).connected;
  }
}
