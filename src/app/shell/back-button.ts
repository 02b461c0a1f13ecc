import { inject, Injector } from '@angular/core';
import { Router } from '@angular/router';
import type { BackButtonEvent } from '@ionic/angular';
import { NavController } from '@ionic/angular/nav-controller';

/** The kit answers at 100, as to a tap beside the sheet, which an editor withstands. */
const BEFORE_THE_KIT = 101;
/** It leaves a screen at 0, and does nothing on the first one. */
const BEFORE_THE_SCREEN = 1;

/** The text editor's dialogs and menus, and the camera of a browser. They lie over everything else. */
const OF_OTHERS = '.tox-dialog, .tox-menu, pwa-camera-modal-instance';

/**
 * What lies over the screen, the side menu too. The last one is uppermost. What is still out of sight will
 * stand there in a moment, and a slow phone takes some time for that.
 */
const whatIsOpen = () => [
  ...document.querySelectorAll<HTMLElement>(
    `ion-menu.show-menu, ion-modal, ion-popover, ion-action-sheet, ion-alert, ${OF_OTHERS}`,
  ),
];

/**
 * The phone's back button, and the browser's, close what lies over a screen before they leave the screen.
 * This has to listen before the router does: the window tells its listeners in their order.
 */
export function followBackButtons(): void {
  const injector = inject(Injector);

  document.addEventListener('ionBackButton', (event) => {
    const sheet = whatIsOpen().at(-1);
    const { register } = (event as BackButtonEvent).detail;
    if (sheet) register(BEFORE_THE_KIT, () => close(sheet));
    else register(BEFORE_THE_SCREEN, () => leaveScreen(injector));
  });

  // How far it is to where the browser came from. Older ones don't tell: they went back by one, most likely.
  let wayThere = 1;
  globalThis.navigation?.addEventListener('currententrychange', ({ from }) => {
    wayThere = from.index - navigation.currentEntry!.index;
  });

  let isReturning = false;
  addEventListener('popstate', (event) => {
    const { navigationId } = (event.state ?? {}) as { navigationId?: number };
    const here = injector.get(Router).lastSuccessfulNavigation()?.id;
    const sheet = whatIsOpen().at(-1);
    // Sent there by the lines below. The screen never changed. After a reload, other entries may have its number.
    const hasReturned = isReturning && navigationId === here;
    isReturning = false;
    if (hasReturned) {
      event.stopImmediatePropagation();
    } else if (sheet) {
      event.stopImmediatePropagation();
      isReturning = true;
      history.go(wayThere);
      close(sheet);
    }
  });
}

/** Whoever is on the first screen leaves the app, as every other one on the phone. */
async function leaveScreen(injector: Injector): Promise<void> {
  if (await injector.get(NavController).pop()) return;
  const { InstalledApp } = await import('../phone/installed-app');
  await injector.get(InstalledApp).minimize();
}

/** Notices that have no "Cancel" stay. */
function close(sheet: HTMLElement): void {
  if (sheet.matches('ion-menu')) void closeMenu(sheet as HTMLIonMenuElement);
  else if (sheet.matches(OF_OTHERS)) {
    // They close as Escape is let go, a menu on one of its entries.
    const entry = sheet.querySelector('[role^=menuitem]') ?? sheet;
    const escape = { key: 'Escape', keyCode: 27, bubbles: true };
    entry.dispatchEvent(new KeyboardEvent('keyup', escape));
  } else if (canBeCancelled(sheet))
    void (sheet as HTMLIonModalElement).dismiss(undefined, 'cancel');
}

/** While it moves, the menu hears nothing. */
export async function closeMenu(menu: HTMLIonMenuElement): Promise<void> {
  if (await menu.close()) return;
  await new Promise((resolve) => {
    for (const name of ['ionDidOpen', 'ionDidClose']) {
      menu.addEventListener(name, resolve, { once: true });
    }
  });
  await menu.close();
}

function canBeCancelled(sheet: HTMLElement): boolean {
  if (!sheet.matches('ion-alert')) return true;
  const { buttons } = sheet as HTMLIonAlertElement;
  return buttons.some((button) => typeof button !== 'string' && button.role === 'cancel');
}
