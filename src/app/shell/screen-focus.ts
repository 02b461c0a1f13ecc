import { controlInUse } from '../records/opener';

const HEADING = 'ion-title, h1';

function focusMenuButton(): void {
  const buttons = [...document.querySelectorAll('ion-menu-button')];
  const button = buttons.find(({ offsetParent }) => offsetParent);
  button?.shadowRoot?.querySelector('button')?.focus();
}

/**
 * After a change of screen, whoever listens to the app hears the new screen's heading, and whoever comes back
 * goes on from where they left. (The kit's own way takes what it gives the focus out of the keyboard's reach.)
 */
export function moveFocusWithScreens(): void {
  const leftAt = new WeakMap<EventTarget, HTMLElement>();
  /** While the side menu is open it holds the focus: what comes after it waits. */
  let afterMenu: (() => void) | undefined;
  const isScreen = (target: EventTarget | null): target is HTMLElement =>
    target instanceof HTMLElement && target.parentElement?.localName === 'ion-router-outlet';

  const moveInto = (screen: HTMLElement): void => {
    // A search bar may have taken it already.
    if (screen.contains(document.activeElement)) return;
    const left = leftAt.get(screen);
    if (left?.isConnected) return left.focus({ preventScroll: true });
    const heading = screen.querySelector<HTMLElement>(HEADING);
    if (!heading) return;
    heading.tabIndex = -1;
    heading.focus({ preventScroll: true });
  };

  // Neither event rises from the screen that it is about.
  const listen = (event: string, react: (screen: HTMLElement) => void) =>
    document.addEventListener(event, ({ target }) => isScreen(target) && react(target), true);

  listen('ionViewWillLeave', (screen) => {
    if (screen.contains(document.activeElement)) leftAt.set(screen, controlInUse()!);
  });
  listen('ionViewDidEnter', (screen) => {
    if (afterMenu) afterMenu = () => moveInto(screen);
    else moveInto(screen);
  });

  document.addEventListener('ionWillOpen', ({ target }) => {
    if ((target as HTMLElement).localName !== 'ion-menu') return;
    afterMenu = focusMenuButton;
  });
  document.addEventListener('ionDidClose', ({ target }) => {
    if ((target as HTMLElement).localName !== 'ion-menu') return;
    afterMenu?.();
    afterMenu = undefined;
  });
}
