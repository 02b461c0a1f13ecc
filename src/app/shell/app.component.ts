import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { AlertController } from '@ionic/angular/alert-controller';
import { IonApp } from '@ionic/angular/ion-app';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { filter, firstValueFrom, map } from 'rxjs';
import { InstallationAvatar } from '../connect/installation-avatar';
import { AuthenticationService } from '../core/authentication.service';
import { CommonApiService, type MenuEntry } from '../core/common-api.service';
import { Connections, type CrmConnection } from '../core/connections';
import { onAppEvent, sendAppEvent } from '../core/events';
import { LanguageService } from '../core/language.service';
import { SettingsHelper } from '../core/settings-helper';
import type { StaffUser } from '../core/sign-ins';
import { IconBadge } from '../phone/icon-badge';
import { FcmService } from './fcm.service';
import { menuIcon } from './menu-icon';
import { StartUp } from './start-up';

const RIGHT_TO_LEFT = ['ar', 'fa'];

/** The frame around every screen: the page area, and the side menu with its installation switcher. */
@Component({
  selector: 'app-root',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    InstallationAvatar,
    IonApp,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonMenu,
    IonRouterOutlet,
    IonSplitPane,
    IonToolbar,
    TranslatePipe,
  ],
  templateUrl: './app.component.html',
  styleUrl: './app.component.css',
})
export class AppComponent {
  private readonly session = inject(AuthenticationService);
  private readonly connections = inject(Connections);
  private readonly settings = inject(SettingsHelper);
  private readonly api = inject(CommonApiService);
  private readonly push = inject(FcmService);
  private readonly badge = inject(IconBadge);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly menu = inject(MenuController);
  private readonly alerts = inject(AlertController);
  private readonly texts = inject(TranslateService);

  protected readonly accounts = signal<CrmConnection[]>([]);
  protected readonly authUser = signal<StaffUser | undefined>(undefined);
  protected readonly appPages = signal<MenuEntry[]>([]);
  protected readonly isSignedIn = computed(() => !!this.authUser()?.firstname);
  protected readonly unread = computed(() => Number(this.authUser()?.total_unread_notifications));

  protected readonly defaultLang = toSignal(inject(LanguageService).lang, { requireSync: true });
  protected readonly isRightToLeft = computed(() => RIGHT_TO_LEFT.includes(this.defaultLang()));
  private readonly address = toSignal(
    this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map((event) => event.urlAfterRedirects),
    ),
    { initialValue: '' },
  );

  protected readonly menuIcon = menuIcon;
  /** The address of the installation that the menu speaks of. */
  private menuOwner?: string;

  constructor() {
    inject(StartUp).run();
    effect(() => {
      document.documentElement.lang = this.defaultLang();
      document.documentElement.dir = this.isRightToLeft() ? 'rtl' : 'ltr';
    });

    void this.readAccounts();
    this.session.isAuthenticated.pipe(filter((flag) => flag === true)).subscribe(() => {
      this.signedIn();
    });

    onAppEvent('admin:invoice_created', () => this.settings.get());
    onAppEvent('admin:estimate_created', () => this.settings.get());
    onAppEvent('admin:credit_note_created', () => this.settings.get());
    onAppEvent('admin:account_switched', () => this.accountSwitched());
    onAppEvent('admin:logged_out', () => void this.loggedOut());
  }

  protected isOpen(entry: MenuEntry): boolean {
    return this.address().startsWith(`/admin/${entry.routerLink}`);
  }

  protected async switchAccount(account: CrmConnection): Promise<void> {
    await this.menu.close();
    await this.session.switchAccount(account.identifier);
  }

  protected baseUrl = () => this.open('/base-url');
  protected openSetting = () => this.open('/settings/list');
  protected openNotifications = () => this.open('/admin/notifications');
  protected openLogin = () => this.open('/login');

  protected openStaff(): Promise<void> {
    const staff = this.authUser();
    return this.open(`/admin/staffs/view/${staff?.staffid}`, { state: staff });
  }

  protected async openEntry(entry: MenuEntry): Promise<void> {
    await this.menu.close();
    // The server may name a screen that this app doesn't have; then everything stays as it is.
    await this.navigation.navigateRoot(`/admin/${entry.routerLink}`).catch(console.warn);
  }

  protected closeMenu = () => this.menu.close();

  protected async logout(): Promise<void> {
    const alert = await this.alerts.create({
      mode: 'ios',
      header: 'Orvane CRM',
      subHeader: this.texts.instant('logout_sub_header_text'),
      buttons: [
        { text: this.texts.instant('no'), role: 'cancel' },
        { text: this.texts.instant('yes'), role: 'confirm' },
      ],
    });
    await alert.present();
    if ((await alert.onDidDismiss()).role !== 'confirm') return;
    try {
      await firstValueFrom(this.session.logout());
      sendAppEvent('admin:logged_out');
    } catch (error) {
      console.warn('Still signed in', error);
    }
  }

  private async open(url: string, options?: { state?: object }): Promise<void> {
    await this.menu.close();
    await this.navigation.navigateForward(url, options).catch(console.warn);
  }

  private async readAccounts(): Promise<void> {
    this.accounts.set(await this.connections.all());
  }

  /** Runs at every confirmation, repeated ones included: the installation may be another one. */
  private signedIn(): void {
    if (this.router.url === '/login') void this.navigation.navigateRoot('/admin/dashboard');
    this.settings.get();
    void this.push.initPush();
    const staff = this.session.auth?.data;
    if (!staff) return;
    this.authUser.set(staff);
    this.setBadgeCount(staff.total_unread_notifications ?? 0);
    const owner = (this.menuOwner = this.session.BASE_URL);
    this.api.app_menu_items().subscribe({
      next: (answer) => {
        if (owner !== this.session.BASE_URL) return;
        const entries = Object.values(answer ?? {}) as (MenuEntry | null)[];
        this.appPages.set(entries.filter((entry) => !!entry?.routerLink) as MenuEntry[]);
      },
      error: (text) => console.warn('No menu', text),
    });
  }

  private setBadgeCount(count: number): void {
    this.badge.set(count).catch((error) => console.warn('No icon badge', error));
  }

  /** Also sent when some other installation was removed; then the menu stays as it is. */
  private accountSwitched(): void {
    if (this.menuOwner !== this.session.BASE_URL || !this.session.isAuthenticated.value) {
      this.clearMenu();
    }
    void this.readAccounts();
  }

  private clearMenu(): void {
    this.authUser.set(undefined);
    this.appPages.set([]);
  }

  private async loggedOut(): Promise<void> {
    this.clearMenu();
    await this.navigation.navigateRoot('/login', { replaceUrl: true });
    await this.menu.close();
  }
}
