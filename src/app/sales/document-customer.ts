/*
 * Keeps a sales document's form in step with its customer. Customers that were loaded, searched or
 * preset gather in one signal, and a choice is looked up there, so a customer has to be known
 * before it can be chosen. Choosing fills in addresses and currency and then loads the projects;
 * presetting sets the customer and a project only. Both end in the same loading step, where a
 * counter drops answers that were overtaken.
 */
import { computed, signal } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { firstValueFrom } from 'rxjs';
import type { CurrencyFormat } from '../core/formats/numbers';
import { type Id, isOn, sameId } from '../core/values';
import type { Currency } from '../records/currency-api.service';
import type { Choice } from '../records/fields/choice';
import { choicesFrom } from '../records/fields/choice-field';
import type { ListQuery, RecordApiService } from '../records/record-api.service';

/** What a sales document takes from its customer. */
export interface BilledCustomer extends CurrencyFormat {
  userid: Id;
  company: string;
  default_currency?: Id;
  billing_street?: string;
  billing_city?: string;
  billing_state?: string;
  billing_zip?: string;
  billing_country?: Id;
  shipping_street?: string;
  shipping_city?: string;
  shipping_state?: string;
  shipping_zip?: string;
  shipping_country?: Id;
}

interface CustomerProject {
  id: Id;
  name: string;
}

const ADDRESS = ['street', 'city', 'state', 'zip', 'country'] as const;

interface Sources {
  customers: Pick<RecordApiService<BilledCustomer>, 'search'>;
  projects: Pick<RecordApiService<CustomerProject>, 'search'>;
  currencies: () => readonly Currency[];
}

const PAGE = { offset: 0, limit: 20, filters: { active: '1' } };

/** The customer of a sales document, and what follows from the choice: addresses, currency, projects. */
export class DocumentCustomer {
  private readonly known = signal<readonly BilledCustomer[]>([]);
  private readonly ofCustomer = signal<readonly CustomerProject[]>([]);
  /**
   * Number of the latest project loading; an answer that carries an older number is ignored.
   */
  private turn = 0;

  readonly choices = computed(() => choicesFrom(this.known(), 'userid', 'company'));
  readonly projects = computed(() => projectChoices(this.ofCustomer()));

  constructor(
    private readonly form: FormGroup,
    private readonly sources: Sources,
  ) {}

  /**
   * What is found is remembered before it is returned, since choosing looks the customer up among
   * the known ones.
   */
  readonly searchCustomers = async (text: string): Promise<Choice[]> => {
    const found = await this.find(text);
    this.remember(found);
    return choicesFrom(found, 'userid', 'company');
  };

  /**
   * Looks through active projects of any customer and leaves the offered list as it is.
   */
  readonly searchProjects = async (text: string): Promise<Choice[]> => {
    const query = { ...PAGE, search: text };
    return projectChoices(await rowsFrom(this.sources.projects, query));
  };

  async loadCustomers(): Promise<void> {
    this.remember(await this.find(''));
  }

  /** A customer that somebody picks brings their addresses and their currency along. */
  choose(userid: unknown): void {
    const customer = this.known().find((known) => sameId(known.userid, userid));
    if (!customer) return;
    // A part the customer lacks becomes an empty text, so that nothing of the previous customer's
    // address stays in the form.
    const address = (['billing', 'shipping'] as const).flatMap((kind) =>
      ADDRESS.map((part) => [`${kind}_${part}`, customer[`${kind}_${part}`] ?? ''] as const),
    );
    this.form.patchValue({ ...Object.fromEntries(address), currency: this.currencyOf(customer) });
    void this.loadProjects(customer.userid);
  }

  /** A customer that the document comes with. */
  async preset(customer: BilledCustomer, project: CustomerProject | null = null): Promise<void> {
    // Remembered first, so that the choices already hold the customer when the form gets its id.
    this.remember([customer]);
    this.form.patchValue({ clientid: customer.userid });
    await this.loadProjects(customer.userid, project);
  }

  private async loadProjects(clientid: Id, chosen: CustomerProject | null = null): Promise<void> {
    const turn = ++this.turn;
    // The old customer's projects go at once, before the answer; a given project is offered
    // meanwhile, so the form's value has its choice.
    this.ofCustomer.set(chosen ? [chosen] : []);
    this.form.patchValue({ project_id: chosen?.id ?? null });
    const projects = await rowsFrom(this.sources.projects, { filters: { clientid } });
    // If a second customer is picked while the first one's projects are loading, the first answer
    // holds 1 while the counter stands at 2, and is dropped.
    if (turn !== this.turn) return;
    // A given project that the answer leaves out is put in front; one that is listed isn't
    // doubled.
    const isListed = projects.some(({ id }) => sameId(id, chosen?.id));
    this.ofCustomer.set(chosen && !isListed ? [chosen, ...projects] : projects);
  }

  /**
   * An id of 0 counts as no currency of the customer's own: the one marked as default is taken, or
   * null if none is marked.
   */
  private currencyOf({ default_currency }: BilledCustomer): Id | null {
    if (default_currency && !sameId(default_currency, 0)) return default_currency;
    return this.sources.currencies().find(({ isdefault }) => isOn(isdefault))?.id ?? null;
  }

  private find(search: string): Promise<BilledCustomer[]> {
    return rowsFrom(this.sources.customers, { ...PAGE, search });
  }

  /**
   * Merges by id: a customer who comes again replaces the older copy and moves to the end, so the
   * list holds no doubles from earlier calls.
   */
  private remember(customers: readonly BilledCustomer[]): void {
    this.known.update((known) => {
      const others = known.filter(
        (old) => !customers.some(({ userid }) => sameId(userid, old.userid)),
      );
      return [...others, ...customers];
    });
  }
}

/**
 * Project 7 named "Roof" reads "#7 - Roof".
 */
const projectChoices = (projects: readonly CustomerProject[]): Choice[] =>
  projects.map(({ id, name }) => ({ value: id, text: `#${id} - ${name}` }));

/**
 * Takes the first answer only. A request that fails, or ends without an answer, gives an empty
 * list, so callers can't tell it from nothing found.
 */
const rowsFrom = <T extends object>(
  source: Pick<RecordApiService<T>, 'search'>,
  query: ListQuery,
): Promise<T[]> => firstValueFrom(source.search(query)).catch(() => []);
