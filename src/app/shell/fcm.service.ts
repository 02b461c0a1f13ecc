import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { Connections } from '../core/connections';
import { rewriteCrmLink } from '../core/crm-links';
import { sendAppEvent } from '../core/events';
import { sameId } from '../core/values';
import { NotificationApiService } from '../home/notifications/notification-api.service';
import { Device } from '../phone/device';
import { Phone } from '../phone/phone';
import { Push } from '../phone/push';

/** What the CRM puts into a push notification. */
interface PushPayload {
  action_url?: string;
  domain?: string;
  identifier?: string;
}

/** Registers this phone for push notifications and follows the ones that are tapped. */
@Injectable({ providedIn: 'root' })
export class FcmService {
  private readonly push = inject(Push);
  private readonly phone = inject(Phone);
  private readonly device = inject(Device);
  private readonly router = inject(Router);
  private readonly session = inject(AuthenticationService);
  private readonly connections = inject(Connections);
  private readonly notifications = inject(NotificationApiService);
  private listening = false;

  async initPush(): Promise<void> {
    await this.phone.ready();
    if (this.phone.isPhoneApp) await this.registerPush();
  }

  /** An undecided user is asked now; the registration then follows the next time somebody is signed in. */
  async registerPush(): Promise<void> {
    void this.push.permission().then((permission) => {
      if (permission === 'granted') return this.push.register();
      if (permission === 'undecided') return this.push.askPermission();
      return console.info('Push notifications are not allowed');
    });
    if (this.listening) return;
    this.listening = true;
    await this.push.listen({
      token: (token) => void this.registerDevice(token),
      failed: (error) => console.error('No push registration', error),
      received: () => console.info('A push notification arrived'),
      tapped: (payload) => void this.follow((payload ?? {}) as PushPayload),
    });
  }

  async navigateTo(url: string): Promise<void> {
    try {
      await this.router.navigateByUrl(url);
    } catch (error) {
      console.warn('A notification led nowhere', error);
    }
  }

  private async registerDevice(token: string): Promise<void> {
    const additional_data = JSON.stringify(await this.device.info());
    const device_id = await this.device.id();
    const registration = this.notifications.storeDevice({ token, device_id, additional_data });
    await firstValueFrom(registration).catch(() => undefined);
  }

  private async follow({ action_url, domain, identifier = '' }: PushPayload): Promise<void> {
    await this.phone.ready();
    if (!action_url) return;
    if (domain !== this.session.BASE_URL && !(await this.switchTo(identifier))) return;
    void this.navigateTo(`/admin/${rewriteCrmLink(action_url)}`);
    if (action_url.includes('#taskid=')) sendAppEvent('admin:task_updated');
  }

  /** A notification of an installation that is no longer registered leads nowhere. */
  private async switchTo(identifier: string): Promise<boolean> {
    const connections = await this.connections.all();
    const known = connections.some((connection) => sameId(connection.identifier, identifier));
    return known && this.session.switchAccount(identifier);
  }
}
