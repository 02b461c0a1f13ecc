/*
 * Puts together the figures of a dashboard: counts and shares per kind, charts, payments week by
 * week and the staff member's own to-dos. The call goes along to the helpers that count, so they
 * know who is asking. Both routes use `invoiceStats`: the first for the company's own currency,
 * the second for one that the request names.
 */
import { asSent } from './answers.ts';
import { isAwaitingPayment } from './billing.ts';
import { ownCurrency } from './currencies.ts';
import { day, daysSince, shortDay, weekday } from './dates.ts';
import { chart, count, invoiceStats, percentOf, perStatus, sum } from './figures.ts';
import { Refusal } from './http.ts';
import type { Row } from './installation.ts';
import { type Call, ok, type Routes, seen } from './kind.ts';
import { COMPLETE } from './tasks.ts';

const WEEKS = 6;

/** How many records of a kind stand at each status, and their share of all. */
const shares = (call: Call, kind: string, statuses: string) =>
  perStatus(
    kind,
    statuses,
  )(call).map(({ name, status_class, total }) => {
    // A share of 25 percent goes out both as 25 and as 0.25.
    const percent = percentOf(total, count(call, kind));
    return { total, status: name, color: status_class, percent, percent_decimal: percent / 100 };
  });

/** What came in week by week, in the currency of the books. */
function weeklyPayments(call: Call) {
  const { crm } = call;
  const { id, name } = ownCurrency(crm);
  const invoices = crm.byId('invoices');
  // This week's Monday, counted in days from today: -2 on a Wednesday, 0 on a Monday.
  const monday = -weekday();
  // Numbers the weeks backwards, 0 being the current one. On a Wednesday, last Sunday is 3 days
  // ago: (3 - 2) / 7 rounds up to 1, and so does the Monday before it with (9 - 2) / 7. Today
  // gives -2 / 7, which rounds to -0, but Map.groupBy stores that key as 0.
  const payments = Map.groupBy(
    seen('payments', call).filter((row) => invoices.get(row['invoiceid'])?.['currency'] === id),
    ({ date }) => Math.ceil((daysSince(date) + monday) / 7),
  );
  // Runs from 5 down to 0, so the oldest week comes first, and a week without payments still gets
  // its bar, of 0.
  const weeks = Array.from({ length: WEEKS }, (_, index) => WEEKS - 1 - index);
  return {
    xAxis: { data: weeks.map((ago) => shortDay(day(monday - ago * 7))) },
    series: [
      {
        name: `Payments in ${name}`,
        type: 'bar',
        data: weeks.map((ago) => Number(sum(payments.get(ago) ?? [], 'amount').toFixed(2))),
      },
    ],
  };
}

function ownTodos({ crm, staff }: Call, finished: string): Row[] {
  // Finished or not is kept as a text, so `finished` has to be '0' or '1', not a boolean.
  const own = crm
    .rows('todos')
    .filter((row) => row['staffid'] === staff['staffid'] && row['finished'] === finished);
  return own.map(asSent('todos', { crm, staff }));
}

export const dashboardRoutes: Routes = {
  'GET v2/dashboard': (call) => {
    const { crm } = call;
    const total = (kind: string) => count(call, kind);
    const awaiting = count(call, 'invoices', isAwaitingPayment);
    const converted = count(call, 'leads', ({ status }) => status === '1');
    const inProgress = count(call, 'projects', ({ status }) => status === '2');
    const unfinished = count(call, 'tasks', ({ status }) => status !== COMPLETE);
    return ok({
      invoices: {
        invoice_stats: invoiceStats(call, ownCurrency(crm)),
        total_invoices: total('invoices'),
        total_invoices_awaiting_payment: awaiting,
        percent_total_invoices_awaiting_payment: percentOf(awaiting, total('invoices')),
      },
      leads: {
        total_leads: total('leads'),
        total_leads_converted: converted,
        percent_total_leads_converted: percentOf(converted, total('leads')),
      },
      projects: {
        total_projects: total('projects'),
        total_projects_in_progress: inProgress,
        percent_in_progress_projects: percentOf(inProgress, total('projects')),
      },
      tasks: {
        total_tasks: total('tasks'),
        total_not_finished_tasks: unfinished,
        percent_not_finished_tasks: percentOf(unfinished, total('tasks')),
      },
      finance_overview: {
        invoices: chart(call, 'invoices', 'invoice_statuses'),
        estimates: shares(call, 'estimates', 'estimate_statuses'),
        proposals: shares(call, 'proposals', 'proposal_statuses'),
      },
      weekly_payment_stats: weeklyPayments(call),
      todo: ownTodos(call, '0'),
      todos_finished: ownTodos(call, '1'),
      filters: {
        invoices_total_currencies: crm
          .rows('currencies')
          .map(({ id, name, symbol }) => ({ id, name, symbol })),
      },
    });
  },
  'POST v2/invoices/get_invoices_total': (call) => {
    // An id that is no currency's is refused here, whereas `currencyOf` would fall back to the
    // company's own.
    const currency = call.crm.find('currencies', call.body.values['currency']);
    if (!currency) throw new Refusal('Currency not found');
    return ok({ invoices: { invoice_stats: invoiceStats(call, currency) } });
  },
};
