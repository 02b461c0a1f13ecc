import { HttpClient } from '@angular/common/http';
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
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
import { addressOf, isWebAddress } from '../core/addresses';
import { AuthenticationService } from '../core/authentication.service';
import { Connections, type CrmConnection } from '../core/connections';
import { onAppEvent, sendAppEvent } from '../core/events';
import { SignIns } from '../core/sign-ins';
import { TextPipe, Texts } from '../core/texts';
import { required } from '../records/fields/controls';
import type { LoginNavigationState } from './login-navigation-state';
import { AddressScanner, installationOf } from './scan-address';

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

/** An installation that isn't registered yet. */
type Found = Omit<CrmConnection, 'active'>;

const CHECK = '/vandrix/v1/validate_url';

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
  private readonly texts = inject(Texts);

  protected readonly credentials = new FormGroup({
    base_url: required(''),
  });
  protected readonly isLoading = signal(false);
  protected readonly isSupported = signal(false);

  /** Travels only with the connection that is made from the same scan. */
  private qr_code_otp = '';
  private attempts = 0;

  constructor() {
    void this.scanner.isSupported().then((supported) => this.isSupported.set(supported));
    onAppEvent('admin:account_switched', () => this.ionViewWillLeave());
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

  /** Somebody who goes elsewhere, or chooses another installation, doesn't want this one any more. */
  ionViewWillLeave(): void {
    this.attempts++;
    this.isLoading.set(false);
  }

  private async start(is_demo = false): Promise<void> {
    const qr_code_otp = this.qr_code_otp;
    const attempt = ++this.attempts;
    this.isLoading.set(true);
    const entered = this.credentials.getRawValue().base_url;
    const answer = await this.ask(entered);
    if (attempt !== this.attempts) return;
    const isFound = typeof answer !== 'string';
    if (isFound && (await this.register(answer, !!qr_code_otp))) {
      return this.openSignIn({ is_demo, qr_code_otp });
    }
    this.isLoading.set(false);
    if (!isFound) await this.toastPresent(answer);
  }

  /** What lives at the entered address, or why it can't be connected. */
  private async ask(entered: string): Promise<Found | string> {
    const asked = normalizeUrl(entered);
    try {
      const known = (await this.connections.all()).map(({ url }) => addressOf(url));
      const isConnected = (url: string) => known.includes(addressOf(url));
      const refusal = `You are already connected with ${entered}`;
      if (isConnected(asked)) return refusal;
      if (!isWebAddress(asked)) throw new TypeError('Not a web address');
      const check = this.http.get<InstallationInfo | null>(asked + CHECK, { observe: 'response' });
      const { body: info, url: answered } = await firstValueFrom(check);
      if (!info?.status || !info.identifier) return 'Base URL is not vaild';
      // An address that only leads on takes no sign-in: what is posted there gets lost on the way.
      const url = answered?.endsWith(CHECK) ? answered.slice(0, -CHECK.length) : asked;
      if (isConnected(url)) return refusal;
      const { identifier, domain, color, background, company_logo, company_logo_dark } = info;
      return {
        url,
        entered: asked,
        color,
        company_logo,
        company_logo_dark,
        background,
        domain,
        identifier,
      };
    } catch (error) {
      console.info('No connection', error);
      return this.texts.of('connecting_failed');
    }
  }

  /** False when the list can't be stored, which the user has been told. */
  private async register(found: Found, hasCode: boolean): Promise<boolean> {
    // A sign-in of an earlier version finds its owner before another one comes that it could fall to.
    await this.signIns.of(found);
    if (!(await this.connections.add(found))) {
      this.session.reportUnstoredList();
      return false;
    }
    // A code says who comes now. Whoever was here before may have been somebody else.
    const added = hasCode && (await this.connections.active());
    if (added) await this.signIns.end(added, await this.signIns.of(added));
    await this.session.loadAuthData();
    return true;
  }

  private async openSignIn(state: LoginNavigationState): Promise<void> {
    const opening = this.navigation.navigateRoot('/login', { state });
    sendAppEvent('admin:account_switched');
    // Somebody who is still signed in there is asked for first: until the next screen comes, this one is busy.
    this.isLoading.set(true);
    await opening;
  }

  private async toastPresent(message: string): Promise<void> {
    // The foot of the screen is full of buttons.
    const position = 'top';
    const toast = await this.toasts.create({ message, position, color: 'danger', duration: 2000 });
    await toast.present();
  }
}
