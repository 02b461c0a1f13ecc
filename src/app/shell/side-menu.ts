/*
 * Drives the side menu, which leads to the screens that the server lists and to a few fixed ones,
 * switches accounts and signs out. What is shown comes from MenuContent; the component itself adds
 * the current address, kept as a signal, and isOpen compares an entry with it. Fixed screens go
 * through open and are put on top of the present one, while entries of the menu become the new
 * root. Both begin to close the menu without waiting for it. Switching accounts waits for the
 * closing first, and signing out closes the menu last.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, firstValueFrom, map } from 'rxjs';
import { BusyOverlay } from '../connect/busy-overlay';
import { InstallationAvatar } from '../connect/installation-avatar';
import { TavAlertService } from '../core/alert.service';
import { AuthenticationService } from '../core/authentication.service';
import type { MenuEntry } from '../core/common-api.service';
import type { CrmConnection } from '../core/connections';
import { sendAppEvent } from '../core/events';
import { TextPipe, Texts } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import { MenuContent } from './menu-content';
import { menuIcon } from './menu-icon';

/** The installations, the signed-in staff member, and the screens that the server offers them. */
@Component({
  selector: 'app-side-menu',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    InstallationAvatar,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonToolbar,
    TextPipe,
    TranslatePipe,
  ],
  templateUrl: './side-menu.html',
  styleUrl: './side-menu.css',
})
export class SideMenu {
  private readonly session = inject(AuthenticationService);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly menu = inject(MenuController);
  private readonly alerts = inject(TavAlertService);
  private readonly overlay = inject(BusyOverlay);
  private readonly toasts = inject(TavToastService);
  private readonly texts = inject(Texts);

  protected readonly content = inject(MenuContent);
  protected readonly menuIcon = menuIcon;

  /**
   * As a signal, the address has an OnPush template that reads it checked again after a
   * navigation. The router doesn't repeat past events, so the starting value is what a menu made
   * after the first navigation goes by.
   */
  private readonly address = toSignal(
    this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map((event) => event.urlAfterRedirects),
    ),
    { initialValue: this.router.url },
  );

  opened(): void {
    this.content.askAgain();
  }

  /**
   * Only the beginning of the address is compared: an entry with the link `staffs` is open at
   * /admin/staffs/list and at /admin/staffs/view/7 alike.
   */
  protected isOpen(entry: MenuEntry): boolean {
    return this.address().startsWith(`/admin/${entry.routerLink}`);
  }

  protected async switchAccount(account: CrmConnection): Promise<void> {
    await this.menu.close();
    await this.session.switchAccount(account);
  }

  protected closeMenu = () => this.menu.close();
  protected baseUrl = () => this.open('/base-url');
  protected openSetting = () => this.open('/settings/list');
  protected openNotifications = () => this.open('/admin/notifications');
  protected openLogin = () => this.open('/login');

  /**
   * The record at hand goes along as the state of the navigation, while the address carries just
   * the id.
   */
  protected openStaff(): Promise<void> {
    const staff = this.content.authUser();
    return this.open(`/admin/staffs/view/${staff?.staffid}`, staff);
  }

  /**
   * Unlike open, this makes the screen the root of the stack, so there is no way back to the one
   * that was left.
   */
  protected async openEntry(entry: MenuEntry): Promise<void> {
    void this.menu.close();
    // The server may name a screen that this app doesn't have; then everything stays as it is.
    await this.navigation.navigateRoot(`/admin/${entry.routerLink}`).catch(console.warn);
  }

  protected async logout(): Promise<void> {
    const answer = await this.alerts.ask({
      header: 'Orvane CRM',
      subHeader: this.texts.of('logout_sub_header_text'),
      buttons: [
        { text: this.texts.of('no'), role: 'cancel' },
        { text: this.texts.of('yes'), role: 'confirm' },
      ],
    });
    // Only the yes button has this role. The no button, or no answer at all, ends here with
    // nothing changed.
    if (answer?.role !== 'confirm') return;
    try {
      // Handed over as a function, so that the sign-out doesn't begin before the overlay calls it.
      // A stream that ends without a value makes firstValueFrom reject.
      const leaving = () => firstValueFrom(this.session.logout());
      // A result that is false or empty ends it without a message: no event is sent and the menu
      // stays as it is.
      if (!(await this.overlay.during(leaving))) return;
    } catch (error) {
      console.warn('Still signed in', error);
      // Whoever hands the phone on has to know.
      return this.toasts.show(this.texts.of('logout_failed'), 'danger');
    }
    // StartUp removes the drafts on this event, so it may be sent only after the sign-out has gone
    // through. On the early returns above, the drafts are kept.
    sendAppEvent('admin:logged_out');
    await this.menu.close();
  }

  /** The screen is made while the menu slides away from it. */
  private async open(url: string, state?: object): Promise<void> {
    void this.menu.close();
    // A navigation that fails is logged here, so the callers' promises don't reject because of it.
    await this.navigation.navigateForward(url, { state }).catch(console.warn);
  }
}
