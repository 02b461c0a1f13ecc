/** The CRM's own links, as notifications carry them, and the app's addresses for the same records. */
const RULES: [crm: string, app: string][] = [
  ['#taskid=', 'tasks/view/'],
  ['#leadid=', 'leads/view/'],
  ['proposals/list_proposals/', 'proposals/view/'],
  ['invoices/invoice/', 'invoices/view/'],
  ['invoices/list_invoices/', 'invoices/view/'],
  ['payments/payment/', 'payments/view/'],
  ['estimates/list_estimates/', 'estimates/view/'],
  ['tickets/ticket/', 'tickets/view/'],
];

/** An empty link leads to the signed-in area itself, and so to the dashboard. */
export const rewriteCrmLink = (link: string): string =>
  ['/admin', RULES.reduce((text, [crm, app]) => text.replace(crm, app), link)]
    .filter(Boolean)
    .join('/');
