/*
 * Shows one customer with a profile and tabs for what belongs to them, from contacts to tickets.
 * The opened customer is shared: status and currency are computed from it, and the add buttons of
 * several tabs pass it on to the editor they open. The tabs' lists are narrowed by the page's id,
 * and the profile has a smaller tab strip of its own.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { CapitalizeFirstLetterPipe } from '../core/formats/pipes';
import { type TextKey, TextPipe } from '../core/texts';
import { type Id, isOn, sameId } from '../core/values';
import { CREDIT_NOTE } from '../credit_notes/credit-note-kind';
import { creditNotesOf } from '../credit_notes/credit-notes-tab';
import { ESTIMATE } from '../estimates/estimate-kind';
import { estimatesOf } from '../estimates/estimates-tab';
import { INVOICE } from '../invoices/invoice-kind';
import { invoicesOf } from '../invoices/invoices-tab';
import { paymentsOf } from '../payments/payments-tab';
import { PROJECT } from '../projects/project-kind';
import { projectsOf } from '../projects/projects-tab';
import { PROPOSAL } from '../proposals/proposal-kind';
import { proposalsOf } from '../proposals/proposals-tab';
import { CountryApiService, countryName } from '../records/api/country-api.service';
import { CurrencyApiService } from '../records/api/currency-api.service';
import { CustomFacts } from '../records/custom-fields/custom-facts';
import { Fact } from '../records/view/fact';
import type { Kind } from '../records/kind';
import type { AddEntry } from '../records/view/list-tab';
import { notesOf } from '../records/notes/notes-tab';
import { OpenedRecord } from '../records/view/opened-record';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { Screens } from '../records/screens';
import { DANGER, type Status, SUCCESS } from '../records/pieces/statuses';
import { type Tab, TabStrip } from '../records/pieces/tab-strip';
import { tasksOf } from '../tasks/tasks-tab';
import { ticketsOf } from '../tickets/tickets-tab';
import { contactsOf } from './contacts-tab';
import type { Customer } from './customer';
import { CustomerApiService } from './customer-api.service';
import { CUSTOMER } from './customer-kind';

const ACTIVE: Status = { id: 1, name: 'active', color: SUCCESS };
const INACTIVE: Status = { id: 0, name: 'inactive', color: DANGER };

const PROFILE_TABS: Tab[] = [
  { value: 'customer_details', label: 'customer_profile_details' },
  { value: 'billing_shipping', label: 'billing_shipping' },
];

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CapitalizeFirstLetterPipe,
    CustomFacts,
    Fact,
    Plate,
    RecordScreen,
    TabContent,
    TabStrip,
    TextPipe,
  ],
  templateUrl: './view.page.html',
})
export class ViewPage {
  readonly id = input.required<string>();
  readonly record = input<Customer>();

  protected readonly screens = new Screens(CUSTOMER);
  /**
   * Has to come before tabs, since contactsOf and notesOf are given it during initialisation.
   */
  protected readonly customer = new OpenedRecord(CUSTOMER, inject(CustomerApiService), this);
  /**
   * Computed from the loaded customer, so a change of its active flag shows without further steps.
   */
  protected readonly status = computed(() =>
    isOn(this.customer.record()?.active) ? ACTIVE : INACTIVE,
  );

  protected readonly selectedTab = signal('profile');
  /**
   * A required input throws when read before it is set, and these initialisers run earlier than
   * that. The filters are therefore functions that read the id later. For customer 12 most lists
   * ask with { clientid: '12' }, but proposals and tasks, which can belong to other kinds of
   * record, ask with { rel_type: 'customer', rel_id: '12' }.
   */
  protected readonly tabs: RecordTab[] = [
    { value: 'profile', label: 'clients_profile_heading' },
    contactsOf(this.customer),
    notesOf(this.customer, 'customer'),
    invoicesOf(() => ({ clientid: this.id() }), {
      // Among a customer's own invoices, the project says more than the customer's name.
      settings: { thirdLine: 'project_name' },
      add: this.adding(INVOICE, 'new_invoice'),
    }),
    paymentsOf(() => ({ clientid: this.id() })),
    creditNotesOf(() => ({ clientid: this.id() }), {
      add: this.adding(CREDIT_NOTE, 'new_credit_note'),
    }),
    proposalsOf(() => ({ rel_type: 'customer', rel_id: this.id() }), {
      label: 'clients_nav_proposals',
      add: this.adding(PROPOSAL, 'new_proposal'),
    }),
    estimatesOf(() => ({ clientid: this.id() }), {
      settings: { thirdLine: 'project_name' },
      add: this.adding(ESTIMATE, 'create_new_estimate'),
    }),
    projectsOf(() => ({ clientid: this.id() }), {
      label: 'clients_nav_projects',
      add: this.adding(PROJECT, 'new_project'),
    }),
    tasksOf(
      () => ({ rel_type: 'customer', rel_id: this.id() }),
      () => this.customer.record()?.company,
    ),
    ticketsOf(() => ({ clientid: this.id() }), { isPlain: true }),
  ];
  protected readonly buttons: PlateButton[] = [
    {
      label: 'edit_customer',
      rank: 'edit',
      choose: () => this.screens.giveWayToEditor(this.id()),
    },
    {
      label: 'customer_contacts',
      rank: 'main',
      // Changes the tab in place instead of opening a page. The value has to be that of the tab
      // made by contactsOf.
      choose: () => this.selectedTab.set('contacts'),
    },
  ];

  protected readonly profileTabs = PROFILE_TABS;
  /**
   * Separate from selectedTab, so the choice within the profile outlasts a visit to another tab.
   * It has to start with a value from PROFILE_TABS.
   */
  protected readonly selectedTab2 = signal('customer_details');

  private readonly countries = inject(CountryApiService).getCountriesData();
  private readonly currencies = inject(CurrencyApiService).getCurrenciesData();
  /**
   * Undefined when no currency has the customer's default id, for instance while the currencies
   * are still an empty list, so whoever reads it must cope with that.
   */
  protected readonly currency = computed(() =>
    this.currencies().find(({ id }) => sameId(id, this.customer.record()?.default_currency)),
  );

  /** The button of a tab that writes another record for this customer. */
  private adding<T extends object>(kind: Kind<T>, label: TextKey): AddEntry {
    // Made for the kind being added, not for customers, and made while the page is being built,
    // when inject still works. The press only uses it.
    const screens = new Screens(kind);
    // The customer is looked up on the press, with the tab's list at hand, because no customer
    // need be loaded when the tabs are built.
    const open: AddEntry['open'] = (list) =>
      screens.create({ client: this.customer.recentOrShown(list) });
    // The feature is that of the new record: the button on the invoices tab goes by
    // INVOICE.feature, not by the customers' own.
    return { label, feature: kind.feature, open };
  }

  /**
   * Looks into the countries at the time of the call, so an answer given before they arrive can
   * differ from a later one.
   */
  protected getCountryNameById(id: Id | undefined): string {
    return countryName(this.countries(), id);
  }
}
