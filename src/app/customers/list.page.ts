import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { ModalController } from '@ionic/angular/modal-controller';
import { AuthenticationService } from '../core/authentication.service';
import { CommonApiService, type CustomersSummary } from '../core/common-api.service';
import { type TextKey, TextPipe, Texts } from '../core/texts';
import { AddButton } from '../records/add-button';
import { isFiltering } from '../records/filter-sheet';
import { ListHeader } from '../records/list-header';
import { RecordList } from '../records/record-list';
import { RecordListComponent, RowOf } from '../records/record-list.component';
import { Summary, summaryFrom } from '../records/summary';
import { CustomerApiService } from './customer-api.service';
import { chooseFilters, NO_FILTERS } from './customer-filters';
import { ListCardComponent } from './customer-list-card';

const TILES: [field: keyof CustomersSummary, label: TextKey, dot: string][] = [
  ['total', 'total', 'draft'],
  ['active', 'active', 'success'],
  ['inactive', 'inactive', 'danger'],
  ['contacts_active', 'customers_summary_active', 'info'],
  ['contacts_inactive', 'customers_summary_inactive', 'danger'],
  ['contacts_last_login', 'customers_summary_logged_in_today', 'draft'],
];

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AddButton,
    IonRouterLink,
    ListCardComponent,
    ListHeader,
    RecordListComponent,
    RouterLink,
    RowOf,
    Summary,
    TextPipe,
  ],
  template: `
    <app-list-header
      [title]="'customers' | text"
      [list]="customers"
      [isFiltered]="isFiltered()"
      (openFilters)="filter()"
    >
      @if (tiles(); as tiles) {
        <app-summary [tiles]="tiles" />
      }
    </app-list-header>
    <app-record-list [list]="customers" [isAvatar]="true">
      <customer-list-card
        *appRowOf="customers; let customer"
        [record]="customer"
        [list]="customers"
      />
      @if (session.hasPermission('customers', 'create')) {
        <app-add-button label="new_client" routerLink="/admin/customers/create" />
      }
    </app-record-list>
  `,
})
export class ListPage {
  private readonly modals = inject(ModalController);
  private readonly texts = inject(Texts);
  protected readonly session = inject(AuthenticationService);

  protected readonly customers = new RecordList({
    api: inject(CustomerApiService),
    key: 'userid',
    kind: 'customer',
    filters: NO_FILTERS,
  });
  protected readonly isFiltered = computed(() => isFiltering(this.customers.filters()));

  private readonly summary = summaryFrom(inject(CommonApiService).customers_summary);
  protected readonly tiles = computed(() => {
    const summary = this.summary();
    return (
      summary &&
      TILES.map(([field, label, dot]) => ({
        label: this.texts.of(label),
        value: summary[field],
        colour: `var(--dot-${dot})`,
      }))
    );
  });

  ngOnInit(): void {
    void this.customers.open();
  }

  protected async filter(): Promise<void> {
    const chosen = await chooseFilters(this.modals, this.customers.filters());
    if (chosen) await this.customers.filterBy(chosen);
  }
}
