/*
 * Wraps the push plugin: it reads and asks for the permission, registers the phone and passes the
 * plugin's events to one PushListeners object. The token isn't returned by register but arrives as
 * an event, so listen has to come first.
 */
import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { PushNotifications } from '@capacitor/push-notifications';

export interface PushListeners {
  token(token: string): void;
  failed(error: unknown): void;
  received(): void;
  tapped(data: unknown): void;
}

@Injectable({ providedIn: 'root' })
export class Push {
  async permission(): Promise<'granted' | 'undecided' | 'refused'> {
    const { receive } = await PushNotifications.checkPermissions();
    if (receive === 'granted') return 'granted';
    // Both 'prompt' and 'prompt-with-rationale' count as undecided; 'denied' becomes 'refused'.
    return receive.startsWith('prompt') ? 'undecided' : 'refused';
  }

  async askPermission(): Promise<void> {
    await PushNotifications.requestPermissions();
  }

  register(): Promise<void> {
    return PushNotifications.register();
  }

  /** Takes the app's notifications out of the phone's tray. */
  async clearTray(): Promise<void> {
    if (Capacitor.isNativePlatform()) await PushNotifications.removeAllDeliveredNotifications();
  }

  /**
   * The handles aren't kept, so a second call would report each event twice.
   */
  async listen(to: PushListeners): Promise<void> {
    await PushNotifications.addListener('registration', ({ value }) => to.token(value));
    await PushNotifications.addListener('registrationError', (error) => to.failed(error));
    await PushNotifications.addListener('pushNotificationReceived', () => to.received());
    await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
      to.tapped(notification.data),
    );
  }
}
