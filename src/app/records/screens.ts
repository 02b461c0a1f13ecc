import { DestroyRef, ElementRef, inject } from '@angular/core';
import { type Params, Router } from '@angular/router';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { NavController, type NavigationOptions } from '@ionic/angular/nav-controller';
import { AuthenticationService } from '../core/authentication.service';
import { sendAppEvent } from '../core/events';
import type { Id } from '../core/values';
import type { Kind } from './kind';
import { Overlays, UNSAVED } from './overlays';

/**
 * The ways between the screens of a kind. Each screen is a page with an address, or lies over another one;
 * it knows by itself which of the two it is, and where it leads follows from that.
 */
export class Screens<T extends object> {
  private readonly overlays = inject(Overlays);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly session = inject(AuthenticationService);
  private readonly frame = inject(IonModalToken, { optional: true });
  readonly isOver = !!this.frame;
  private readonly place = inject(DestroyRef);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** Where somebody was as they opened this page. */
  private readonly origin = this.router.lastSuccessfulNavigation()?.finalUrl;

  /** A component that learns its kind from its inputs gives a function. */
  constructor(private readonly source: Kind<T> | (() => Kind<T>)) {}

  private get kind(): Kind<T> {
    return typeof this.source === 'function' ? this.source() : this.source;
  }

  /** Whoever has gone on while the server was busy isn't called away from where they are now. */
  get isLeft(): boolean {
    if (this.place.destroyed || this.session.isLeaving) return true;
    return !!this.above || !!this.element.closest('.ion-page-hidden');
  }

  /** What has opened over this screen. */
  private get above(): HTMLIonModalElement | undefined {
    const { uppermost } = this.overlays;
    return uppermost === this.frame ? undefined : uppermost;
  }

  /** Whether somebody is writing in another page. */
  private get isWrittenBeneath(): boolean {
    const written = [...document.querySelectorAll(`ion-router-outlet ${UNSAVED}`)];
    return written.some((place) => !this.element.contains(place));
  }

  /** Settles when somebody looks at this screen, now or once they are back. */
  async inSight(): Promise<void> {
    while (this.isLeft && !this.place.destroyed) {
      if (this.above) await this.above.onDidDismiss();
      else await new Promise((back) => this.element.addEventListener('ionViewDidEnter', back));
    }
  }

  /** A record that is handed over shows at once. Inside another record it opens over that. */
  async open(id: Id, record?: T, isOver = this.isOver, queryParams?: Params): Promise<void> {
    if (this.isLeft) return;
    // The record's own page may lie beneath what somebody is writing, and going there would close that.
    if (isOver || this.isWrittenBeneath) await this.overlays.over(this.kind.view!, { id, record });
    else await this.go(`view/${id}`, { state: record, queryParams });
  }

  /** An editor that is told what to start with lies over the screen that tells it. */
  async create(inputs?: object): Promise<unknown> {
    if (this.isOver || inputs) return this.overlays.over(this.kind.create!, inputs);
    return this.go('create');
  }

  async edit(id: Id, isOver = this.isOver): Promise<void> {
    if (isOver) await this.overlays.over(this.kind.create!, { id });
    else await this.go(`edit/${id}`);
  }

  /** Back to where this screen was opened; a page leads to its list. */
  async close(result = false): Promise<void> {
    if (this.frame) return void (await this.frame.dismiss(result, result ? 'data' : 'dismiss'));
    await this.inSight();
    if (!this.isLeft) await this.leaveFor(`${this.kind.address}/list`);
  }

  /**
   * The way back from a page. It closes whatever lies between, or every page if the one it leads to isn't open. So
   * whoever has come here from what they are writing, as by a notification, goes back step by step.
   */
  async leaveFor(address: string): Promise<void> {
    if (this.isWrittenBeneath && (await this.navigation.pop())) return;
    await this.navigation.navigateBack(address);
  }

  /** An editor leads back to the screen before it, whatever that is. */
  async back(): Promise<void> {
    if (this.frame || !(await this.navigation.pop())) await this.close();
  }

  /**
   * The record is gone, or nobody knows its id yet: its screen closes, and every list reads itself anew. Not those
   * in its own tabs, which would ask for what belonged to the record: they go with the screen, once that has slid
   * away.
   */
  async leaveForLists(): Promise<void> {
    const closing = this.close(true);
    if (!this.isLeft) await closing;
    if (!this.isLeft) await new Promise<void>((gone) => this.place.onDestroy(gone));
    sendAppEvent('admin:refresh_data');
  }

  /** The record takes the place of the editor that has saved it. */
  async giveWayToRecord(id: Id): Promise<void> {
    if (this.frame) {
      const isOpen = await this.frame.dismiss(true, 'data');
      if (isOpen) await this.overlays.over(this.kind.view!, { id });
      return;
    }
    if (this.isLeft) return;
    const record = `${this.kind.address}/view/${id}`;
    // One that was opened by a notification has an address of its own.
    const origin = String(this.origin);
    const address = origin.split(/[;?]/)[0] === record ? origin : record;
    const former = this.router.lastSuccessfulNavigation()?.previousNavigation?.finalUrl;
    // Whoever came from the record goes back to it. Twice in a row, it would take two steps to leave it.
    if (String(former) === address) this.navigation.back();
    else await this.navigation.navigateForward(address, { replaceUrl: true });
  }

  /**
   * An editor takes the place of a record that lies over another screen. A copy that nobody has waited for
   * stands in the lists.
   */
  async giveWayToEditor(id: Id): Promise<void> {
    if (this.isLeft) return void sendAppEvent('admin:refresh_data');
    await this.frame?.dismiss();
    await this.edit(id);
  }

  private async go(way: string, options?: NavigationOptions & { state?: T }): Promise<void> {
    if (this.isLeft) return;
    await this.navigation.navigateForward(`${this.kind.address}/${way}`, options);
  }
}
