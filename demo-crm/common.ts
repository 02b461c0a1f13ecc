import { isAllowed, ok, type Call, type Routes } from './kind.ts';
import { kinds } from './kinds/index.ts';
import { Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';

/** The side menu, in its order: the title's text key, the address, the picture, the right it takes. */
const MENU: [title: string, routerLink: string, icon: string, feature?: string][] = [
  ['dashboard', 'dashboard', 'dashboard'],
  ['customers', 'customers/list', 'customers', 'customers'],
  ['invoices', 'invoices/list', 'invoices', 'invoices'],
  ['estimates', 'estimates/list', 'estimates', 'estimates'],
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

const count = (crm: Installation, kind: string, test: (row: Row) => unknown = () => true) =>
  crm.rows(kind).filter(test).length;

const sum = (rows: Row[], field: string) =>
  rows.reduce((total, row) => total + Number(row[field]), 0);

/** An amount as the server writes it into its summaries: a ready piece of HTML. */
export function amount(crm: Installation, value: number): string {
  const { thousand_separator, decimal_separator, currency } = crm.profile.formats;
  const [whole = '', cents] = value.toFixed(2).split('.');
  const grouped = whole.replace(/\d(?=(\d{3})+$)/g, `$&${thousand_separator}`);
  return `<span class="amount">${currency}${grouped}${decimal_separator}${cents}</span>`;
}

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

/** A bar for each status, to be laid over the list's own chart. */
const chart = (crm: Installation, kind: string, statuses: [id: string, name: string][]) => ({
  xAxis: { data: statuses.map(([, name]) => name) },
  series: [
    { data: statuses.map(([id]) => count(crm, kind, (row) => String(row['status']) === id)) },
  ],
});

const INVOICE_STATUSES: [string, string][] = [
  ['1', 'Unpaid'],
  ['2', 'Paid'],
  ['3', 'Partially Paid'],
  ['4', 'Overdue'],
  ['6', 'Draft'],
];
const ESTIMATE_STATUSES: [string, string, string][] = [
  ['1', 'Draft', 'muted'],
  ['2', 'Sent', 'info'],
  ['5', 'Expired', 'warning'],
  ['3', 'Declined', 'danger'],
  ['4', 'Accepted', 'success'],
];

export const commonRoutes: Routes = {
  'GET v1/common/settings': ({ crm }) => {
    const next = (kind: string) => String(Number(crm.nextId(kind))).padStart(6, '0');
    return ok({
      ...crm.settings,
      next_invoice_number: next('invoices'),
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
  'GET v1/common/payment_mode': ({ crm }) => ok(crm.rows('payment_modes')),
  'GET v1/common/tax_data': ({ crm }) => ok(crm.rows('taxes')),
  'GET v1/common/expense_category': ({ crm }) => ok(crm.rows('expense_categories')),
  'GET v1/common/get_relation_data': ({ crm, query }) => {
    const type = query.get('type') ?? '';
    const kind = type === 'credit_note' ? 'credit_notes' : `${type}s`;
    const text = (query.get('q') ?? '').toLowerCase();
    const id = query.get('rel_id');
    const key = kinds[kind]?.key ?? 'id';
    const found = crm
      .rows(kind)
      .map((row) => ({
        id: row[key],
        name: `${row['company'] ?? row['name'] ?? row['subject'] ?? row['number'] ?? ''}`,
        subtext: `${row['email'] ?? ''}`,
        type,
        addedfrom: row['addedfrom'] ?? '1',
      }))
      .filter((row) => (id ? String(row.id) === id : row.name.toLowerCase().includes(text)));
    if (!found.length) throw new Refusal('No data were found');
    return ok(found.slice(0, 20));
  },
  'GET v1/common/customers_summary': ({ crm }) => {
    const today = new Date().toISOString().slice(0, 10);
    const isActive = (row: Row) => String(row['active']) === '1';
    return ok({
      total: count(crm, 'customers'),
      active: count(crm, 'customers', isActive),
      inactive: count(crm, 'customers', (row) => !isActive(row)),
      contacts_active: count(crm, 'contacts', isActive),
      contacts_inactive: count(crm, 'contacts', (row) => !isActive(row)),
      contacts_last_login: count(crm, 'contacts', (row) => row['last_login']?.startsWith(today)),
    });
  },
  'GET v1/common/invoices_summary': ({ crm }) => {
    const withStatus = (...ids: string[]) =>
      crm.rows('invoices').filter((row) => ids.includes(String(row['status'])));
    return ok({
      stats: {
        formatted_due: amount(crm, sum(withStatus('1', '3', '4'), 'total_left_to_pay')),
        formatted_paid: amount(crm, sum(withStatus('2'), 'total')),
        formatted_overdue: amount(crm, sum(withStatus('4'), 'total_left_to_pay')),
      },
      chart: chart(crm, 'invoices', INVOICE_STATUSES),
    });
  },
  'GET v1/common/estimates_summary': ({ crm }) =>
    ok({
      stats: ESTIMATE_STATUSES.map(([id, status, status_class]) => {
        const rows = crm.rows('estimates').filter((row) => String(row['status']) === id);
        return { status, status_class, formatted_total: amount(crm, sum(rows, 'total')) };
      }),
      chart: chart(
        crm,
        'estimates',
        ESTIMATE_STATUSES.map(([id, name]) => [id, name]),
      ),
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
