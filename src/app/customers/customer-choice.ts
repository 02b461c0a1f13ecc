import { computed, inject, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import type { FormGroup } from '@angular/forms';
import { type Observable, of, startWith, switchMap } from 'rxjs';
import { type Id, sameId } from '../core/values';
import type { Project } from '../projects/project';
import { ProjectApiService } from '../projects/project-api.service';
import { answerTo, Overdue, untilAnswered } from '../records/api/answers';
import type { Choice, LookUp } from '../records/fields/choice';
import { choicesFrom } from '../records/fields/choice-field';
import type { Customer } from './customer';
import { CustomerApiService } from './customer-api.service';

export type KnownCustomer = Pick<Customer, 'userid' | 'company'> & Partial<Customer>;
export type KnownProject = Pick<Project, 'id' | 'name'>;

/** What another record keeps of its customer. */
export interface CustomerKept {
  clientid?: Id | null;
  company?: string | null;
  /** An empty list may stand for nothing. */
  client?: Partial<KnownCustomer> | null;
}

/** A record may say whose it is, and nothing more of them. */
export function clientOf({ clientid, company, client }: CustomerKept): KnownCustomer | undefined {
  const userid = client?.userid ?? clientid;
  if (!Number(userid)) return undefined;
  return { ...client, userid: userid!, company: client?.company ?? company ?? '' };
}

/** What another record keeps of its project. */
export interface ProjectKept {
  /** 0 without a project. */
  project_id?: Id | null;
  project_name?: string | null;
  /** An empty list may stand for nothing. */
  project_data?: Partial<KnownProject> | null;
}

/** One that was deleted, or that isn't for everybody to see, comes without data, and still belongs to its record. */
export function projectOf(record: ProjectKept): KnownProject | null {
  const { project_id, project_name, project_data } = record;
  const id = project_data?.id ?? project_id;
  return Number(id) ? { id: id!, name: project_data?.name ?? project_name ?? '' } : null;
}

export interface CustomerRules {
  /** The names of the two fields in the form. */
  customer?: string;
  project?: string;
  /** Every active customer is offered before anybody searches, and not just the first of them. */
  isWhole?: boolean;
  /**
   * What else follows when somebody picks a customer, or the one once more who was chosen before; nothing when
   * they take the choice back.
   */
  chosen?: (customer: Customer | undefined, isSame: boolean) => void;
  /** How a search narrows the projects: to those of the customer, unless said otherwise. */
  searchWithin?: (userid: unknown) => object;
}

/** The customer that a record belongs to, and one of their projects. Another customer clears the project. */
export class CustomerChoice {
  private readonly customerApi = inject(CustomerApiService);
  private readonly projectApi = inject(ProjectApiService);
  private readonly known = signal<readonly KnownCustomer[]>([]);
  /** Whose projects are offered. */
  private readonly owner = signal<Id | undefined>(undefined);
  private readonly answered = untilAnswered<readonly KnownProject[]>([]);
  private readonly listed = toSignal(
    toObservable(this.owner).pipe(switchMap((userid) => this.projectsOf(userid))),
    { initialValue: [] },
  );
  private readonly found: KnownProject[] = [];
  /** What came with a record, or was chosen from a search, stays on offer, whatever the list says. */
  private readonly own = signal<readonly KnownProject[]>([]);
  private readonly overdue = new Overdue(() => this.list(), true);

  readonly names: { customer: string; project: string };
  readonly customers = computed(() => choicesFrom(this.known(), 'userid', 'company'));
  readonly projects = computed(() => {
    const listed = this.listed();
    const isMissing = ({ id }: KnownProject) => !listed.some((project) => sameId(project.id, id));
    return projectChoices([...this.own().filter(isMissing), ...listed]);
  });

  constructor(
    private readonly form: FormGroup,
    private readonly rules: CustomerRules = {},
  ) {
    this.names = { customer: rules.customer ?? 'clientid', project: rules.project ?? 'project_id' };
    void this.list();
  }

  readonly searchCustomers: LookUp = async (text) => {
    const found = await this.find(text);
    return found && choicesFrom(found, 'userid', 'company');
  };

  readonly searchProjects: LookUp = async (search) => {
    const userid: unknown = this.form.get(this.names.customer)?.value;
    const filters = this.rules.searchWithin?.(userid) ?? { clientid: userid };
    const query = { search, offset: 0, limit: 20, filters };
    const found = await answerTo(this.projectApi.search(query));
    this.found.push(...(found ?? []));
    return found && projectChoices(found);
  };

  /** Of a customer who came with the record only as much is known as the record told. */
  customerOf(userid: unknown): KnownCustomer | undefined {
    return this.known().find((known) => sameId(known.userid, userid));
  }

  /** Follows what somebody picked in the customer's field. */
  choose(userid: unknown): void {
    const customer = this.customerOf(userid);
    const isSame = sameId(userid, this.owner());
    this.rules.chosen?.(customer as Customer | undefined, isSame);
    if (!isSame) this.offerProjects(customer?.userid);
  }

  /** Its field may be drawn anew, and has to name the project then. */
  chooseProject(id: unknown): void {
    const isMeant = (project: KnownProject) => sameId(project.id, id);
    const found = this.found.find(isMeant);
    if (found && !this.own().some(isMeant)) this.own.update((own) => [found, ...own]);
  }

  /** A customer that the record comes with, and their project. Both stay, whatever the lists say. */
  preset(customer: KnownCustomer, project?: KnownProject | null): void {
    this.remember([customer]);
    this.form.patchValue({ [this.names.customer]: customer.userid });
    this.offerProjects(customer.userid, project);
  }

  private offerProjects(userid?: Id, project?: KnownProject | null): void {
    this.form.patchValue({ [this.names.project]: project?.id ?? null });
    this.owner.set(userid);
    // Some servers send an empty list in place of no project.
    this.own.set(project?.id ? [project] : []);
  }

  private projectsOf(clientid: Id | undefined): Observable<readonly KnownProject[]> {
    if (!clientid) return of([]);
    const request = this.projectApi.search({ filters: { clientid } });
    return request.pipe(this.answered, startWith([]));
  }

  private async list(): Promise<void> {
    await this.overdue.note(await this.find(''));
  }

  private async find(search: string): Promise<Customer[] | undefined> {
    const page = this.rules.isWhole && !search ? {} : { search, offset: 0, limit: 20 };
    const query = { ...page, filters: { active: '1' } };
    const found = await answerTo(this.customerApi.search(query));
    this.remember(found ?? []);
    return found;
  }

  /** A customer from the list tells more than one who came with a record. */
  private remember(customers: readonly KnownCustomer[]): void {
    this.known.update((known) => {
      const all = new Map(known.map((customer) => [String(customer.userid), customer]));
      for (const customer of customers) {
        const userid = String(customer.userid);
        all.set(userid, { ...all.get(userid), ...customer });
      }
      return [...all.values()];
    });
  }
}

const projectChoices = (projects: readonly KnownProject[]): Choice[] =>
  projects.map(({ id, name }) => ({ value: id, text: `#${id} - ${name}` }));
