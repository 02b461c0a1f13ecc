import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { type ApplicationConfig, inject, provideAppInitializer } from '@angular/core';
import {
  PreloadAllModules,
  provideRouter,
  RouteReuseStrategy,
  withComponentInputBinding,
  withPreloading,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { provideLottieOptions } from 'ngx-lottie';
import { requestLayer } from '../core/interceptor';
import { LanguageService, TranslationFiles } from '../core/language.service';
import { routes } from './app.routes';

export const appConfig: ApplicationConfig = {
  providers: [
    provideIonicAngular({
      mode: 'ios',
      swipeBackEnabled: true,
      backButtonIcon: '/assets/icon/left.svg',
      backButtonText: '',
      menuIcon: '/assets/icon/menu.svg',
      innerHTMLTemplatesEnabled: true,
      useSetInputAPI: true,
    }),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    provideRouter(routes, withPreloading(PreloadAllModules), withComponentInputBinding()),
    provideHttpClient(withInterceptors([requestLayer])),
    provideTranslateService({ loader: provideTranslateLoader(TranslationFiles) }),
    provideLottieOptions({
      player: () => import('lottie-web/build/player/esm/lottie_light.min.js'),
    }),
    // Texts first, so that no screen shows its keys.
    provideAppInitializer(() => inject(LanguageService).defaultLanguage()),
  ],
};
