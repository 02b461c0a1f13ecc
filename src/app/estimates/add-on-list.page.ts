/*
 * Lists the records of whichever module and endpoint the inputs name, drawn as estimates. The list
 * fetches through two functions that pass both names to the custom API, and opening, editing or
 * adding leads to the estimate pages. The estimates' permissions decide on editing and adding,
 * whatever the module is.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { AuthenticationService } from '../core/authentication.service';
import type { CurrencyFormat } from '../core/formats/numbers';
import { CurrencyPipe, DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import type { Id } from '../core/values';
import { CustomApiService } from '../records/add-ons/custom-api.service';
import { titleOf } from '../records/add-ons/title-of';
import { readTimes } from '../records/api/answers';
import { AddButton } from '../records/list/add-button';
import { DateBlock } from '../records/list/date-block';
import { ListHeader } from '../records/list/list-header';
import { RecordList } from '../records/list/record-list';
import { RecordListComponent, RowOf } from '../records/list/record-list.component';
import { SwipeRow } from '../records/list/swipe-row';
import { documentFilters } from '../sales/document-filters';
import { EstimateStatuses } from './estimate-statuses';

/** Modules answer with what they like; this much of an estimate is shown. */
interface AddOnRecord extends CurrencyFormat {
  id: Id;
  date?: string;
  expirydate?: string;
  estimate_number?: string;
  /**
   * The invoiced mark shows for anything but null and undefined, as the template compares with
   * these two rather than testing for a truthy value.
   */
  invoiceid?: Id | null;
  total?: string;
}

/** The records of any add-on module, drawn like estimates and leading to these. */
@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AddButton,
    CurrencyPipe,
    DateBlock,
    DateTimePipe,
    ListHeader,
    RecordListComponent,
    RowOf,
    SwipeRow,
    TextPipe,
  ],
  template: `
    <app-list-header [title]="title()" [list]="records" />
    <app-record-list [list]="records">
      <app-swipe-row
        *appRowOf="records; let row"
        [canEdit]="session.hasPermission('estimates', 'edit')"
        (open)="open(row)"
        (edit)="go('edit/' + row.id)"
      >
        <app-date-block [date]="row.date" />
        <div class="words">
          <p class="row-small">
            {{ 'expiry' | text }} <bdi>{{ row.expirydate | dateTimeFormat }}</bdi>
          </p>
          <h2 class="row-title">{{ row.estimate_number }}</h2>
        </div>
        <div class="row-end">
          @if (row.invoiceid !== null && row.invoiceid !== undefined) {
            <span class="small invoiced">{{ 'estimate_invoiced' | text }}</span>
          }
          <bdi class="row-amount">{{ row.total | appFormatMoney: row }}</bdi>
        </div>
      </app-swipe-row>
      @if (session.hasPermission('estimates', 'create')) {
        <app-add-button label="_add" (click)="go('create')" />
      }
    </app-record-list>
  `,
  styles: `
    .invoiced {
      color: var(--c-success-ink);
    }
  `,
})
export class ListComponent {
  private readonly api = inject(CustomApiService);
  private readonly navigation = inject(NavController);
  protected readonly session = inject(AuthenticationService);

  readonly module = input.required<string>();
  readonly endpoint = input.required<string>();

  /**
   * Computed, as the endpoint is a required input and cannot be read while the fields are
   * initialised.
   */
  protected readonly title = computed(() => titleOf(this.endpoint()));
  protected readonly records = new RecordList<AddOnRecord>({
    api: {
      // The names are read when the list asks, not when it is built, since required inputs throw
      // until they are set.
      search: (query) => this.api.get(this.module(), this.endpoint(), query),
      // Takes no query: a stored page is looked up by module and endpoint alone.
      storedPage: () => this.api.stored(this.module(), this.endpoint()),
    },
    key: 'id',
    choices: documentFilters(EstimateStatuses),
  });

  /**
   * The first point at which module and endpoint are sure to be set, which the list's requests
   * depend on.
   */
  ngOnInit(): void {
    void this.records.open();
  }

  protected open(row: AddOnRecord): void {
    // The time is filed under this very row object, and the same object then travels as the
    // navigation state. Passing on a copy would lose the link between the two.
    readTimes.set(row, this.records.readAt);
    this.go(`view/${row.id}`, row);
  }

  protected go(to: string, state?: object): void {
    // Row 7 opens /admin/estimates/view/7 and brings the row along as state. Editing and adding
    // bring none, so those pages start from the address alone.
    void this.navigation.navigateForward(`/admin/estimates/${to}`, { state });
  }
}
