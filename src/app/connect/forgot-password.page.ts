/*
 * Sends the entered e-mail address to the session service to ask for a new password, and tells the
 * outcome in a toast. The request runs under the shared busy overlay, which is gone before the
 * toast appears. Only an accepted request empties the form and leads back to the sign-in; after a
 * refusal or a failure the address stays for another try.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { messageOf } from '../core/failures';
import { TavToastService } from '../core/toast.service';
import { email } from '../records/fields/controls';
import { BusyOverlay } from './busy-overlay';
import { EmailField } from './email-field';
import { TextPipe, Texts } from '../core/texts';

@Component({
  selector: 'app-forgot-password',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EmailField,
    IonButton,
    IonContent,
    IonRouterLinkWithHref,
    ReactiveFormsModule,
    RouterLink,
    TextPipe,
  ],
  template: `
    <ion-content>
      <form class="entry" [formGroup]="credentials" (ngSubmit)="forgotPassword()">
        <h1 class="display">{{ 'forgot_password' | text }}</h1>
        <p class="running">
          {{ 'enter_the_email_use_to_login' | text }} <b>{{ 'CRM' | text }}</b>.
        </p>
        <div class="fields">
          <app-email-field [control]="credentials.controls.email" />
          <a class="link" routerLink="/login" routerDirection="back">
            {{ 'try_login' | text }}
          </a>
        </div>
        <div class="foot">
          <ion-button expand="block" type="submit" [disabled]="credentials.invalid">
            {{ 'confirm' | text }}
          </ion-button>
        </div>
      </form>
    </ion-content>
  `,
})
export class ForgotPasswordPage {
  private readonly session = inject(AuthenticationService);
  private readonly navigation = inject(NavController);
  private readonly toasts = inject(TavToastService);
  private readonly overlay = inject(BusyOverlay);
  private readonly texts = inject(Texts);

  protected readonly credentials = new FormGroup({ email: email() });

  protected async forgotPassword(): Promise<void> {
    // Stands before the first await: during sets isBusy at once, so a second submit ends here even
    // while the overlay is still being made.
    if (this.overlay.isBusy) return;
    const form = new FormData();
    form.append('email', this.credentials.getRawValue().email);
    try {
      const request = this.session.forgotPassword(form);
      // The subscription happens inside the callback, so it starts only once the overlay is
      // presented.
      const answer = await this.overlay.during(() => firstValueFrom(request));
      // Only a real true counts. An empty answer, or a status such as 1 or "true", is treated as a
      // refusal.
      const accepted = answer?.status === true;
      // Also makes the control untouched and pristine, so the emptied field shows no message.
      if (accepted) this.credentials.reset();
      this.toasts.show(
        answer?.message || this.texts.of('something_went_wrong'),
        accepted ? 'success' : 'danger',
      );
      if (accepted) await this.navigation.navigateBack('/login');
    } catch (failure) {
      // Failures of the request and of the overlay both end here; one with an empty message gets
      // the general text.
      this.toasts.show(messageOf(failure) || this.texts.of('something_went_wrong'), 'danger');
    }
  }
}
