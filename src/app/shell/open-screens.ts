import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import type { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { filter } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { later, painted } from '../core/first-screen';
import { Texts } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import { sameId } from '../core/values';
import { saved } from '../records/editor/saving';
import { leaveField } from '../records/fields/end-field';
import { Overlays, UNSAVED } from '../records/overlays';
import { closeMenu } from './back-button';

type Page = NonNullable<ReturnType<IonRouterOutlet['getLastRouteView']>>;

/** The control kit has no other way to the screens below the one in sight, nor to a change of screens. */
interface Stack {
  views: Page[];
  runningTask?: Promise<unknown>;
}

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

/** How long whoever goes on to another installation waits for what they have just saved. */
const PATIENCE = 5000;

const WRITTEN_IN_SIGHT = `ion-router-outlet > :not(.ion-page-hidden) ${UNSAVED}`;

const isWrittenIn = (sheet: Element): boolean =>
  sheet.matches('ion-modal') && !!sheet.querySelector(UNSAVED);

/** The lowest first. */
function openSheets(notices: string): HTMLIonModalElement[] {
  const kinds = ['modal', 'popover', 'action-sheet', 'alert'];
  const sheets = kinds.map((kind) => `ion-${kind}:not(${notices})`).join();
  return [...document.querySelectorAll<HTMLIonModalElement>(sheets)];
}

async function close(sheets: HTMLIonModalElement[]): Promise<void> {
  for (const sheet of sheets.reverse()) {
    sheet.animated = false;
    await sheet.dismiss(undefined, 'cancel');
  }
  const menu = document.querySelector<HTMLIonMenuElement>('ion-menu.show-menu');
  if (menu) void closeMenu(menu);
}

/** The open screens, and what lies over them. */
@Injectable({ providedIn: 'root' })
export class OpenScreens {
  private readonly navigation = inject(NavController);
  private readonly session = inject(AuthenticationService);
  private readonly overlays = inject(Overlays);
  private readonly router = inject(Router);
  private readonly toasts = inject(TavToastService);
  private readonly texts = inject(Texts);
  private outlet?: IonRouterOutlet;
  private leaving?: Promise<void>;
  /**
   * There while somebody whose sign-in has expired is asked to sign in over what they were writing. Tells whether they
   * did; nothing when there was nothing to do that over.
   */
  renewal?: Promise<boolean | undefined>;

  constructor() {
    this.session.leave = () => (this.leaving ??= this.leaveInstallation());
    this.session.renew = () => this.renewSignIn();
    this.router.events
      .pipe(filter((event) => event instanceof NavigationEnd))
      .subscribe(({ urlAfterRedirects }) => {
        const isLeft = urlAfterRedirects === '/login' || !!this.renewal;
        if (isLeft) void this.closeSheets();
      });
  }

  watch(outlet: IonRouterOutlet): void {
    this.outlet = outlet;
    document.addEventListener('pointerdown', () => this.guardWriting(outlet), { capture: true });
  }

  /** A finger that marks a text begins where others swipe back, or pull the menu in. */
  private guardWriting(outlet: IonRouterOutlet): void {
    const mayLeave = !document.querySelector(WRITTEN_IN_SIGHT);
    outlet.swipeGesture = mayLeave;
    const menu = document.querySelector('ion-menu');
    if (menu) menu.swipeGesture = mayLeave;
  }

  /**
   * Closes what lies over the screen, but for notices of updates, and no further than down to what somebody is
   * writing. False when that still covers the screen.
   */
  async makeRoom(): Promise<boolean> {
    const sheets = openSheets('.updates-alert');
    const written = this.session.isAuthenticated.value ? sheets.findLastIndex(isWrittenIn) : -1;
    await close(sheets.slice(written + 1));
    return written < 0;
  }

  /** In any screen that is open, also beneath others. */
  isAnythingWritten(): boolean {
    return !!document.querySelector(`:is(ion-modal, ion-router-outlet) ${UNSAVED}`);
  }

  /** Notices about a CRM's module go with that CRM; only the ones about the app itself stay. */
  private closeSheets(): Promise<void> {
    return close(openSheets('.app-notice'));
  }

  /**
   * What somebody was writing as their sign-in expired waits beneath the sign-in screen, for them alone. False
   * when there is nothing to wait for, or nobody came.
   */
  private async renewSignIn(): Promise<boolean> {
    // Whatever else is asked for meanwhile is refused as well.
    if (this.renewal) return true;
    const renewal = (this.renewal = this.signInOver().catch(() => false));
    const isBack = await renewal;
    // Another installation has taken over instead.
    if (this.renewal !== renewal) return true;
    this.renewal = undefined;
    if (isBack === undefined) return false;
    // Somebody else is at work, or whoever it was has gone elsewhere from there.
    return !!this.session.isAuthenticated.value || !this.router.url.startsWith('/admin/');
  }

  private async signInOver(): Promise<boolean | undefined> {
    // The screen whose request was refused has yet to show what it keeps, or to come in over what is being written.
    do await painted();
    while (this.overlays.isOpening || this.router.currentNavigation());
    if (!this.router.url.startsWith('/admin/') || !this.isAnythingWritten()) return undefined;
    const writer = this.session.auth?.data.staffid;
    const screen = () => import('../connect/login.page').then((m) => m.LoginPage);
    if (!(await this.overlays.full(screen))) return false;
    if (sameId(this.session.auth?.data.staffid, writer)) return true;
    await this.closeSheets();
    await this.navigation.navigateRoot('/admin/dashboard');
    return false;
  }

  private async leaveInstallation(): Promise<void> {
    this.session.isLeaving = true;
    try {
      // An editor may read its record first, and couldn't send it later. Nor would anybody hear of a refusal.
      const isSaved = await Promise.race([saved(), later(PATIENCE).then(() => false)]);
      if (!isSaved) this.toasts.show(this.texts.of('request_failed_unanswered'), 'danger');
      await this.closeRecords();
    } finally {
      this.session.isLeaving = false;
      this.leaving = undefined;
    }
  }

  /** Leaves nothing open that knows a record by its number: another installation counts its own. */
  private async closeRecords(): Promise<void> {
    // What is saved as its field is left still reaches its own installation.
    leaveField();
    this.renewal = undefined;
    await this.closeSheets();
    const stack: Stack = this.outlet!['stackCtrl'];
    // A record may just be taking the place of the editor that has saved it.
    while (this.router.currentNavigation() || stack.runningTask) {
      await (stack.runningTask ?? painted());
    }
    this.closeBeneath(stack);
    const top = this.outlet!.getLastRouteView();
    if (!top || !isRecordScreen(top.url)) return;

    // It stays in sight until the next screen stands.
    top.element.inert = true;
    // Nobody gets to tap a row of the old installation in a list that slides in.
    this.outlet!.animated = false;
    try {
      await this.leave(top);
      // The kit takes a page away only after the router has arrived at the next.
      while (stack.runningTask) await stack.runningTask;
      // An expired sign-in leads to the sign-in screen instead, which opens above it.
      this.closeBeneath(stack);
    } finally {
      this.outlet!.animated = true;
    }
  }

  /** Takes the records away that lie beneath the screen in sight. */
  private closeBeneath(stack: Stack): void {
    const top = this.outlet!.getLastRouteView();
    const closed = stack.views.filter((page) => page !== top && isRecordScreen(page.url));
    for (const page of closed) {
      page.ref.destroy();
      page.unlistenEvents();
    }
    stack.views = stack.views.filter((page) => !closed.includes(page));
  }

  private async leave({ url }: Page): Promise<void> {
    if (await this.outlet!.pop()) return;
    await this.navigation
      .navigateRoot(listBehind(url))
      .catch(() => this.navigation.navigateRoot('/admin/dashboard'));
  }
}
