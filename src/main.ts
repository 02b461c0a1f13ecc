/*
 * Registers the icons before the app starts, so they are known to its first components, and logs a
 * failed start.
 */
import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from './app/shell/app.config';
import { AppComponent } from './app/shell/app.component';
import { registerIcons } from './app/core/icons';

registerIcons();
bootstrapApplication(AppComponent, appConfig).catch((error) => console.error(error));
