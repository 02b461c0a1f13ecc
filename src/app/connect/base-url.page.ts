import { HttpClient } from '@angular/common/http';
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { LottieComponent } from 'ngx-lottie';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../environment';
import { isWebAddress } from '../core/addresses';
import { AuthenticationService } from '../core/authentication.service';
import { Connections } from '../core/connections';
import { sendAppEvent } from '../core/events';
import { SignIns } from '../core/sign-ins';
import { sameId } from '../core/values';
import type { LoginNavigationState } from './login-navigation-state';
import { AddressScanner, installationOf } from './scan-address';
import { TextPipe } from '../core/texts';

/** What an address answers when the server's module is installed there. */
interface InstallationInfo {
  status?: unknown;
  identifier: string;
  domain: string;
  color?: string;
  background?: string;
  company_logo?: string;
  company_logo_dark?: string;
}

const normalizeUrl = (url: string) => url.replace(/\/$/, '');

@Component({
  selector: 'app-base-url',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButton,
    IonContent,
    IonIcon,
    IonInput,
    IonSpinner,
    LottieComponent,
    ReactiveFormsModule,
    TextPipe,
  ],
  templateUrl: './base-url.page.html',
  styles: `
    .picture {
      height: 220px;
      margin-bottom: var(--gap-4);
    }
    .field {
      margin-top: var(--gap-4);
    }
  `,
})
export class BaseUrlPage {
  private readonly http = inject(HttpClient);
  private readonly connections = inject(Connections);
  private readonly signIns = inject(SignIns);
  private readonly session = inject(AuthenticationService);
  private readonly navigation = inject(NavController);
  private readonly toasts = inject(ToastController);
  private readonly scanner = inject(AddressScanner);

  protected readonly credentials = new FormGroup({
    base_url: new FormControl('', { nonNullable: true, validators: Validators.required }),
  });
  protected readonly isLoading = signal(false);
  protected readonly isSupported = signal(false);

  /** Travels only with the connection that is made from the same scan. */
  private qr_code_otp = '';

  constructor() {
    void this.scanner.isSupported().then((supported) => this.isSupported.set(supported));
  }

  protected setUp(): void {
    this.qr_code_otp = '';
    void this.start();
  }

  protected exploreDemo(): void {
    this.qr_code_otp = '';
    this.credentials.setValue({ base_url: environment.demo.url });
    void this.start(true);
  }

  protected async scan(): Promise<void> {
    const scanned = await this.scanner.scan();
    if (!scanned) return;
    this.qr_code_otp = scanned.params['qr_code_otp'] ?? '';
    this.credentials.setValue({ base_url: installationOf(scanned) });
    await this.start();
  }

  private async start(is_demo = false): Promise<void> {
    const qr_code_otp = this.qr_code_otp;
    this.isLoading.set(true);
    const failure = await this.connect(this.credentials.getRawValue().base_url);
    if (failure === undefined) return this.openSignIn({ is_demo, qr_code_otp });
    this.isLoading.set(false);
    if (failure) await this.toastPresent(failure);
  }

  /** Registers the installation at the entered address, or tells why it can't. */
  private async connect(entered: string): Promise<string | undefined> {
    const url = normalizeUrl(entered);
    const connections = await this.connections.all();
    if (connections.some((connection) => normalizeUrl(connection.url) === url)) {
      return `You are already connected with ${entered}`;
    }
    try {
      if (!isWebAddress(url)) throw new TypeError('Not a web address');
      const check = this.http.get<InstallationInfo | null>(`${url}/vandrix/v1/validate_url`);
      const info = await firstValueFrom(check);
      if (!info?.status) return 'Base URL is not vaild';
      return (await this.register(url, info)) ? undefined : '';
    } catch (error) {
      console.info('No connection', error);
      return 'Something went wrong while connecting with Base URL';
    }
  }

  private async register(url: string, info: InstallationInfo): Promise<boolean> {
    const { identifier, domain, color, background, company_logo, company_logo_dark } = info;
    const known = (await this.connections.all()).find((connection) =>
      sameId(connection.identifier, identifier),
    );
    await this.signIns.settleOrigin(known ?? { identifier, url }, !!known);
    const stored = await this.connections.add({
      url,
      color,
      company_logo,
      company_logo_dark,
      background,
      domain,
      identifier,
    });
    if (stored) await this.session.loadAuthData();
    else this.session.reportUnstoredList();
    return stored;
  }

  private openSignIn(state: LoginNavigationState): void {
    void this.navigation.navigateRoot('/login', { state });
    sendAppEvent('admin:account_switched');
  }

  private async toastPresent(message: string): Promise<void> {
    const toast = await this.toasts.create({ message, color: 'danger', duration: 2000 });
    await toast.present();
  }
}
