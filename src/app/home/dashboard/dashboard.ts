import type { Id } from '../../core/values';

export interface Currency {
  id: Id;
  name: string;
  symbol: string;
}

/** Amounts arrive as ready texts, which may hold markup. */
export interface InvoiceStats {
  currency: Pick<Currency, 'name' | 'symbol'>;
  formatted_due: string;
  formatted_paid: string;
  formatted_overdue: string;
}

/** How many estimates or proposals are in one status. */
export interface StatusShare {
  total: number;
  status: string;
  percent: number | string;
  /** The same share, from 0 to 1. */
  percent_decimal: number;
  color: string;
}

export interface Todo {
  todoid: Id;
  description: string;
}

/**
 * Everything on the home screen, as one answer of the server. Charts are options to be merged into ours.
 * What an answer lacks counts as nothing.
 */
export interface DashboardData {
  invoices?: {
    invoice_stats?: InvoiceStats;
    total_invoices?: number;
    total_invoices_awaiting_payment?: number;
    percent_total_invoices_awaiting_payment?: number;
  };
  leads?: {
    total_leads?: number;
    total_leads_converted?: number;
    percent_total_leads_converted?: number;
  };
  tasks?: {
    total_tasks?: number;
    total_not_finished_tasks?: number;
    percent_not_finished_tasks?: number;
  };
  projects?: {
    total_projects?: number;
    total_projects_in_progress?: number;
    percent_in_progress_projects?: number;
  };
  finance_overview?: { invoices?: object; estimates?: StatusShare[]; proposals?: StatusShare[] };
  weekly_payment_stats?: object;
  todo?: Todo[];
  todos_finished?: Todo[];
  filters?: { invoices_total_currencies?: Currency[] };
}

/** The same without a to-do that is gone. */
export function withoutTodo(data: DashboardData, { todoid }: Todo): DashboardData {
  const remain = (todos?: Todo[]) => todos?.filter((todo) => todo.todoid !== todoid);
  return { ...data, todo: remain(data.todo), todos_finished: remain(data.todos_finished) };
}
