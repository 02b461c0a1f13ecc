/*
 * Gives tests Ionic without animations and a router without routes.
 */
import { provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';

export default [
  provideIonicAngular({ mode: 'ios', useSetInputAPI: true, animated: false }),
  provideRouter([]),
];
