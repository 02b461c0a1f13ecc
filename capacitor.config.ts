/// <reference types="@capacitor/push-notifications" />
/// <reference types="@capacitor/splash-screen" />
import type { CapacitorConfig } from '@capacitor/cli';

export default {
  appId: 'com.orvane.crm',
  appName: 'Orvane CRM',
  webDir: 'www',
  android: {
    // The app itself is served as https, and a CRM may live at a plain http address.
    allowMixedContent: true,
  },
  plugins: {
    SplashScreen: {
      // The app hides the splash itself, behind its first screen: this only ends a start that failed.
      // The native projects hold the background, because one colour here would serve just one look.
      launchAutoHide: true,
      launchShowDuration: 10_000,
    },
    PushNotifications: { presentationOptions: ['badge', 'sound', 'banner', 'list'] },
    CapacitorSQLite: { iosIsEncryption: false, androidIsEncryption: false },
  },
} satisfies CapacitorConfig;
