import { computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, take } from 'rxjs';
import { type Id, sameId } from '../core/values';
import type { Customer } from '../customers/customer';
import { clientOf, CustomerChoice, projectOf } from '../customers/customer-choice';
import type { Lead } from '../leads/lead';
import { LeadApiService } from '../leads/lead-api.service';
import { answerTo, Overdue } from '../records/api/answers';
import { billedIn, CurrencyApiService } from '../records/api/currency-api.service';
import { toLineBreaks } from '../records/api/encoding';
import type { LookUp } from '../records/fields/choice';
import { choicesFrom } from '../records/fields/choice-field';
import type { Proposal } from './proposal';
import type { ProposalForm } from './proposal-form';

type KnownLead = Pick<Lead, 'id' | 'name'> & Partial<Lead>;

/**
 * Whom a proposal is written to, a customer or a lead. Who is picked brings name, e-mail and address along, and
 * changes nothing when picked once more.
 */
export class Recipient {
  private readonly leadApi = inject(LeadApiService);
  private readonly currencies = inject(CurrencyApiService).getCurrenciesData();
  private readonly known = signal<readonly KnownLead[]>([]);
  private readonly overdue = new Overdue(() => this.listLeads(), true);
  /** The lead whom the form tells of. */
  private lead?: Id;

  readonly leads = computed(() => choicesFrom(this.known(), 'id', 'name'));
  readonly customer: CustomerChoice;

  constructor(private readonly form: ProposalForm) {
    this.customer = new CustomerChoice(form, {
      customer: 'rel_id',
      searchWithin: () => ({ active: '1' }),
      chosen: (customer, isSame) => customer && !isSame && this.writeToCustomer(customer),
    });
    // Who writes to customers may not be allowed to see leads.
    form.controls.rel_type.valueChanges
      .pipe(
        filter((kind) => kind === 'lead'),
        take(1),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.listLeads());
  }

  readonly searchLeads: LookUp = async (search) => {
    const found = await this.find({ search, offset: 0, limit: 20, filters: { active: '1' } });
    return found && choicesFrom(found, 'id', 'name');
  };

  /** Somebody has turned to the other kind: whom they had chosen goes. Leads are offered any currency. */
  changeKind(): void {
    const { rel_type, rel_id, currency } = this.form.controls;
    if (rel_type.value === 'lead') currency.enable();
    else currency.disable();
    rel_id.reset();
    this.lead = undefined;
    this.customer.choose(undefined);
  }

  chooseLead(id: unknown): void {
    const lead = this.known().find((known) => sameId(known.id, id));
    if (!lead || sameId(id, this.lead)) return;
    this.lead = lead.id;
    const { name, phonenumber, email, address, city, state, zip, country } = lead;
    this.write({
      proposal_to: name,
      phone: phonenumber,
      email,
      address,
      city,
      state,
      zip,
      country,
    });
  }

  /** The customer on whose screen a new proposal was begun. */
  beginWithCustomer(customer: Customer): void {
    this.form.patchValue({ rel_type: 'customer' });
    this.customer.preset(customer);
    this.writeToCustomer(customer);
  }

  beginWithLead(lead: Lead): void {
    this.remember([lead]);
    this.form.patchValue({ rel_type: 'lead', rel_id: lead.id });
    this.write({ proposal_to: lead.name, email: lead.email });
  }

  /** Whom a stored proposal was written to. Its form holds the rest. */
  take(proposal: Proposal): void {
    const { rel_type, rel_id, proposal_to, phone, client } = proposal;
    // Whoever may not see leads, or customers, knows this one by what the proposal says.
    if (rel_type === 'lead') {
      this.remember([{ ...proposal, id: rel_id, name: proposal_to, phonenumber: phone }]);
      this.lead = rel_id;
    }
    const customer = clientOf({ client, clientid: rel_id, company: proposal_to });
    if (rel_type === 'customer' && customer) this.customer.preset(customer, projectOf(proposal));
  }

  private writeToCustomer(customer: Customer): void {
    const currency = billedIn(customer.default_currency, this.currencies()) ?? null;
    this.form.patchValue({ currency });
    this.write({
      proposal_to: customer.name || customer.company,
      phone: customer.phonenumber,
      email: customer.email,
      address: customer.billing_street,
      city: customer.billing_city,
      state: customer.billing_state,
      zip: customer.billing_zip,
      country: customer.billing_country,
    });
  }

  private write({ address, ...values }: Partial<Record<keyof Proposal, unknown>>): void {
    this.form.patchValue({
      ...Object.fromEntries(Object.entries(values).map(([name, value]) => [name, value ?? ''])),
      ...(address !== undefined && { address: toLineBreaks(address as string | null) }),
    });
  }

  private async listLeads(): Promise<void> {
    await this.overdue.note(await this.find({}));
  }

  private async find(query: object): Promise<Lead[] | undefined> {
    const found = await answerTo(this.leadApi.search(query));
    this.remember(found ?? []);
    return found;
  }

  private remember(leads: readonly KnownLead[]): void {
    this.known.update((known) => [
      ...new Map([...known, ...leads].map((lead) => [String(lead.id), lead])).values(),
    ]);
  }
}
