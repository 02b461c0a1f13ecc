import { ChangeDetectionStrategy, Component, computed, effect, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonApp } from '@ionic/angular/ion-app';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { LanguageService } from '../core/language.service';
import { FirstScreen } from './first-screen';
import { MenuContent } from './menu-content';
import { SideMenu } from './side-menu';
import { StartUp } from './start-up';

const RIGHT_TO_LEFT = ['ar', 'fa'];

/** The frame around every screen: the page area, and the side menu beside or over it. */
@Component({
  selector: 'app-root',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonApp, IonMenu, IonRouterOutlet, IonSplitPane, SideMenu],
  template: `
    <ion-app [class.right-to-left]="isRightToLeft()">
      <ion-split-pane contentId="main" when="md">
        <ion-menu contentId="main" menuId="main-menu" type="overlay">
          @defer (when firstScreen.stands()) {
            <app-side-menu />
          }
        </ion-menu>
        <ion-router-outlet id="main" />
      </ion-split-pane>
    </ion-app>
  `,
  styles: `
    ion-menu {
      --width: 100%;
      --max-width: 100%;
    }
    ion-split-pane {
      --side-min-width: 320px;
      --side-max-width: 360px;
    }
  `,
})
export class AppComponent {
  protected readonly firstScreen = inject(FirstScreen);
  protected readonly defaultLang = toSignal(inject(LanguageService).lang, { requireSync: true });
  protected readonly isRightToLeft = computed(() => RIGHT_TO_LEFT.includes(this.defaultLang()));

  constructor() {
    inject(StartUp).run();
    inject(MenuContent);
    effect(() => {
      document.documentElement.lang = this.defaultLang();
      document.documentElement.dir = this.isRightToLeft() ? 'rtl' : 'ltr';
    });
  }
}
