/*
 * Sets up the services that the whole app shares, and the order in which it starts. The back
 * button listeners are added while the injector is being built, ahead of the router's own. The
 * greeting is prepared next, before the root component is created, which reads its state in its
 * first fields. Only that component then sets the router going.
 */
import { provideHttpClient, withInterceptors } from '@angular/common/http';
import {
  type ApplicationConfig,
  inject,
  provideAppInitializer,
  provideEnvironmentInitializer,
} from '@angular/core';
import {
  provideRouter,
  RouteReuseStrategy,
  withComponentInputBinding,
  withDisabledInitialNavigation,
  withPreloading,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { provideAnimationPlayer } from '../core/animation-player';
import { PreloadInBackground } from '../core/first-screen';
import { requestLayer } from '../core/interceptor';
import { TranslationFiles } from '../core/language.service';
import { routes } from './app.routes';
import { followBackButtons } from './back-button';
import { Greeting } from './greeting';

/**
 * Ionic's route strategy reuses a screen only if its parameters are the same too, so an address
 * that differs in a parameter alone opens another screen on the stack.
 */
export const appConfig: ApplicationConfig = {
  providers: [
    provideEnvironmentInitializer(followBackButtons),
    provideIonicAngular({
      mode: 'ios',
      swipeBackEnabled: true,
      backButtonIcon: '/assets/icon/left.svg',
      backButtonText: '',
      menuIcon: '/assets/icon/menu.svg',
      useSetInputAPI: true,
    }),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    provideAppInitializer(() => inject(Greeting).prepare()),
    provideRouter(
      routes,
      withPreloading(PreloadInBackground),
      withComponentInputBinding(),
      // The root component begins it.
      withDisabledInitialNavigation(),
    ),
    provideHttpClient(withInterceptors([requestLayer])),
    provideTranslateService({ loader: provideTranslateLoader(TranslationFiles) }),
    provideAnimationPlayer(),
  ],
};
