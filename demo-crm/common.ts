/*
 * Serves what several screens can share: the settings, the side menu and a search for records to
 * relate something to. The menu depends on the staff member's rights, the search on the query's
 * `type`, which picks the kind of record.
 */
import { Refusal } from './http.ts';
import type { Row } from './installation.ts';
import { isAllowed, ok, type Routes } from './kind.ts';
import { titleOf } from './people.ts';
import { kindCalled, wordFor } from './relations.ts';
import { nextNumber } from './sales.ts';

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
  ['AI Call logs', 'modules/ai_lead_manager/call-logs', 'leads', 'leads'],
  ['staff', 'staffs/list', 'staff', 'staff'],
];

/**
 * An entry without a feature is open to everybody; for the others, the right to one's own records
 * is enough.
 */
const mayOpen = (staff: Row, feature?: string) =>
  !feature || isAllowed(staff, feature, 'view') || isAllowed(staff, feature, 'view_own');

export const commonRoutes: Routes = {
  'GET v1/common/settings': ({ crm }) => {
    // The next numbers are worked out for each request and laid over the stored settings, so they
    // replace a stored value with the same key.
    const next = ['invoices', 'estimates', 'credit_notes'].map((kind) => [
      `next_${wordFor(kind)}_number`,
      nextNumber(crm, kind),
    ]);
    return ok({ ...crm.settings, ...Object.fromEntries(next) });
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
    // A `rel_id` decides alone and has to match exactly: with "12", row 112 stays out. The text
    // counts only without one, and an empty text lets every row through.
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
    // Cuts after filtering, so the 20 come from all matches, not from the first 20 rows of the
    // kind.
    return ok(found.slice(0, 20));
  },
};
