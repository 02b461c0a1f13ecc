import { HttpClient } from '@angular/common/http';
import { inject, Injectable, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { BehaviorSubject, catchError, from, Observable, switchMap, throwError } from 'rxjs';
import { Device } from '../phone/device';
import { Connections, type CrmConnection } from './connections';
import { sendAppEvent } from './events';
import { type AuthRecord, SignIns, type StaffUser } from './sign-ins';
import { StorageService } from './storage.service';
import { signInKey } from './store-keys';
import { TavToastService } from './toast.service';
import { isOn, sameId } from './values';
import { Texts } from './texts';

/** How long a start waits for the server before it trusts the stored sign-in. */
const PATIENCE = 1000;

interface SignInAnswer {
  result?: AuthRecord;
}

type StaffAnswer = StaffUser & { status?: boolean };

/** Who is signed in to which installation, and what they may do there. */
@Injectable({ providedIn: 'root' })
export class AuthenticationService {
  private readonly http = inject(HttpClient);
  private readonly connections = inject(Connections);
  private readonly signIns = inject(SignIns);
  private readonly storage = inject(StorageService);
  private readonly toasts = inject(TavToastService);
  private readonly texts = inject(Texts);
  private readonly navigation = inject(NavController);
  private readonly device = inject(Device);

  private readonly record = signal<AuthRecord | undefined>(undefined);
  private active?: CrmConnection;

  /** Rises with every load, sign-in and sign-out; what began before the last one no longer counts. */
  private turn = 0;

  /** Unknown (null) until the first load has come to an answer. Repeats are sent, too. */
  readonly isAuthenticated = new BehaviorSubject<boolean | null>(null);

  constructor() {
    void this.loadAuthData();
  }

  get BASE_URL(): string | undefined {
    return this.active?.url;
  }

  get IDENTIFIER(): string | undefined {
    return this.active?.identifier;
  }

  /** The key of the active installation's sign-in. */
  get AUTH_DATA(): string {
    return this.active ? signInKey(this.active.identifier) : 'orvanecrm-auth-token';
  }

  get auth(): AuthRecord | undefined {
    return this.record();
  }

  /** Follows the stored list: the active installation, its sign-in, and whether that still holds. */
  async loadAuthData(): Promise<void> {
    const turn = ++this.turn;
    const active = await this.connections.active();
    if (turn !== this.turn) return;
    if (!active) return this.isAuthenticated.next(false);
    this.active = active;

    await this.signIns.settleOrigin(active, true);
    const record = await this.signIns.of(active);
    if (turn !== this.turn) return;
    if (!record) return this.isAuthenticated.next(false);
    this.record.set(record);
    this.refreshStaff(turn, active, record);
  }

  /** Makes a registered installation the active one. */
  async switchAccount(identifier: string): Promise<boolean> {
    if (!(await this.connections.activate(identifier))) {
      this.reportUnstoredList();
      return false;
    }
    await this.loadAuthData();
    sendAppEvent('admin:account_switched');
    return true;
  }

  reportUnstoredList(): void {
    this.toasts.show(this.texts.of('installations_not_stored'), 'danger');
  }

  login(form: FormData): Observable<void> {
    return this.signIn('/vandrix/v1/login/auth', form);
  }

  loginWithOtp(form: FormData): Observable<void> {
    return this.signIn('/vandrix/v1/login/qr_code_otp', form).pipe(
      catchError((failure) =>
        throwError(
          () =>
            new Error(
              failure?.name === 'HttpErrorResponse'
                ? 'Login failed due to a server error. Please try again later.'
                : 'An unexpected error occurred during login.',
            ),
        ),
      ),
    );
  }

  forgotPassword(form: FormData): Observable<{ status?: unknown; message?: string } | null> {
    return this.http.post<{ status?: unknown; message?: string } | null>(
      '/vandrix/v1/login/forgot_password',
      form,
    );
  }

  getUserDataByStaffid(staffid: StaffUser['staffid']): Observable<StaffAnswer | null> {
    return this.http.get<StaffAnswer | null>(
      `/vandrix/v2/staffs/${encodeURIComponent(String(staffid))}`,
    );
  }

  hasPermission(feature: string, capabilities: string | string[]): boolean {
    const staff = this.auth?.data;
    if (!staff) return false;
    if (isOn(staff.admin)) return true;
    const asked = [capabilities].flat();
    return !!staff.permissions?.some(
      (entry) => entry.feature === feature && asked.includes(entry.capability),
    );
  }

  logout(): Observable<void> {
    const active = this.active;
    return from(this.device.id()).pipe(
      switchMap((device) =>
        this.http.get(
          `/vandrix/v1/login/logout/${this.auth?.data.staffid}/${encodeURIComponent(device)}`,
        ),
      ),
      switchMap(async () => {
        this.turn++;
        this.storage.removeStorageData();
        if (active) await this.signIns.remove(active);
        this.isAuthenticated.next(false);
      }),
    );
  }

  /**
   * The server no longer takes the sign-in that a request was signed with, or there was none. A sign-in
   * that has taken its place since then stays.
   */
  async dropSignIn(owner: CrmConnection, rejected: AuthRecord | undefined): Promise<void> {
    const stored = await this.signIns.of(owner);
    if (stored && stored.token !== rejected?.token) return;
    if (stored) await this.signIns.remove(owner);
    if (!sameId(owner.identifier, this.IDENTIFIER)) return;
    this.turn++;
    // First the flag, then the way: a signed-in user would be turned away from the sign-in screen.
    this.isAuthenticated.next(false);
    await this.navigation.navigateRoot('/login');
  }

  private signIn(path: string, form: FormData): Observable<void> {
    const owner = this.active;
    return this.http.post<SignInAnswer | null>(path, form).pipe(
      switchMap(async (answer) => {
        if (!owner || !answer?.result?.data) throw new Error('The answer holds no sign-in');
        await this.signIns.store(owner, answer.result);
        if (owner !== this.active) return;
        this.turn++;
        this.record.set(answer.result);
        this.isAuthenticated.next(true);
      }),
    );
  }

  private refreshStaff(turn: number, owner: CrmConnection, record: AuthRecord): void {
    let trusted = false;
    const settle = (signedIn: boolean) => {
      clearTimeout(patience);
      this.isAuthenticated.next(signedIn);
    };
    const patience = setTimeout(() => {
      if (turn !== this.turn) return;
      trusted = true;
      settle(true);
    }, PATIENCE);

    this.getUserDataByStaffid(record.data.staffid).subscribe({
      next: async (staff) => {
        if (turn !== this.turn) return;
        if (staff?.status === false) {
          await this.signIns.remove(owner);
          return settle(false);
        }
        if (staff?.staffid) this.record.set({ ...record, data: staff });
        settle(true);
      },
      error: (failure: unknown) => {
        if (turn !== this.turn || trusted) return;
        this.toasts.show(String(failure), 'danger');
        settle(true);
      },
    });
  }
}
