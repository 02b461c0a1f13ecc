import {
  afterNextRender,
  ChangeDetectionStrategy,
  ChangeDetectorRef,
  Component,
  computed,
  effect,
  inject,
  Injector,
  signal,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { NavController } from '@ionic/angular/nav-controller';
import { first } from 'rxjs';
import { IntroPage } from '../connect/intro.page';
import { Appearance } from '../core/appearance';
import { onAppEvent } from '../core/events';
import { FirstScreen, painted } from '../core/first-screen';
import { LanguageService } from '../core/language.service';
import { TextPipe } from '../core/texts';
import { Greeting } from './greeting';
import { SideMenu } from './side-menu';

const RIGHT_TO_LEFT = ['ar', 'fa'];

/**
 * Navigations bring records along, and the browser's history keeps them. Whoever comes back by it may have
 * another installation before them by now, so the record is read anew.
 */
function forgetOldRecords(router: Router): void {
  router.events.subscribe((event) => {
    if (event instanceof NavigationStart && event.restoredState) {
      delete router.currentNavigation()?.extras.state;
    }
  });
}

/**
 * Somebody without a photo, or with one that can't be had, shows a plain disc, where browsers would draw a torn
 * picture. Not all of them let styles alone cover that.
 */
function markLostPictures(): void {
  const mark = ({ type, target }: Event) => {
    if (target instanceof HTMLImageElement) target.classList.toggle('lost', type === 'error');
  };
  for (const type of ['error', 'load']) document.addEventListener(type, mark, { capture: true });
}

/** The frame around every screen: the page area, and the side menu beside or over it. */
@Component({
  selector: 'app-root',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IntroPage, IonApp, IonMenu, IonRouterOutlet, IonSplitPane, SideMenu, TextPipe],
  template: `
    <ion-app [class.right-to-left]="isRightToLeft()">
      @if (isGreeting()) {
        <app-intro class="ion-page" />
      }
      @if (isBuilt()) {
        <ion-split-pane contentId="main" when="md">
          @defer (when hasMenu()) {
            <ion-menu
              contentId="main"
              menuId="main-menu"
              type="overlay"
              [attr.aria-label]="'menu' | text"
              (ionWillOpen)="sideMenu.opened()"
            >
              <app-side-menu #sideMenu />
            </ion-menu>
          }
          <ion-router-outlet id="main" />
        </ion-split-pane>
      }
    </ion-app>
  `,
  styles: `
    ion-menu {
      --width: 100%;
      --max-width: 100%;
    }
    /* The kit makes it narrower on the narrowest phones. */
    ion-menu::part(container) {
      --width: 100%;
    }
    ion-split-pane {
      --side-min-width: 320px;
      --side-max-width: 360px;
    }
  `,
})
export class AppComponent {
  private readonly injector = inject(Injector);
  private readonly navigation = inject(NavController);
  private readonly outlet = viewChild.required(IonRouterOutlet);
  private readonly router = inject(Router);
  private readonly changes = inject(ChangeDetectorRef);
  private readonly firstScreen = inject(FirstScreen);
  private readonly language = inject(LanguageService);
  protected readonly isGreeting = inject(Greeting).isOn;
  protected readonly isBuilt = signal(!this.isGreeting());
  protected readonly hasMenu = signal(false);
  protected readonly defaultLang = toSignal(this.language.lang, { requireSync: true });
  protected readonly isRightToLeft = computed(() => RIGHT_TO_LEFT.includes(this.defaultLang()));

  constructor() {
    forgetOldRecords(this.router);
    markLostPictures();
    void inject(Appearance).applyStored();
    onAppEvent('admin:logged_out', () =>
      this.navigation.navigateRoot('/login', { replaceUrl: true }),
    );
    const arrived = this.router.events.pipe(first((event) => event instanceof NavigationEnd));
    if (this.isGreeting()) arrived.subscribe(() => this.endGreeting());
    afterNextRender(() => void this.findTheWay());
    void this.firstScreen.drawn.then(() => this.startTheRest());
    effect(() => {
      document.documentElement.lang = this.defaultLang();
      document.documentElement.dir = this.isRightToLeft() ? 'rtl' : 'ltr';
    });
  }

  private async findTheWay(): Promise<void> {
    await (this.isGreeting() && painted());
    this.isBuilt.set(true);
    this.router.initialNavigation();
  }

  /** Not a moment after its like has arrived, or there would be two of them. */
  private endGreeting(): void {
    this.isGreeting.set(false);
    this.changes.detectChanges();
  }

  private async startTheRest(): Promise<void> {
    // The welcome screen didn't wait for the texts, and the menu would show their keys.
    void this.language.ready.then(() => this.hasMenu.set(true));
    const { StartUp } = await import('./start-up');
    this.injector.get(StartUp).run(this.outlet());
  }
}
