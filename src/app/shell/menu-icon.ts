/** The pictures under `assets/icon/` that a menu entry may name. */
const PICTURES = new Set([
  'bell',
  'calendar_new',
  'contracts',
  'credit_notes',
  'customers',
  'dashboard',
  'estimates',
  'expenses',
  'file',
  'invoice',
  'invoices',
  'items',
  'lead',
  'leads',
  'payments',
  'phone',
  'projects',
  'proposals',
  'staff',
  'subscriptions',
  'tasks',
  'tickets',
  'timer',
]);

/** The server decides which names occur; one that the app doesn't know gets the plain picture. */
export const menuIcon = (name: string): string =>
  `/assets/icon/${PICTURES.has(name) ? name : 'file'}.svg`;
