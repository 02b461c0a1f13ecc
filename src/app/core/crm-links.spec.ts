import { rewriteCrmLink } from './crm-links';

it.each([
  ['#taskid=7', 'tasks/view/7'],
  ['#leadid=4', 'leads/view/4'],
  ['proposals/list_proposals/3', 'proposals/view/3'],
  ['invoices/invoice/12', 'invoices/view/12'],
  ['invoices/list_invoices/12', 'invoices/view/12'],
  ['payments/payment/5', 'payments/view/5'],
  ['estimates/list_estimates/9', 'estimates/view/9'],
  ['projects/view/6', 'projects/view/6'],
  ['', ''],
  ['invoices/invoice/invoices/invoice/', 'invoices/view/invoices/invoice/'],
])('the link "%s" leads to "%s"', (link, address) => {
  expect(rewriteCrmLink(link)).toBe(address);
});
