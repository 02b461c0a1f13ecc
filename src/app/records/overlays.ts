import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import type { ModalOptions } from '@ionic/angular';
import { ModalController } from '@ionic/angular/modal-controller';
import { AnimationService } from '../core/animation.service';
import { AuthenticationService } from '../core/authentication.service';
import { Texts } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import type { LateScreen } from './kind';
import { nameOfOpener } from './opener';

/** The heights of the screen at which a sheet rests, and the one at which it opens. */
export interface SheetStops {
  stops: number[];
  at: number;
}

/** Half of the screen, for a few lines of text. */
export const SMALL_SHEET: SheetStops = { stops: [0, 0.25, 0.5, 0.75], at: 0.5 };
export const LARGE_SHEET: SheetStops = { stops: [0, 0.25, 0.5, 0.75, 1], at: 0.75 };
export const TALL_SHEET: SheetStops = { stops: [0, 0.25, 0.5, 0.75, 0.9, 1], at: 0.9 };

/** What somebody has written and not yet saved: in a form, or where a screen says so itself. */
export const UNSAVED = ':is(.ng-dirty, .unsaved)';

/** What screens go on saving that were closed too early. */
const unfinished = new WeakMap<HTMLIonModalElement, Promise<unknown>>();

/** Whoever opened the screen hears of what it saves, also when somebody closes it before the server has answered. */
export function tellOpener(frame: HTMLIonModalElement, result: Promise<unknown>): void {
  unfinished.set(frame, result);
}

/**
 * Opens screens over the one that is there, and tells what they close with: nothing when they were merely
 * closed. While one is on its way, or another page, a second tap opens no other. What a screen starts with may be on
 * its way, too.
 */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly modals = inject(ModalController);
  private readonly animations = inject(AnimationService);
  private readonly session = inject(AuthenticationService);
  private readonly toasts = inject(TavToastService);
  private readonly texts = inject(Texts);
  private readonly router = inject(Router);
  private readonly opened = new Set<HTMLIonModalElement>();
  /** One is on its way, and no other opens meanwhile. */
  isOpening = false;

  /** What lies over the page and the others, unless it is just closing. */
  get uppermost(): HTMLIonModalElement | undefined {
    return [...this.opened].at(-1);
  }

  /** A record or an editor: it slides in from the end and covers the screen. */
  over<Result>(screen: LateScreen, inputs: object = {}): Promise<Result | undefined> {
    const { enterAnimation, leaveAnimation } = this.animations;
    return this.open(screen, { componentProps: inputs, enterAnimation, leaveAnimation });
  }

  /** A choice or a form that covers the screen in the kit's own way. */
  full<Result>(screen: LateScreen, inputs: object = {}): Promise<Result | undefined> {
    return this.open(screen, { componentProps: inputs });
  }

  /** A box in the middle of the screen, as large as its class says. */
  dialog<Result>(
    screen: LateScreen,
    inputs: object,
    cssClass: string,
  ): Promise<Result | undefined> {
    return this.open(screen, { componentProps: inputs, cssClass });
  }

  /** Rises from the foot of the screen. */
  sheet<Result>(
    screen: LateScreen,
    inputs: object = {},
    { stops, at }: SheetStops = SMALL_SHEET,
  ): Promise<Result | undefined> {
    return this.open(screen, {
      componentProps: inputs,
      breakpoints: stops,
      initialBreakpoint: at,
      handleBehavior: 'cycle',
    });
  }

  private async open<Result>(
    screen: LateScreen,
    options: Omit<ModalOptions, 'component'>,
  ): Promise<Result | undefined> {
    if (this.isOpening || this.router.currentNavigation()) return undefined;
    this.isOpening = true;
    const opener = nameOfOpener();
    try {
      const [owner, page, below] = [this.session.BASE_URL, this.router.url, this.uppermost];
      const [component, componentProps] = await Promise.all([
        screen().catch(console.error),
        arrived(options.componentProps),
      ]);
      // A browser fetches the code now: there may be no network, or a newer version of the app in its place.
      if (!component) {
        this.toasts.show(this.texts.of('request_failed_connection'), 'danger');
        return undefined;
      }
      // Another company has taken over meanwhile, and closed what belonged to the one before.
      if (!componentProps || owner !== this.session.BASE_URL) return undefined;
      // Whoever has gone on meanwhile doesn't find it over another screen.
      const isLeft = this.router.currentNavigation() || page !== this.router.url;
      if (isLeft || below !== this.uppermost) return undefined;
      const modal: HTMLIonModalElement = await this.modals.create({
        mode: 'ios',
        canDismiss: async (_, role) => !isStray(role) || !modal.querySelector(UNSAVED),
        ...options,
        component,
        componentProps,
      });
      this.opened.add(modal);
      void modal.onWillDismiss().then(() => this.forget(modal));
      // With it, the keyboard only came in from what lies beneath, where nobody is any more.
      modal.removeAttribute('tabindex');
      const rising = modal.present();
      if (modal.breakpoints) fitSheet(modal, modal.breakpoints.at(-1)!, rising);
      await rising.catch((error) => {
        // Nobody could ever close it, nor get at what lies beneath.
        modal.remove();
        this.forget(modal);
        throw error;
      });
      this.shutWhatIsCovered();
      const title = modal.querySelector('ion-title, h1')?.textContent?.trim();
      const within = modal.shadowRoot!;
      within.querySelector('[role=dialog]')!.ariaLabel = title || opener || null;
      // The kit calls it by an English name.
      const handle = within.querySelector('.modal-handle');
      if (handle) handle.ariaLabel = this.texts.of('change_height');
      this.isOpening = false;
      const { data } = await modal.onDidDismiss<Result>();
      return data || ((await unfinished.get(modal)) as Result | undefined);
    } finally {
      this.isOpening = false;
    }
  }

  private forget(modal: HTMLIonModalElement): void {
    this.opened.delete(modal);
    this.shutWhatIsCovered();
  }

  /** Neither the keyboard nor a screen reader comes to what lies beneath another screen. */
  private shutWhatIsCovered(): void {
    const { uppermost } = this;
    const page = document.querySelector<HTMLElement>('ion-split-pane');
    for (const screen of [page, ...this.opened]) {
      if (screen) screen.inert = !!uppermost && screen !== uppermost;
    }
  }
}

/** What a screen starts with. Nothing when some of it was awaited and doesn't come. */
async function arrived(inputs: object = {}): Promise<object | undefined> {
  const names = Object.keys(inputs);
  const given: unknown[] = Object.values(inputs);
  const values = await Promise.all(given);
  const isMissing = given.some((input, at) => input instanceof Promise && !values[at]);
  return isMissing ? undefined : Object.fromEntries(names.map((name, at) => [name, values[at]]));
}

/**
 * A sheet is as tall as the screen, and lower ones hang out of it at the foot. What they show has to end where
 * the highest stop lets the screen end. Whoever comes by keyboard to what isn't in sight yet raises the sheet,
 * and so does whoever writes in it when the phone's keyboard comes, which takes half of the room.
 */
function fitSheet(sheet: HTMLIonModalElement, highest: number, rising: Promise<void>): void {
  /** While it still rises, the kit doesn't move it, and nothing is where it will be. */
  const raiseIf = async (isNeeded: () => boolean) => {
    await rising;
    if (isNeeded()) await sheet.setCurrentBreakpoint(highest);
  };
  const makeRoom = () => void raiseIf(() => !!sheet.querySelector(':focus'));
  sheet.style.setProperty('--shown', `${highest * 100}%`);
  sheet.addEventListener('focusin', ({ target }) => {
    const field = target as HTMLElement;
    void raiseIf(() => field.getBoundingClientRect().bottom > innerHeight);
  });
  visualViewport!.addEventListener('resize', makeRoom);
  void sheet.onDidDismiss().then(() => visualViewport!.removeEventListener('resize', makeRoom));
}

/** A tap beside a sheet or a pull at it, which must not cost what somebody has written. */
const isStray = (role: string | undefined): boolean => role === 'backdrop' || role === 'gesture';
