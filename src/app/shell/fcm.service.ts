import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { first } from 'rxjs';
import { addressOf } from '../core/addresses';
import { AuthenticationService } from '../core/authentication.service';
import { activeOf, Connections, type CrmConnection } from '../core/connections';
import { rewriteCrmLink } from '../core/crm-links';
import { onAppEvent, sendAppEvent } from '../core/events';
import { sameId } from '../core/values';
import { NotificationApiService } from '../home/notifications/notification-api.service';
import { Device } from '../phone/device';
import { Phone } from '../phone/phone';
import { Push } from '../phone/push';
import { answerTo } from '../records/api/answers';
import { Overlays } from '../records/overlays';
import { screenAt } from './known-screens';
import { isRecordScreen, OpenScreens } from './open-screens';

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
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly screens = inject(OpenScreens);
  private readonly overlays = inject(Overlays);
  private readonly session = inject(AuthenticationService);
  private readonly connections = inject(Connections);
  private readonly notifications = inject(NotificationApiService);

  /** Counts the records that were opened from notifications. */
  private opened = 0;
  /** Of several taps each waits for the one before: that may still be on its way to another installation. */
  private following = Promise.resolve();
  /** What a notification speaks of, until somebody is signed in there. */
  private wanted?: { owner?: string; address: string };

  constructor() {
    // Who comes next has tapped nothing.
    onAppEvent('admin:logged_out', () => (this.wanted = undefined));
  }

  /** From the start, whoever is signed in: the phone keeps the tap that started the app until it is heard. */
  async listen(): Promise<void> {
    await this.phone.ready();
    if (!this.phone.isPhoneApp) return;
    await this.push.listen({
      token: (token) => void this.registerDevice(token),
      failed: (error) => console.error('No push registration', error),
      received: () => console.info('A push notification arrived'),
      tapped: (payload) => this.tapped((payload ?? {}) as PushPayload),
    });
  }

  async initPush(): Promise<void> {
    await this.phone.ready();
    if (this.phone.isPhoneApp) await this.registerPush();
  }

  /** An undecided user is asked now; the registration then follows the next time somebody is signed in. */
  async registerPush(): Promise<void> {
    const permission = await this.push.permission();
    if (permission === 'granted') await this.push.register();
    else if (permission === 'undecided') await this.push.askPermission();
    else console.info('Push notifications are not allowed');
  }

  /** Where somebody goes who has just signed in. */
  takeDestination(): string {
    const { wanted } = this;
    this.wanted = undefined;
    const isMeant = !!wanted && wanted.owner === this.session.BASE_URL;
    return isMeant ? wanted.address : '/admin/dashboard';
  }

  private async registerDevice(token: string): Promise<void> {
    const additional_data = JSON.stringify(await this.device.info());
    const device_id = await this.device.id();
    await answerTo(this.notifications.storeDevice({ token, device_id, additional_data }));
  }

  private tapped(payload: PushPayload): void {
    const follow = () => this.follow(payload);
    this.following = this.following.then(follow).catch(console.warn);
  }

  /** One that speaks of an unknown installation, or of a screen that the app lacks, leads nowhere. */
  private async follow(payload: PushPayload): Promise<void> {
    const { action_url, domain, identifier } = payload;
    await Promise.all([this.phone.ready(), this.session.ready]);
    const address = rewriteCrmLink(action_url ?? '');
    const known = action_url && (await screenAt(address));
    if (!known) return;
    if (domain !== this.session.BASE_URL) {
      const sender = await this.findSender(domain, identifier);
      if (!sender || !(await this.session.switchAccount(sender))) return;
    }
    // It waits for whoever signs in over what they were writing. Nothing else does: they may go elsewhere instead.
    const { renewal } = this.screens;
    if (renewal) return void renewal.then((isBack) => isBack !== false && this.tapped(payload));
    const hasRoom = await this.screens.makeRoom();
    if (action_url.includes('#taskid=')) sendAppEvent('admin:task_updated');
    if (hasRoom) return this.navigateTo(address);
    // A page would open beneath what somebody is writing.
    const { record } = known;
    if (record) void this.overlays.over(record.screen, { id: record.id });
  }

  /** A company may name itself as it was connected nowhere: then the active one of its addresses will do. */
  private async findSender(domain = '', identifier?: string): Promise<CrmConnection | undefined> {
    const known = (await this.connections.all().catch(() => [])).filter((connection) =>
      sameId(connection.identifier, identifier),
    );
    const named = known.find(({ url }) => addressOf(url) === addressOf(domain));
    return named ?? activeOf(known) ?? known[0];
  }

  /**
   * The control kit keeps one screen for each address. With an address of its own a record is read anew,
   * and what the user had open stays below it. So does a list, where going back to it would cost what is written above.
   */
  private async navigateTo(address: string): Promise<void> {
    const own =
      isRecordScreen(address) || this.screens.isAnythingWritten()
        ? address.replace(/^[^?#]+/, (path) => `${path};opened=${++this.opened}`)
        : address;
    const wanted = (this.wanted = { owner: this.session.BASE_URL, address: own });
    await this.navigation.navigateForward(own).catch(console.warn);
    // The way to the sign-in screen may have overtaken this one.
    if (!this.session.isAuthenticated.value) return;
    // That a sign-in has expired may only show in what the screen asks for: then the next way leads there, too.
    this.router.events
      .pipe(first((event) => event instanceof NavigationEnd))
      .subscribe(({ urlAfterRedirects }) => {
        if (urlAfterRedirects !== '/login' && this.wanted === wanted) this.wanted = undefined;
      });
  }
}
