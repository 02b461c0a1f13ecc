import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { catchError, finalize, of, Subject, switchMap } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import { onAppEvent } from '../../core/events';
import { afterPaint } from '../../core/first-screen';
import { TextPipe, Texts } from '../../core/texts';
import { sameId } from '../../core/values';
import { answerInTime, isRecent, Overdue } from '../../records/api/answers';
import { tryAgain } from '../../records/api/requests';
import { RingCard } from '../../records/pieces/ring-card';
import { TavLoaderComponent } from '../../records/pieces/tav-loader.component';
import { amountTiles, Tiles } from '../../records/pieces/tiles';
import { AssistantButton } from '../chat/assistant-button';
import { CurrencySwitch } from './currency-switch';
import { type DashboardData, type InvoiceStats, type Todo, withoutTodo } from './dashboard';
import { DashboardApiService } from './dashboard-api.service';
import { DashboardDetails } from './dashboard-details';

@Component({
  selector: 'app-dashboard',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssistantButton,
    CurrencySwitch,
    DashboardDetails,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonMenuButton,
    IonRefresher,
    IonRefresherContent,
    IonToolbar,
    RingCard,
    TavLoaderComponent,
    TextPipe,
    Tiles,
  ],
  templateUrl: './dashboard.page.html',
  styleUrl: './dashboard.page.css',
})
export class DashboardPage {
  private readonly api = inject(DashboardApiService);
  private readonly session = inject(AuthenticationService);
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);

  /** Read by the route, so that the first frame has them. */
  readonly stored = input<DashboardData | null>();

  protected readonly authUser = computed(() => this.session.auth?.data);
  protected readonly unread = computed(() => Number(this.authUser()?.total_unread_notifications));

  protected readonly data = signal<DashboardData | undefined>(undefined);
  protected readonly isLoading = signal(true);
  protected readonly isTodoLoading = signal(true);
  /** Whatever else the screen needs is loaded then, and holds up no figure. */
  protected readonly figuresStand = afterPaint();

  protected readonly amounts = computed(() =>
    amountTiles(this.texts, this.data()?.invoices?.invoice_stats),
  );

  /** Each asks for the figures anew, and is called back when that has come to its end. */
  private readonly questions = new Subject<() => void>();
  private isAsking = false;
  /** When the to-dos on the screen were read. */
  private readAt = 0;
  /** Not while somebody asks by themselves: of a question that is given up for this one, they would hear nothing. */
  private readonly overdue = new Overdue(() => !this.isAsking && this.getDashboard(), true);

  constructor() {
    this.questions
      .pipe(
        switchMap((done) =>
          this.api.get().pipe(
            catchError(() => of(undefined)),
            finalize(done),
          ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((data) => {
        this.isAsking = false;
        void this.overdue.note(data);
        if (data) this.take(data);
        this.isLoading.set(false);
        this.isTodoLoading.set(false);
      });
    onAppEvent('admin:account_switched', () => void this.startAnew());
    onAppEvent('admin:answer_lost', () => tryAgain(() => this.showSaved()));
  }

  ngOnInit(): void {
    this.data.set(this.stored() ?? undefined);
    this.getDashboard();
  }

  protected getDashboard(done: () => void = () => undefined): void {
    this.isAsking = true;
    this.questions.next(done);
  }

  /** The figures and to-dos again, with what was just changed. */
  protected showSaved(): void {
    this.overdue.awaitSaved();
    this.getDashboard();
  }

  /**
   * A to-do as it is by now, for an editor that begins with it: an old one would put back what was changed elsewhere
   * since. Nothing when it has gone, and the one that is shown when that can't be found out.
   */
  protected readonly latest = async (shown: Todo): Promise<Todo | undefined> => {
    if (isRecent(this.readAt)) return shown;
    this.isTodoLoading.set(true);
    const data = await answerInTime(this.api.get());
    this.isTodoLoading.set(false);
    if (!data) return shown;
    const { todo, todos_finished } = data;
    // The amounts stay in the currency that somebody has chosen.
    this.take({ ...this.data(), todo, todos_finished });
    return [todo ?? [], todos_finished ?? []]
      .flat()
      .find(({ todoid }) => sameId(todoid, shown.todoid));
  };

  protected showTotal(invoice_stats: InvoiceStats): void {
    this.data.update((data) => ({ ...data, invoices: { ...data?.invoices, invoice_stats } }));
  }

  protected forget(todo: Todo): void {
    this.data.update((data) => data && withoutTodo(data, todo));
    void this.api.forget(todo);
    // Figures that are under way still tell of it.
    if (this.isAsking) this.getDashboard();
  }

  protected openNotifications(): void {
    void this.navigation.navigateForward('/admin/notifications');
  }

  protected openStaff(): void {
    const staff = this.authUser();
    if (!staff) return;
    void this.navigation.navigateForward(`/admin/staffs/view/${staff.staffid}`, { state: staff });
  }

  private take(data: DashboardData): void {
    this.data.set(data);
    this.readAt = Date.now();
  }

  /** Nothing of the installation before stays in sight, or within reach. */
  private async startAnew(): Promise<void> {
    const owner = this.session.BASE_URL;
    this.data.set(undefined);
    this.isLoading.set(true);
    const stored = await this.api.stored();
    if (owner !== this.session.BASE_URL) return;
    this.data.set(stored ?? undefined);
    this.getDashboard();
  }
}
