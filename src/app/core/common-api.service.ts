import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { CrmSettings } from './settings-helper';
import type { Flag, Id } from './values';

/** What the server answers instead of the thing that was asked for. */
export interface Refusal {
  status: false;
  message?: string;
}

/** An answer of the wrong shape, such as null, {} or a refusal, holds nothing to show or to keep. */
export function holdsSomething<A extends object>(answer: A | Refusal | null): answer is A {
  if (!answer || typeof answer !== 'object' || !Object.keys(answer).length) return false;
  return !('status' in answer) || !!answer.status;
}

export interface MenuEntry {
  title: string;
  routerLink: string;
  icon: string;
}

export interface PaymentMode {
  id: Id;
  name: string;
}

export interface Tax {
  id: Id;
  name: string;
  taxrate: string;
}

export interface ExpenseCategory {
  id: Id;
  name: string;
}

export interface RelationOption {
  id: Id;
  name: string;
  subtext?: string;
  type?: string;
  addedfrom?: Flag;
}

export interface CustomersSummary {
  total: number;
  active: number;
  inactive: number;
  contacts_active: number;
  contacts_inactive: number;
  contacts_last_login: number;
}

/** Amounts arrive as ready HTML texts, charts as options to be merged into the list's own. */
export interface InvoicesSummary {
  stats: { formatted_due: string; formatted_paid: string; formatted_overdue: string };
  chart: Record<string, unknown>;
}

export interface EstimatesSummary {
  stats: { status: string; status_class: string; formatted_total: string }[];
  chart: Record<string, unknown>;
}

export interface StatusCount {
  id: Id;
  name?: string;
  color: string;
  total: number;
}

export interface TaskCount {
  id: Id;
  status_id: Id;
  color: string;
  total_my_tasks: number;
  total_tasks: number;
}

export type ExpensesSummary = Record<
  'all' | 'billable' | 'non_billable' | 'unbilled' | 'billed',
  { total: string }
>;

/** The lookups that the server keeps under `common/`. Nothing is cached or shown here. */
@Injectable({ providedIn: 'root' })
export class CommonApiService {
  private readonly http = inject(HttpClient);

  payment_mode = () => this.get<PaymentMode[] | Refusal>('payment_mode');
  tax_data = () => this.get<Tax[] | Refusal>('tax_data');
  expense_category = () => this.get<ExpenseCategory[] | Refusal>('expense_category');
  settings = () => this.get<CrmSettings | Refusal | null>('settings');

  customers_summary = () => this.get<CustomersSummary | Refusal>('customers_summary');
  invoices_summary = () => this.get<InvoicesSummary | Refusal>('invoices_summary');
  estimates_summary = () => this.get<EstimatesSummary | Refusal>('estimates_summary');
  subscriptions_summary = () => this.get<StatusCount[] | Refusal>('subscriptions_summary');
  tasks_summary = () => this.get<TaskCount[] | Refusal>('tasks_summary');
  projects_summary = () => this.get<StatusCount[] | Refusal>('projects_summary');
  tickets_summary = () => this.get<StatusCount[] | Refusal>('tickets_summary');
  leads_summary = () => this.get<StatusCount[] | Refusal>('leads_summary');
  expenses_summary = () => this.get<ExpensesSummary | Refusal>('expenses_summary');

  /** An object's values in their order, or a list; an entry may be null. */
  app_menu_items = () =>
    this.http.get<Record<string, MenuEntry | null> | (MenuEntry | null)[] | Refusal | null>(
      '/vandrix/v3/common/app_menu_items',
    );

  get_relation_data(rel_type = '', rel_id = '', q = ''): Observable<RelationOption[] | Refusal> {
    const [type, id, text] = [rel_type, rel_id, q].map(encodeURIComponent);
    return this.get(`get_relation_data?type=${type}&rel_id=${id}&q=${text}`);
  }

  private get<T>(lookup: string): Observable<T> {
    return this.http.get<T>(`/vandrix/v1/common/${lookup}`);
  }
}
