/*
 * Lists the connected installations with the person signed in to each, and lets the user switch to
 * one, remove one or go on to connect another. The rows appear from the connection list alone; the
 * users are read afterwards, one by one, and filled in. First load and removal share the reading
 * of the list, which keeps users already found. The url ties a user to a row.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { AuthenticationService } from '../../core/authentication.service';
import { Connections, type CrmConnection, isSameInstallation } from '../../core/connections';
import { sendAppEvent } from '../../core/events';
import { SignIns, type StaffUser } from '../../core/sign-ins';
import { StorageService } from '../../core/storage.service';
import { AddButton } from '../../records/list/add-button';
import { SkeletonComponent } from '../../records/pieces/skeleton.component';
import { SwipeRow } from '../../records/list/swipe-row';
import { InstallationAvatar } from '../installation-avatar';
import { SettingsHeader } from './settings-header';

interface AccountRow {
  account: CrmConnection;
  /**
   * Missing until the sign-in has been read, and afterwards too if there is none.
   */
  user?: StaffUser;
}

@Component({
  selector: 'app-account',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AddButton, InstallationAvatar, IonContent, SettingsHeader, SkeletonComponent, SwipeRow],
  templateUrl: './account.page.html',
  styles: `
    app-installation-avatar {
      --active-avatar-fill: var(--c-primary);
      --avatar-fill: var(--c-default);
      --avatar-letter: var(--accent-on);
    }
  `,
})
export class AccountPage {
  private readonly connections = inject(Connections);
  private readonly signIns = inject(SignIns);
  private readonly storage = inject(StorageService);
  private readonly session = inject(AuthenticationService);
  private readonly navigation = inject(NavController);

  protected readonly accounts = signal<AccountRow[]>([]);
  protected readonly isLoading = signal(true);

  async ngOnInit(): Promise<void> {
    await this.readAccounts();
    this.isLoading.set(false);
    for (const { account } of this.accounts()) {
      const user = (await this.signIns.of(account))?.data;
      // Maps the rows as they are now, not those the loop started with: a row deleted while its
      // sign-in was being read doesn't come back.
      this.accounts.update((rows) =>
        rows.map((row) => (row.account.url === account.url ? { ...row, user } : row)),
      );
    }
  }

  protected async switchAccount(account: CrmConnection): Promise<void> {
    // If the switch is refused the user stays on this page.
    if (!(await this.session.switchAccount(account))) return;
    await this.navigation.navigateRoot('/login');
  }

  /** No question comes first: the sign-in stays on the phone, and connecting again resumes it. */
  protected async delete(account: CrmConnection): Promise<void> {
    // If the removal didn't succeed, this ends with the report, before session or rows are
    // touched.
    if (!(await this.connections.remove(account))) return this.session.reportUnstoredList();
    // Only the removal of the active installation makes the session load its data again.
    if (isSameInstallation(account, this.session.active())) await this.session.loadAuthData();
    // Whoever sees the row go may go back at once, and must find nobody signed in there any more.
    await this.readAccounts();
    sendAppEvent('admin:account_switched');
  }

  protected baseUrl(): void {
    void this.storage.removeStorageData();
    void this.navigation.navigateForward('/base-url');
  }

  private async readAccounts(): Promise<void> {
    // The new list brings no users, so those found are carried over by url: when one of three rows
    // goes, the other two keep theirs without another read.
    const users = new Map(this.accounts().map(({ account, user }) => [account.url, user]));
    const accounts = await this.connections.all().catch(() => undefined);
    // Here undefined stands for a failed read, which leaves the rows as they were. An empty list
    // passes this check and empties the page.
    if (!accounts) return this.session.reportUnstoredList();
    this.accounts.set(accounts.map((account) => ({ account, user: users.get(account.url) })));
  }
}
