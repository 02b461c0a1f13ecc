/*
 * Starts a minimal Ionic app: the root component holds a router outlet, and its single route, the
 * empty path, shows a page with one line of text.
 */
import { Component } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { provideIonicAngular } from '@ionic/angular/provide';

@Component({
  selector: 'app-page',
  imports: [IonContent],
  template: '<ion-content>An empty page</ion-content>',
})
class Page {}

@Component({
  selector: 'app-root',
  imports: [IonApp, IonRouterOutlet],
  template: '<ion-app><ion-router-outlet /></ion-app>',
})
class Root {}

// Without the catch, a failed start would end as an unhandled rejection; this writes it to the
// console.
bootstrapApplication(Root, {
  providers: [provideIonicAngular({ mode: 'ios' }), provideRouter([{ path: '', component: Page }])],
}).catch(console.error);
