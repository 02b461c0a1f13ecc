import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import type { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { filter } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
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

const openSheets = (notices: string) =>
  ['modal', 'popover', 'action-sheet', 'alert'].map((kind) => `ion-${kind}:not(${notices})`).join();

/** The open screens, and what lies over them. */
@Injectable({ providedIn: 'root' })
export class OpenScreens {
  private readonly navigation = inject(NavController);
  private outlet?: IonRouterOutlet;

  constructor() {
    inject(AuthenticationService).leave = () => this.closeRecords();
    inject(Router)
      .events.pipe(filter((event) => event instanceof NavigationEnd))
      .subscribe(({ urlAfterRedirects }) => {
        if (urlAfterRedirects === '/login') void this.closeSheets('.app-notice');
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
