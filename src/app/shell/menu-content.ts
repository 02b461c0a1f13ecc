import { computed, inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { CommonApiService, type MenuEntry } from '../core/common-api.service';
import { Connections, type CrmConnection } from '../core/connections';
import { onAppEvent } from '../core/events';
import { SettingsHelper } from '../core/settings-helper';
import type { StaffUser } from '../core/sign-ins';
import { IconBadge } from '../phone/icon-badge';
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
  readonly authUser = signal<StaffUser | undefined>(undefined);
  readonly appPages = signal<MenuEntry[]>([]);
  readonly isSignedIn = computed(() => !!this.authUser()?.firstname);
  readonly unread = computed(() => Number(this.authUser()?.total_unread_notifications));

  /** The address of the installation that the menu speaks of. */
  private owner?: string;

  constructor() {
    void this.readAccounts();
    this.session.isAuthenticated
      .pipe(filter((flag) => flag === true))
      .subscribe(() => this.signedIn());

    onAppEvent('admin:invoice_created', () => this.settings.get());
    onAppEvent('admin:estimate_created', () => this.settings.get());
    onAppEvent('admin:credit_note_created', () => this.settings.get());
    onAppEvent('admin:account_switched', () => this.accountSwitched());
    onAppEvent('admin:logged_out', () => this.clear());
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
    this.readEntries();
  }

  private readEntries(): void {
    const owner = (this.owner = this.session.BASE_URL);
    this.api.app_menu_items().subscribe({
      next: (answer) => {
        if (owner !== this.session.BASE_URL) return;
        const entries = Object.values(answer ?? {}) as (MenuEntry | null)[];
        this.appPages.set(entries.filter((entry): entry is MenuEntry => !!entry?.routerLink));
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
    if (!isSameOwner || !this.session.isAuthenticated.value) this.clear();
    void this.readAccounts();
  }

  private clear(): void {
    this.authUser.set(undefined);
    this.appPages.set([]);
  }
}
