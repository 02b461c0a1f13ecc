/*
 * Sets the work going that belongs to no single screen: listeners for focus, number fields, push
 * messages, the network and other tabs, then the preloading of further screens and lists. The
 * constructor covers what has to be there from the moment the service exists; run needs the router
 * outlet and is meant for a single call, because each call adds its listeners again. The promises
 * that run starts aren't awaited, so a slow task doesn't hold up those after it.
 */
import { EnvironmentInjector, inject, Injectable } from '@angular/core';
import type { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { AuthenticationService } from '../core/authentication.service';
import { DatabaseService } from '../core/database.service';
import { onAppEvent } from '../core/events';
import { atLeisure, later, PreloadInBackground } from '../core/first-screen';
import { LanguageService } from '../core/language.service';
import { SettingsHelper } from '../core/settings-helper';
import { SignIns } from '../core/sign-ins';
import { StorageService } from '../core/storage.service';
import { Texts } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import { UpdateService } from '../core/update.service';
import { sameId } from '../core/values';
import { IconBadge } from '../phone/icon-badge';
import { InstalledApp } from '../phone/installed-app';
import { Network } from '../phone/network';
import { Phone } from '../phone/phone';
import { removeDrafts } from '../records/fields/drafts';
import { watchNumberFields } from '../records/fields/written-numbers';
import { FcmService } from './fcm.service';
import { MenuContent } from './menu-content';
import { OpenScreens } from './open-screens';
import { OVERLAY_SCREENS } from './overlay-screens';
import { moveFocusWithScreens } from './screen-focus';

/** What happens once at every start, when the first screen stands. */
@Injectable({ providedIn: 'root' })
export class StartUp {
  private readonly network = inject(Network);
  private readonly language = inject(LanguageService);
  private readonly texts = inject(Texts);
  private readonly toasts = inject(TavToastService);
  private readonly phone = inject(Phone);
  private readonly chats = inject(DatabaseService);
  private readonly updates = inject(UpdateService);
  private readonly badge = inject(IconBadge);
  private readonly app = inject(InstalledApp);
  private readonly storage = inject(StorageService);
  private readonly session = inject(AuthenticationService);
  private readonly signIns = inject(SignIns);
  private readonly push = inject(FcmService);
  private readonly screens = inject(OpenScreens);
  private readonly background = inject(PreloadInBackground);
  private readonly settings = inject(SettingsHelper);
  private readonly injector = inject(EnvironmentInjector);

  constructor() {
    // The result isn't kept: asking for it is enough to have it created together with this
    // service, whether or not the side menu has been made yet.
    inject(MenuContent);
    // SideMenu sends this after a sign-out that succeeded.
    onAppEvent('admin:logged_out', () => removeDrafts());
  }

  run(outlet: IonRouterOutlet): void {
    this.screens.watch(outlet);
    moveFocusWithScreens();
    // Passed as a function because the formats may come, or change, after the start. Until there
    // is a separator, and also when it is empty, a point is used.
    watchNumberFields(() => this.settings.formats()?.sales?.decimal_separator || '.');
    void this.push.listen();
    void this.app.hideSplash();
    void this.storage.recall();
    void this.announceNetwork();
    // The browser sends this event to the other tabs of the same origin and not to the one that
    // wrote, so a tab doesn't set it off by its own sign-in.
    addEventListener('storage', () => void this.followOtherTabs());
    // Both tasks wait for the phone, but not for each other: a chat store that rejects is logged,
    // and the check for an update goes ahead.
    void this.phone.ready().then(() => {
      this.chats.initializePlugin().catch((error) => console.error('No chat store', error));
      void this.updates.checkForUpdate();
    });
    for (const screen of OVERLAY_SCREENS) void this.background.enqueue(screen);
    this.prepareLists().catch((error) => console.warn('The first list may take longer', error));
    this.badge.askPermission().catch((error) => console.warn('No icon badge', error));
  }

  /** Before somebody has found an entry of the menu, but after the figures of the first screen have come. */
  private async prepareLists(): Promise<void> {
    await later(1000);
    await atLeisure();
    // Imported on demand, so this file doesn't draw the rehearsal's code into the start.
    const { rehearse } = await import('./rehearsal');
    // After an await, inject() can no longer be called, which is why the injector is handed on.
    await rehearse(this.injector);
  }

  /** Where somebody else has signed in, what is done here would be done in their name, too. */
  private async followOtherTabs(): Promise<void> {
    // Both are read before the wait, so the comparison is with whoever this tab had when the event
    // came. If staff member 3 is signed in here and the active sign-in belongs to 5, the page
    // reloads. With the same member, or with either side missing, nothing happens.
    const [active, here] = [this.session.active(), this.session.auth];
    const there = active && (await this.signIns.of(active));
    if (here && there && !sameId(there.data.staffid, here.data.staffid)) location.reload();
  }

  private async announceNetwork(): Promise<void> {
    // What is announced is a translated text, so the language has to be there first.
    await this.language.ready;
    const announce = (connected: boolean) =>
      this.toasts.showConnection(
        this.texts.of(connected ? 'connection_restored' : 'currently_offline'),
        connected,
      );
    // Subscribing comes before asking, or a change during the question would be lost. The question
    // itself only leads to a message when there is no connection; being online at the start is no
    // news.
    this.network.changes.subscribe(announce);
    if (!(await this.network.isConnected())) announce(false);
  }
}
