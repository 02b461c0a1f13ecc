import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import type { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { filter } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { sameId } from '../core/values';
import { Overlays } from '../records/overlays';
import { closeMenu } from './back-button';

type Page = NonNullable<ReturnType<IonRouterOutlet['getLastRouteView']>>;

/** Lists read themselves anew when another installation becomes the active one. */
const isList = (address: string): boolean =>
  /^\/admin\/(dashboard|notifications|dynamic-list\/.+|.+\/(list|call-logs))$/.test(address);

/** Whether a screen shows, or writes, a certain record of the active installation. */
export const isRecordScreen = (address: string): boolean =>
  /^\/(admin\/|chat$)/.test(address) && !isList(address);

/** Where somebody looks for the other records of the kind. */
const listBehind = (address: string): string => {
  const [, , kind] = address.split('/');
  return kind ? `/admin/${kind}/list` : '/admin/dashboard';
};

/** What somebody has written and not yet saved. */
const WRITTEN = ':is(ion-modal, .ion-page:not(.ion-page-hidden)) .ng-dirty';

const openSheets = (notices: string) =>
  ['modal', 'popover', 'action-sheet', 'alert'].map((kind) => `ion-${kind}:not(${notices})`).join();

/** The open screens, and what lies over them. */
@Injectable({ providedIn: 'root' })
export class OpenScreens {
  private readonly navigation = inject(NavController);
  private readonly session = inject(AuthenticationService);
  private readonly overlays = inject(Overlays);
  private readonly router = inject(Router);
  private outlet?: IonRouterOutlet;
  private isRenewing = false;

  constructor() {
    this.session.leave = () => this.closeRecords();
    this.session.renew = () => this.renewSignIn();
    this.router.events
      .pipe(filter((event) => event instanceof NavigationEnd))
      .subscribe(({ urlAfterRedirects }) => {
        const isLeft = urlAfterRedirects === '/login' || this.isRenewing;
        if (isLeft) void this.closeSheets('.app-notice');
      });
  }

  watch(outlet: IonRouterOutlet): void {
    this.outlet = outlet;
  }

  /**
   * Everything that lies over the screen, the side menu too, the topmost first, but for notices of updates.
   * Those about a CRM's module go with that CRM; then only the ones about the app itself stay.
   */
  async closeSheets(notices: '.updates-alert' | '.app-notice' = '.updates-alert'): Promise<void> {
    const sheets = [...document.querySelectorAll<HTMLIonModalElement>(openSheets(notices))];
    for (const sheet of sheets.reverse()) {
      sheet.animated = false;
      await sheet.dismiss(undefined, 'cancel');
    }
    const menu = document.querySelector<HTMLIonMenuElement>('ion-menu.show-menu');
    if (menu) void closeMenu(menu);
  }

  /**
   * What somebody was writing as their sign-in expired waits beneath the sign-in screen, for them alone. False
   * when there is nothing to wait for, or nobody came.
   */
  private async renewSignIn(): Promise<boolean> {
    // Whatever else is asked for meanwhile is refused as well.
    if (this.isRenewing) return true;
    const [{ url }, writer] = [this.router, this.session.auth?.data.staffid];
    if (!url.startsWith('/admin/') || !document.querySelector(WRITTEN)) return false;
    this.isRenewing = true;
    const screen = () => import('../connect/login.page').then((m) => m.LoginPage);
    const hasSignedIn = await this.overlays.full(screen);
    this.isRenewing = false;
    if (!hasSignedIn) return this.router.url !== url;
    if (sameId(this.session.auth?.data.staffid, writer)) return true;
    await this.closeSheets('.app-notice');
    await this.navigation.navigateRoot('/admin/dashboard');
    return true;
  }

  /** Leaves nothing open that knows a record by its number: another installation counts its own. */
  private async closeRecords(): Promise<void> {
    await this.closeSheets('.app-notice');
    // The control kit has no other way to the screens below the one in sight.
    const stack: { views: Page[] } = this.outlet!['stackCtrl'];
    const top = this.outlet!.getLastRouteView();
    const isClosed = ({ url }: Page) => isRecordScreen(url);
    const below = stack.views.filter((page) => page !== top);
    for (const page of below.filter(isClosed)) {
      page.ref.destroy();
      page.unlistenEvents();
    }
    stack.views = stack.views.filter((page) => page === top || !isClosed(page));
    if (!top || !isClosed(top)) return;

    // It stays in sight until the next screen stands.
    top.element.inert = true;
    if (await this.outlet!.pop()) return;
    await this.navigation
      .navigateRoot(listBehind(top.url))
      .catch(() => this.navigation.navigateRoot('/admin/dashboard'));
  }
}
