import { computed, effect, inject, Injectable, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, type Subscription } from 'rxjs';
import { pathOf } from '../core/addresses';
import { AuthenticationService } from '../core/authentication.service';
import { CommonApiService, type MenuEntry } from '../core/common-api.service';
import { Connections, type CrmConnection } from '../core/connections';
import { onAppEvent } from '../core/events';
import { SettingsHelper } from '../core/settings-helper';
import { type Id, sameId } from '../core/values';
import { IconBadge } from '../phone/icon-badge';
import { Network } from '../phone/network';
import { FcmService } from './fcm.service';

/** What the side menu shows, and what else follows the signed-in staff member and their installation. */
@Injectable({ providedIn: 'root' })
export class MenuContent {
  private readonly session = inject(AuthenticationService);
  private readonly connections = inject(Connections);
  private readonly settings = inject(SettingsHelper);
  private readonly api = inject(CommonApiService);
  private readonly push = inject(FcmService);
  private readonly badge = inject(IconBadge);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);

  readonly accounts = signal<CrmConnection[]>([]);
  readonly authUser = computed(() => (this.isFilled() ? this.session.auth?.data : undefined));
  readonly appPages = signal<MenuEntry[]>([]);
  readonly unread = computed(() => Number(this.authUser()?.total_unread_notifications ?? 0));

  private readonly isFilled = signal(false);
  /** The address of the installation that the menu speaks of, who reads it, and whether its rows have come. */
  private owner?: string;
  private staffid?: Id;
  private hasEntries = false;
  private reading?: Subscription;

  constructor() {
    void this.readAccounts();
    const flag = toSignal(this.session.isAuthenticated);
    effect(() => {
      if (flag() !== null) this.setBadgeCount(flag() ? this.unread() : 0);
    });
    this.session.isAuthenticated
      .pipe(filter((flag) => flag === true))
      .subscribe(() => this.signedIn());
    const rights = computed(() => {
      const { admin, permissions } = this.session.auth?.data ?? {};
      return JSON.stringify([admin, permissions]);
    });
    toObservable(rights).subscribe(() => {
      if (this.hasEntries && this.session.isAuthenticated.value) this.readEntries();
    });
    inject(Network)
      .changes.pipe(filter((isConnected) => isConnected))
      .subscribe(() => this.askAgain());

    onAppEvent('admin:invoice_created', () => this.settings.get());
    onAppEvent('admin:estimate_created', () => this.settings.get());
    onAppEvent('admin:credit_note_created', () => this.settings.get());
    onAppEvent('admin:answer_lost', () => this.settings.get());
    onAppEvent('admin:account_switched', () => this.accountSwitched());
    onAppEvent('admin:logged_out', () => this.clear());
  }

  private async readAccounts(): Promise<void> {
    const accounts = await this.connections.all().catch(() => undefined);
    if (accounts) this.accounts.set(accounts);
  }

  /** Runs at every confirmation, repeated ones included: the installation may be another one. */
  private signedIn(): void {
    const destination = this.push.takeDestination();
    if (pathOf(this.router.url) === '/login') {
      void this.navigation.navigateRoot(destination, { replaceUrl: true });
    }
    // At the start the first screen has asked for them; whoever comes later gets what has changed since.
    if (this.owner) this.settings.get();
    else void this.settings.settled();
    void this.push.initPush();
    // After a sign-in that had expired somebody else may come, with other rights.
    const staffid = this.session.auth?.data.staffid;
    if (!sameId(staffid, this.staffid)) this.clear();
    this.staffid = staffid;
    this.isFilled.set(true);
    this.readEntries();
  }

  /**
   * For what has changed since the last time, such as rights, and for what could not be had before: whoever opens an
   * empty menu has no other way on.
   */
  askAgain(): void {
    if (!this.session.isAuthenticated.value) return;
    this.session.readStaff();
    void this.settings.settled();
    if (!this.hasEntries && this.reading?.closed !== false) this.readEntries();
  }

  private readEntries(): void {
    const owner = (this.owner = this.session.BASE_URL);
    this.reading = this.api.app_menu_items().subscribe({
      next: (answer) => {
        const isRefused = !answer || ('status' in answer && !answer.status);
        if (owner !== this.session.BASE_URL || isRefused) return;
        const entries = Object.values(answer) as (MenuEntry | null)[];
        this.appPages.set(entries.filter((entry): entry is MenuEntry => !!entry?.routerLink));
        this.hasEntries = this.appPages().length > 0;
      },
      error: (text) => console.warn('No menu', text),
    });
  }

  private setBadgeCount(count: number): void {
    this.badge.set(count).catch((error) => console.warn('No icon badge', error));
  }

  /** Also sent when some other installation was removed; then the menu stays as it is. */
  private accountSwitched(): void {
    const isSameOwner = this.owner === this.session.BASE_URL;
    if (!isSameOwner || this.session.isAuthenticated.value === false) this.clear();
    void this.readAccounts();
  }

  private clear(): void {
    this.isFilled.set(false);
    this.appPages.set([]);
    this.hasEntries = false;
  }
}
