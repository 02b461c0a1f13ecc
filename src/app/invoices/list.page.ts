import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { ModalController } from '@ionic/angular/modal-controller';
import { AuthenticationService } from '../core/authentication.service';
import { CommonApiService } from '../core/common-api.service';
import { TextPipe, Texts } from '../core/texts';
import { AddButton } from '../records/add-button';
import { isFiltering } from '../records/filter-sheet';
import { ListHeader } from '../records/list-header';
import { RecordList } from '../records/record-list';
import { RecordListComponent, RowOf } from '../records/record-list.component';
import { INVOICE_STATUSES } from '../records/statuses';
import { Summary, summaryFrom } from '../records/summary';
import { amountTiles } from '../records/tiles';
import { chooseFilters, type DocumentFilters, NO_FILTERS } from '../sales/document-filters';
import { InvoiceApiService } from './invoice-api.service';
import { ListCardComponent } from './invoice-list-card';
import { InvoicesHelper } from './invoices-helper';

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
      [title]="'invoices' | text"
      [list]="invoices"
      [isFiltered]="isFiltered()"
      (openFilters)="filter()"
    >
      @if (summary(); as summary) {
        <app-summary
          [tiles]="tiles()"
          [chart]="{ options: statusChartOptions, merge: summary.chart }"
        />
      }
    </app-list-header>
    <app-record-list [list]="invoices">
      <invoice-list-card *appRowOf="invoices; let invoice" [record]="invoice" [list]="invoices" />
      @if (session.hasPermission('invoices', 'create')) {
        <app-add-button label="new_invoice" routerLink="/admin/invoices/create" />
      }
    </app-record-list>
  `,
})
export class ListPage {
  private readonly modals = inject(ModalController);
  private readonly texts = inject(Texts);
  protected readonly session = inject(AuthenticationService);

  protected readonly invoices = new RecordList({
    api: inject(InvoiceApiService),
    key: 'id',
    kind: 'invoice',
    filters: NO_FILTERS,
  });
  protected readonly isFiltered = computed(() => {
    const filters = this.invoices.filters() as DocumentFilters;
    // Agents that were chosen and all taken away again are still a choice.
    return isFiltering(filters) || Array.isArray(filters.sale_agent);
  });

  protected readonly summary = summaryFrom(inject(CommonApiService).invoices_summary);
  protected readonly tiles = computed(() => amountTiles(this.texts, this.summary()?.stats));
  protected readonly statusChartOptions = inject(InvoicesHelper).eChatOptions();

  ngOnInit(): void {
    void this.invoices.open();
  }

  protected async filter(): Promise<void> {
    const chosen = await chooseFilters(this.modals, INVOICE_STATUSES, this.invoices.filters());
    if (chosen) await this.invoices.filterBy(chosen);
  }
}
