/*
 * Shows the welcome screen and prepares the app for its first connection. The button clears the
 * stored secrets, then notes in the preferences that the intro has been passed, then makes the
 * base-url page the new root. These steps await one another, and their order matters. FirstScreen
 * decides only whether the picture is rendered; text and button are there regardless.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { FirstScreen } from '../core/first-screen';
import { INTRO_KEY } from '../core/store-keys';
import { Preferences } from '../phone/preferences';
import { SecretStore } from '../phone/secret-store';

@Component({
  selector: 'app-intro',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonContent],
  template: `
    <ion-content>
      <div class="entry">
        <div class="picture">
          @if (firstScreen.stands()) {
            <img [src]="isDark ? '/assets/intro-dark.svg' : '/assets/intro.svg'" alt="" />
          }
        </div>
        <h1 class="display">Your Orvane CRM<br />journey Starts with<br />us</h1>
        <p class="running">
          Managing clients or assigning tasks<br />everything is possible with Quorlen
        </p>
        <div class="foot">
          <ion-button expand="block" mode="ios" (click)="start()">Get Started</ion-button>
        </div>
      </div>
    </ion-content>
  `,
  styles: `
    /* The kit hides a page until it has prepared it, but somebody reads these words already. */
    :host(.ion-page-invisible) {
      opacity: 1;
    }
    /* Words and button don't wait for the picture, nor move when it comes. */
    .picture {
      aspect-ratio: 342 / 330;
      max-height: 44vh;
      margin-bottom: var(--gap-8);
    }
    img {
      display: block;
      width: 100%;
      height: 100%;
    }
    .running {
      margin-top: var(--gap-3);
    }
  `,
})
export class IntroPage {
  protected readonly firstScreen = inject(FirstScreen);
  private readonly preferences = inject(Preferences);
  private readonly secrets = inject(SecretStore);
  private readonly navigation = inject(NavController);

  /**
   * Read once, as the page is created; a later change of the body's class doesn't swap the
   * picture.
   */
  protected readonly isDark = document.body.classList.contains('dark');

  /** Seen once after each installation of the app, so nobody has signed in to this one yet. */
  protected async start(): Promise<void> {
    // A failed clearing is only logged, so it can't keep anybody from getting past the intro.
    await this.secrets.clear().catch((error) => console.warn('Old sign-ins may be left', error));
    // Comes after the clearing: if the app is closed in between, the key isn't written yet, and
    // pressing the button again clears once more.
    await this.preferences.set(INTRO_KEY, 'true');
    // As a new root that replaces the history entry, the next page has no way back to the intro.
    await this.navigation.navigateRoot('/base-url', { replaceUrl: true });
  }
}
