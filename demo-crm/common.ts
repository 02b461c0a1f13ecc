import { nextInvoiceNumber } from './billing.ts';
import { day } from './dates.ts';
import {
  amount,
  chart,
  count,
  ESTIMATE_STATUSES,
  invoiceChart,
  invoiceStats,
  sum,
} from './figures.ts';
import { Refusal } from './http.ts';
import type { Row } from './installation.ts';
import { type Call, isAllowed, ok, type Routes } from './kind.ts';
import { ownCurrency } from './kinds/lookups.ts';
import { titleOf } from './kinds/names.ts';
import { kindCalled } from './relations.ts';

/** The side menu, in its order: the title's text key, the address, the picture, the right it takes. */
const MENU: [title: string, routerLink: string, icon: string, feature?: string][] = [
  ['dashboard', 'dashboard', 'dashboard'],
  ['customers', 'customers/list', 'customers', 'customers'],
  ['invoices', 'invoices/list', 'invoices', 'invoices'],
  ['estimates', 'estimates/list', 'estimates', 'estimates'],
  ['web_portal', 'dynamic-list/field_service/estimate_requests', 'estimates', 'estimates'],
  ['proposals', 'proposals/list', 'proposals', 'proposals'],
  ['payments', 'payments/list', 'payments', 'payments'],
  ['credit_notes', 'credit_notes/list', 'credit_notes', 'credit_notes'],
  ['items', 'invoice_items/list', 'items', 'items'],
  ['subscriptions', 'subscriptions/list', 'subscriptions', 'subscriptions'],
  ['expenses', 'expenses/list', 'expenses', 'expenses'],
  ['contracts', 'contracts/list', 'contracts', 'contracts'],
  ['projects', 'projects/list', 'projects', 'projects'],
  ['tasks', 'tasks/list', 'tasks', 'tasks'],
  ['tickets', 'tickets/list', 'tickets', 'tickets'],
  ['leads', 'leads/list', 'leads', 'leads'],
  ['staff', 'staffs/list', 'staff', 'staff'],
];

const mayOpen = (staff: Row, feature?: string) =>
  !feature || isAllowed(staff, feature, 'view') || isAllowed(staff, feature, 'view_own');

/** How many records stand at each status of their kind. */
const perStatus =
  (kind: string, statuses: string) =>
  ({ crm }: Call) =>
    ok(
      crm.rows(statuses).map(({ id, name, color }) => ({
        id,
        name,
        color,
        total: count(crm, kind, (row) => String(row['status']) === String(id)),
      })),
    );

export const commonRoutes: Routes = {
  'GET v1/common/settings': ({ crm }) => {
    const next = (kind: string) => String(Number(crm.nextId(kind))).padStart(6, '0');
    return ok({
      ...crm.settings,
      next_invoice_number: nextInvoiceNumber(crm),
      next_estimate_number: next('estimates'),
      next_credit_note_number: next('credit_notes'),
    });
  },
  'GET v3/common/app_menu_items': ({ staff }) =>
    ok(
      Object.fromEntries(
        MENU.map(([title, routerLink, icon, feature]) => [
          title,
          mayOpen(staff, feature) ? { title, routerLink, icon } : null,
        ]),
      ),
    ),
  'GET v1/common/get_relation_data': ({ crm, query }) => {
    const type = query.get('type') ?? '';
    const kind = kindCalled(type);
    const text = (query.get('q') ?? '').toLowerCase();
    const id = query.get('rel_id');
    const key = crm.keyOf(kind);
    const found = crm
      .rows(kind)
      .map((row) => ({
        id: row[key],
        name: titleOf(row),
        subtext: `${row['email'] ?? ''}`,
        type,
        addedfrom: row['addedfrom'] ?? '1',
      }))
      .filter((row) => (id ? String(row.id) === id : row.name.toLowerCase().includes(text)));
    if (!found.length) throw new Refusal('No data were found');
    return ok(found.slice(0, 20));
  },
  'GET v1/common/customers_summary': ({ crm }) => {
    const isActive = (row: Row) => String(row['active']) === '1';
    return ok({
      total: count(crm, 'customers'),
      active: count(crm, 'customers', isActive),
      inactive: count(crm, 'customers', (row) => !isActive(row)),
      contacts_active: count(crm, 'contacts', isActive),
      contacts_inactive: count(crm, 'contacts', (row) => !isActive(row)),
      contacts_last_login: count(crm, 'contacts', (row) => row['last_login']?.startsWith(day(0))),
    });
  },
  'GET v1/common/invoices_summary': ({ crm }) => {
    const { currency: _, ...stats } = invoiceStats(crm, ownCurrency(crm));
    return ok({ stats, chart: invoiceChart(crm) });
  },
  'GET v1/common/estimates_summary': ({ crm }) =>
    ok({
      stats: ESTIMATE_STATUSES.map(([id, status, status_class]) => {
        const rows = crm.rows('estimates').filter((row) => String(row['status']) === id);
        return { status, status_class, formatted_total: amount(crm, sum(rows, 'total')) };
      }),
      chart: chart(crm, 'estimates', ESTIMATE_STATUSES),
    }),
  'GET v1/common/subscriptions_summary': perStatus('subscriptions', 'subscription_statuses'),
  'GET v1/common/projects_summary': perStatus('projects', 'project_statuses'),
  'GET v1/common/tickets_summary': perStatus('tickets', 'ticket_statuses'),
  'GET v1/common/leads_summary': perStatus('leads', 'lead_statuses'),
  'GET v1/common/tasks_summary': ({ crm, staff }) =>
    ok(
      crm.rows('task_statuses').map(({ id, color }) => {
        const rows = crm.rows('tasks').filter((row) => String(row['status']) === String(id));
        const own = rows.filter((row) => row['assigned']?.includes(staff['staffid']));
        return { id, status_id: id, color, total_my_tasks: own.length, total_tasks: rows.length };
      }),
    ),
  'GET v1/common/expenses_summary': ({ crm }) => {
    const total = (test: (row: Row) => unknown) => ({
      total: amount(crm, sum(crm.rows('expenses').filter(test), 'amount')),
    });
    return ok({
      all: total(() => true),
      billable: total((row) => row['billable']),
      non_billable: total((row) => !row['billable']),
      unbilled: total((row) => row['billable'] && !row['invoiceid']),
      billed: total((row) => row['invoiceid']),
    });
  },
};
