/*
 * Checks that hash links and record paths become /admin addresses, and that an empty link leads to
 * /admin itself.
 */
import { rewriteCrmLink } from './crm-links';

// In the last row only the first "invoices/invoice/" is rewritten; its repeat stays in the
// address.
it.each([
  ['#taskid=7', '/admin/tasks/view/7'],
  ['#leadid=4', '/admin/leads/view/4'],
  ['proposals/list_proposals/3', '/admin/proposals/view/3'],
  ['invoices/invoice/12', '/admin/invoices/view/12'],
  ['invoices/list_invoices/12', '/admin/invoices/view/12'],
  ['payments/payment/5', '/admin/payments/view/5'],
  ['estimates/list_estimates/9', '/admin/estimates/view/9'],
  ['tickets/ticket/8', '/admin/tickets/view/8'],
  ['projects/view/6', '/admin/projects/view/6'],
  ['', '/admin'],
  ['invoices/invoice/invoices/invoice/', '/admin/invoices/view/invoices/invoice/'],
])('the link "%s" leads to "%s"', (link, address) => {
  expect(rewriteCrmLink(link)).toBe(address);
});
