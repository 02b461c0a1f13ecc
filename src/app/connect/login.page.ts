/*
 * Signs somebody in to the active installation, by e-mail and password or by a one-time code that
 * is scanned here or handed over by the navigation. Each way builds a form and ends in signIn,
 * which lets one attempt run at a time under the overlay and turns a failure into the text of the
 * error signal. After a success the page doesn't navigate itself; it only closes the modal it may
 * lie in.
 */
import { ChangeDetectionStrategy, Component, effect, inject, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Router, RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonRouterLink, IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { firstValueFrom, type Observable } from 'rxjs';
import { environment } from '../../environment';
import { AuthenticationService } from '../core/authentication.service';
import { Connections } from '../core/connections';
import { messageOf } from '../core/failures';
import { plainFormatting } from '../core/markup';
import { TextPipe, Texts } from '../core/texts';
import { email } from '../records/fields/controls';
import { BusyOverlay } from './busy-overlay';
import { EmailField } from './email-field';
import type { LoginNavigationState } from './login-navigation-state';
import { AddressScanner, isShownBy } from './scan-address';

@Component({
  selector: 'app-login',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EmailField,
    IonButton,
    IonContent,
    IonIcon,
    IonInput,
    IonRouterLink,
    IonRouterLinkWithHref,
    ReactiveFormsModule,
    RouterLink,
    TextPipe,
  ],
  templateUrl: './login.page.html',
})
export class LoginPage {
  private readonly session = inject(AuthenticationService);
  private readonly connections = inject(Connections);
  private readonly router = inject(Router);
  private readonly scanner = inject(AddressScanner);
  private readonly overlay = inject(BusyOverlay);
  private readonly texts = inject(Texts);
  /** There when it lies over what somebody was writing as their sign-in expired. */
  private readonly frame = inject(IonModalToken, { optional: true });

  protected readonly credentials = new FormGroup({
    email: email(),
    password: new FormControl('', {
      nonNullable: true,
      validators: [Validators.required, Validators.minLength(6)],
    }),
  });
  protected readonly error = signal('');
  protected readonly showPassword = signal(false);
  protected readonly isSupported = signal(false);

  constructor() {
    // AddressScanner turns a failure into false, so no catch is needed here. Until the answer
    // comes, scanning counts as unsupported.
    void this.scanner.isSupported().then((supported) => this.isSupported.set(supported));
    // What was typed for one installation is no other's business.
    effect(() => {
      // Read only to make the effect depend on it: the effect runs once at the start and again
      // whenever the active installation changes.
      this.session.active();
      this.credentials.reset();
      this.error.set('');
      this.showPassword.set(false);
    });
  }

  ionViewWillEnter(): void {
    // While the navigation is still running it is the current one; after its end only the last
    // successful one still holds the state.
    const navigation = this.router.currentNavigation() ?? this.router.lastSuccessfulNavigation();
    const state = navigation?.extras.state as Partial<LoginNavigationState> | undefined;
    if (state?.is_demo) {
      const { email, password } = environment.demo;
      this.credentials.setValue({ email, password });
      // The form is read synchronously at the start of login, so the values have to be set before
      // this call.
      void this.login();
    }
    if (state?.qr_code_otp) void this.loginWithOTP(state.qr_code_otp);
  }

  protected async login(): Promise<void> {
    const { email, password } = this.credentials.getRawValue();
    const form = new FormData();
    form.append('email', email);
    form.append('password', password);
    await this.signIn(this.session.login(form));
  }

  protected async scan(): Promise<void> {
    const scanned = await this.scanner.scan();
    // A scan that gave nothing, or a QR code without this parameter, ends silently and leaves the
    // page as it was.
    const code = scanned?.params['qr_code_otp'];
    if (!scanned || !code) return;
    // A code opens the installation that showed it, and is nobody else's business.
    const known = await this.connections.all().catch(() => []);
    const active = this.session.active();
    // If the list couldn't be read, known is empty and isShownBy can match only by the active
    // installation's domain. Without a match the code isn't sent, and the general error text
    // appears.
    if (!active || !isShownBy(active, scanned, known)) return this.fail();
    await this.loginWithOTP(code);
  }

  private async loginWithOTP(code: string): Promise<void> {
    const form = new FormData();
    form.append('qr_code_otp', code);
    await this.signIn(this.session.loginWithOtp(form));
  }

  /** The shell leads whoever is signed in on from the page. */
  private async signIn(attempt: Observable<void>): Promise<void> {
    if (this.overlay.isBusy) return;
    // Kept from before the request: if another installation is active by the time the attempt
    // fails, the message concerns the former one and isn't shown.
    const owner = this.session.active();
    try {
      // firstValueFrom rejects when a stream completes without a value, so the attempt must emit
      // once although its type is void. Otherwise a success would end in the catch below.
      await this.overlay.during(() => firstValueFrom(attempt));
      await this.frame?.dismiss(true);
    } catch (failure) {
      if (owner === this.session.active()) this.fail(messageOf(failure));
    }
  }

  private fail(message = ''): void {
    // Only the text of a formatted message is kept. If nothing but blanks remains, the general
    // text takes its place.
    const text = plainFormatting(message).textContent?.trim();
    this.error.set(text || this.texts.of('something_went_wrong'));
  }
}
