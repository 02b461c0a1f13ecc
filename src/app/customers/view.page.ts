import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  Injector,
  input,
  runInInjectionContext,
  signal,
  viewChild,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { NavController } from '@ionic/angular/nav-controller';
import { from, map } from 'rxjs';
import { CapitalizeFirstLetterPipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { type Id, isOn, sameId } from '../core/values';
import { CountryApiService, countryName } from '../records/country-api.service';
import { CurrencyApiService } from '../records/currency-api.service';
import { Fact } from '../records/fact';
import { type ListTab, ListTabComponent } from '../records/list-tab';
import type { Note } from '../records/notes/note-api.service';
import { NotesTab } from '../records/notes/notes-tab';
import { givenRecord, OpenedRecord } from '../records/opened-record';
import { RecordHeader } from '../records/record-header';
import { RecordList } from '../records/record-list';
import { type Tab, TabStrip } from '../records/tab-strip';
import { TavLoaderComponent } from '../records/tav-loader.component';
import type { Customer } from './customer';
import { CustomerApiService } from './customer-api.service';
import { customerTabs } from './customer-tabs';

const PROFILE_TABS: Tab[] = [
  { value: 'customer_details', label: 'customer_profile_details' },
  { value: 'billing_shipping', label: 'billing_shipping' },
];

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CapitalizeFirstLetterPipe,
    Fact,
    IonButton,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    IonRouterLink,
    ListTabComponent,
    NotesTab,
    RecordHeader,
    RouterLink,
    TabStrip,
    TavLoaderComponent,
    TextPipe,
  ],
  templateUrl: './view.page.html',
})
export class ViewPage {
  private readonly navigation = inject(NavController);
  private readonly injector = inject(Injector);
  private readonly given = givenRecord<Customer>();

  readonly id = input.required<string>();

  protected readonly customer = new OpenedRecord(inject(CustomerApiService), 'customer');
  protected readonly isActive = computed(() => isOn(this.customer.record()?.active));

  protected tabs: Tab[] = [];
  protected listTabs: ListTab[] = [];
  protected readonly selectedTab = signal('profile');
  private readonly isSearching = signal(false);
  private readonly notes = viewChild(NotesTab);
  /** Notes can't be searched: whatever is typed, all of them are read again. */
  private readonly notesSearch = new RecordList<Note>({
    api: { search: () => from(this.notes()!.load()).pipe(map(() => [])) },
    key: 'id',
    isTab: true,
    isSearching: this.isSearching,
  });
  /** What the tools in the header work on. */
  protected readonly list = computed(() =>
    this.selectedTab() === 'notes'
      ? this.notesSearch
      : this.listTabs.find((tab) => tab.value === this.selectedTab())?.list,
  );

  protected readonly profileTabs = PROFILE_TABS;
  protected readonly selectedTab2 = signal('customer_details');

  private readonly countries = inject(CountryApiService).countries.use();
  private readonly currencies = inject(CurrencyApiService).currencies.use();
  protected readonly currency = computed(() =>
    this.currencies().find(({ id }) => sameId(id, this.customer.record()?.default_currency)),
  );

  ngOnInit(): void {
    this.listTabs = runInInjectionContext(this.injector, () =>
      customerTabs(this.id(), this.customer, this.isSearching),
    );
    const [contacts, ...others] = this.listTabs;
    this.tabs = [
      { value: 'profile', label: 'clients_profile_heading' },
      contacts!,
      { value: 'notes', label: 'notes' },
      ...others,
    ];
    void this.customer.open(this.id(), this.given);
  }

  ionViewWillEnter(): void {
    this.customer.enter();
  }

  protected countryOf(id: Id | undefined): string {
    return countryName(this.countries(), id);
  }

  protected back(): void {
    void this.navigation.navigateBack('/admin/customers/list');
  }
}
