import { HttpClient } from '@angular/common/http';
import { inject, Injectable, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import {
  BehaviorSubject,
  catchError,
  EMPTY,
  filter,
  from,
  Observable,
  pairwise,
  switchMap,
  throwError,
} from 'rxjs';
import { Device } from '../phone/device';
import {
  Connections,
  type CrmConnection,
  type Installation,
  isSameInstallation,
  nameOf,
} from './connections';
import { DatabaseService } from './database.service';
import { sendAppEvent, SharedService } from './events';
import { type AuthRecord, SignIns, type StaffUser } from './sign-ins';
import { StorageService } from './storage.service';
import { signInKey } from './store-keys';
import { TavToastService } from './toast.service';
import { type Answer, isOn, sameId } from './values';
import { Texts } from './texts';

/**
 * How long a start waits for the server before it trusts the stored sign-in. On a good line that's long enough to
 * spare those whose sign-in has expired a look at the dashboard; on a bad one it costs every start.
 */
const PATIENCE = 200;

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
  private readonly chats = inject(DatabaseService);
  private readonly toasts = inject(TavToastService);
  private readonly texts = inject(Texts);
  private readonly navigation = inject(NavController);
  private readonly device = inject(Device);

  private readonly record = signal<AuthRecord | undefined>(undefined);
  private readonly installation = signal<CrmConnection | undefined>(undefined);
  /** The installation that everything is asked of. It changes in one step, with `BASE_URL` and `IDENTIFIER`. */
  readonly active = this.installation.asReadonly();

  private hasLooked?: () => void;
  /** Settled once it is known which installation is the active one. */
  readonly ready = new Promise<void>((resolve) => (this.hasLooked = resolve));

  /** Closes what could still write into an installation that is about to be left. The shell knows how. */
  leave: () => Promise<void> = async () => undefined;
  /** While the active installation is being left, nothing in it leads anybody on to another screen. */
  isLeaving = false;

  /** Has somebody whose sign-in has expired sign in over what they are writing. False when there is nothing. */
  renew: () => Promise<boolean> = async () => false;

  /** Of several loads that run at once the last one decides. */
  private loads = 0;
  /** Rises with every load, sign-in and sign-out; answers about who is signed in from before don't count. */
  private turn = 0;

  /** Unknown (null) until it is clear for the active installation. Repeats are sent, too. */
  readonly isAuthenticated = new BehaviorSubject<boolean | null>(null);
  /** Somebody signs in after another sign-in has ended. What that one got no answers to can be asked for again. */
  readonly renewed: Observable<unknown> = this.isAuthenticated.pipe(
    pairwise(),
    filter(([before, now]) => before === false && now === true),
  );

  constructor() {
    void this.loadAuthData();
    // Somebody who has changed their own name sees it at once.
    inject(SharedService).eventObservable$.subscribe(({ event, data }) => {
      if (event !== 'admin:get_staff') return;
      if (sameId((data as StaffUser).staffid, this.auth?.data.staffid)) this.readStaff();
    });
  }

  /**
   * Who is signed in, as the server knows them by now: their name, their rights, and how much is new to them. What a
   * screen has read of them may be another installation's, whose rights are no business of this one.
   */
  readStaff(): void {
    const { auth, turn } = this;
    if (!auth) return;
    this.getUserDataByStaffid(auth.data.staffid)
      .pipe(catchError(() => EMPTY))
      .subscribe((staff) => {
        if (turn === this.turn && staff?.staffid) this.record.set({ ...auth, data: staff });
      });
  }

  get BASE_URL(): string | undefined {
    return this.installation()?.url;
  }

  /** The name under which the phone keeps what is the active installation's own. */
  get IDENTIFIER(): string | undefined {
    const active = this.installation();
    return active && nameOf(active);
  }

  /** The key of the active installation's sign-in. */
  get AUTH_DATA(): string {
    const { IDENTIFIER } = this;
    return IDENTIFIER === undefined ? 'orvanecrm-auth-token' : signInKey(IDENTIFIER);
  }

  get auth(): AuthRecord | undefined {
    return this.record();
  }

  /** Follows the stored list: the active installation, its sign-in, and whether that still holds. */
  async loadAuthData(): Promise<void> {
    const load = ++this.loads;
    const active = await this.connections.active().catch((error) => {
      console.error('Could not read the installation list', error);
      return this.installation();
    });
    if (load !== this.loads) return;
    const isOther = !isSameInstallation(active, this.installation());
    // While the old one is still the active one: what is closed late must not write into the new one.
    if (isOther && this.installation()) await this.leave().catch(console.error);
    if (load !== this.loads) return;

    const turn = ++this.turn;
    if (isOther) {
      this.installation.set(active);
      if (active) this.connections.stayWith(active);
      this.record.set(undefined);
      if (this.isAuthenticated.value !== null) this.isAuthenticated.next(null);
    }
    this.hasLooked?.();
    const record = active && (await this.signIns.of(active));
    if (turn !== this.turn) return;
    if (!record) return this.isAuthenticated.next(false);
    this.record.set(record);
    this.refreshStaff(turn, active, record);
  }

  /** Makes a registered installation the active one. */
  async switchAccount(chosen: Installation): Promise<boolean> {
    if (!(await this.connections.activate(chosen))) {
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
      catchError((failure) => {
        const isHttp = failure?.name === 'HttpErrorResponse';
        const text = this.texts.of(isHttp ? 'login_server_error' : 'login_unexpected_error');
        return throwError(() => new Error(text));
      }),
    );
  }

  forgotPassword(form: FormData): Observable<Answer | null> {
    return this.http.post<Answer | null>(this.addressOf('/vandrix/v1/login/forgot_password'), form);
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
    // Somebody without rights may have an empty text for them, or false.
    return Object.values(staff.permissions || []).some(
      (entry) => entry.feature === feature && asked.includes(entry.capability),
    );
  }

  /** Answers whether that leaves nobody signed in: another installation may be the active one by then. */
  logout(): Observable<boolean> {
    const [owner, signIn] = [this.installation(), this.auth];
    const address = this.addressOf(`/vandrix/v1/login/logout/${signIn?.data.staffid}`);
    return from(this.device.id()).pipe(
      switchMap((device) => this.http.get(`${address}/${encodeURIComponent(device)}`)),
      switchMap(async () => {
        void this.storage.removeStorageData();
        this.forgetChat();
        return !!owner && this.end(owner, signIn);
      }),
    );
  }

  /** The server no longer takes the sign-in that a request was signed with, or there was none. */
  async dropSignIn(owner: Installation, rejected: AuthRecord | undefined): Promise<void> {
    // First the flag, then the way: a signed-in user would be turned away from the sign-in screen.
    if (!(await this.end(owner, rejected)) || (await this.renew())) return;
    await this.navigation.navigateRoot('/login', { replaceUrl: true });
  }

  /** True when nobody is signed in now: a newer sign-in stays, and so does another installation's. */
  private async end(owner: Installation, signIn: AuthRecord | undefined): Promise<boolean> {
    const isEnded = await this.signIns.end(owner, signIn);
    if (!isEnded || !isSameInstallation(owner, this.installation())) return false;
    this.turn++;
    this.isAuthenticated.next(false);
    return true;
  }

  /** Whole, because the request may leave later, when another installation is the active one. */
  private addressOf(path: string): string {
    return `${this.BASE_URL ?? ''}${path}`;
  }

  private signIn(path: string, form: FormData): Observable<void> {
    const [owner, before] = [this.installation(), this.auth];
    return this.http.post<SignInAnswer | null>(this.addressOf(path), form).pipe(
      switchMap(async (answer) => {
        const result = answer?.result;
        if (!owner || !result?.token || !result.data?.staffid) {
          throw new Error('The answer holds no sign-in');
        }
        // Somebody else may have worked here before.
        await this.storage.removeRecordsOf(nameOf(owner));
        if (!sameId(result.data.staffid, before?.data.staffid)) this.forgetChat();
        const record = await this.signIns.store(owner, result);
        if (!isSameInstallation(owner, this.installation())) return;
        this.turn++;
        this.record.set(record);
        this.isAuthenticated.next(true);
      }),
    );
  }

  /** All installations share one conversation. Whoever comes next may be somebody else at any of them. */
  private forgetChat(): void {
    this.chats.removeChat().catch((error) => console.warn('The conversation stays', error));
  }

  private refreshStaff(turn: number, owner: Installation, record: AuthRecord): void {
    let isKnown = false;
    const trust = () => {
      clearTimeout(patience);
      if (!isKnown) this.isAuthenticated.next(true);
      isKnown = true;
    };
    const patience = setTimeout(() => {
      if (turn === this.turn) trust();
    }, PATIENCE);

    this.getUserDataByStaffid(record.data.staffid).subscribe({
      next: (staff) => {
        if (turn !== this.turn) return;
        // On a slow line they may be looking at the dashboard by now, which would wait for ever.
        if (staff?.status === false) return void this.dropSignIn(owner, record);
        if (staff?.staffid) this.record.set({ ...record, data: staff });
        trust();
      },
      error: (failure: unknown) => {
        // A sign-in that the server rejects is being dropped.
        if (turn !== this.turn || this.signIns.isOver(record)) return;
        this.toasts.show(String(failure), 'danger');
        trust();
      },
    });
  }
}
