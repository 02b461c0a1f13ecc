import { pay } from '../billing.ts';
import { day, daysSince, now } from '../dates.ts';
import { Refusal } from '../http.ts';
import type { Row } from '../installation.ts';
import type { Kind } from '../kind.ts';
import { Decimal } from '../money.ts';
import type { Column } from '../query.ts';
import { logSale } from './activity.ts';
import { currencyOf } from './lookups.ts';
import { numbered } from './seeds.ts';
import { about } from './shown-invoices.ts';

const ofInvoice =
  (field: string): Column =>
  (crm) => {
    const invoices = crm.byId('invoices');
    return ({ invoiceid }) => invoices.get(invoiceid)?.[field];
  };

const company: Column = (crm) => {
  const customers = crm.byId('customers');
  const clientid = ofInvoice('clientid')(crm);
  return (row) => customers.get(clientid(row) as string)?.['company'];
};

export const payments: Kind = {
  feature: 'payments',
  label: 'Payment',
  offers: ['search', 'read', 'create', 'delete'],
  fields: {
    invoiceid: 'text',
    amount: 'decimal',
    date: 'date',
    paymentmode: 'text',
    transactionid: 'text',
    note: 'lines',
  },
  required: ['invoiceid', 'amount', 'date', 'paymentmode'],
  search: ['transactionid', 'amount', ofInvoice('invoice_number'), company],
  filters: {
    invoice_id: (wanted) => (row) => row['invoiceid'] === String(wanted),
    clientid: (wanted, crm) => {
      const clientid = ofInvoice('clientid')(crm);
      return (row) => clientid(row) === String(wanted);
    },
  },
  sorts: { company },
  fresh: () => ({ daterecorded: now() }),
  take: ({ invoiceid, amount, paymentmode }, _, { crm, staff }) => {
    const invoice = crm.find('invoices', invoiceid);
    if (!invoice) throw new Refusal('Invoice not found');
    if (!invoice['allowed_payment_modes'].includes(paymentmode)) {
      throw new Refusal('This invoice can not be paid that way.');
    }
    if (Number(amount) <= 0) throw new Refusal('The amount has to be more than 0.');
    if (Number(amount) > Number(invoice['total_left_to_pay'])) {
      throw new Refusal(`Only ${invoice['total_left_to_pay']} is left to pay.`);
    }
    pay(invoice, Decimal.of(amount));
    logSale(crm, staff, about(invoice), `recorded a payment of <b>${amount}</b>`);
  },
  beforeDelete: ({ invoiceid, amount }, { crm }) =>
    pay(crm.find('invoices', invoiceid)!, Decimal.of(`-${amount}`)),
  // What the invoices say that was paid, in one go or in two.
  seed: (crm, dice) => {
    const paid = crm.rows('invoices').filter(({ total_paid }) => Number(total_paid));
    const parts = paid.flatMap((invoice, index): Row[] => {
      const whole = Decimal.of(invoice['total_paid']);
      const first = whole.percent(Decimal.of(index % 9 ? 100 : 30)).toCents();
      const amounts = [first, whole.minus(Decimal.of(first)).toCents()].filter(Number);
      const age = daysSince(invoice['date']);
      return amounts.map((amount) => {
        const date = day(-dice.between(Math.max(0, age - 28), age));
        const paymentmode = dice.pick(invoice['allowed_payment_modes']);
        return {
          invoiceid: invoice['id'],
          amount,
          date,
          daterecorded: `${date} 0${dice.between(7, 9)}:${dice.between(10, 59)}:00`,
          paymentmode,
          transactionid: paymentmode === '2' ? `card-${dice.between(100_000, 999_999)}` : '',
          note: dice.chance(0.1) ? 'Paid by their bookkeeper.\nNo receipt needed.' : '',
        };
      });
    });
    return numbered(parts.sort((a, b) => a['daterecorded'].localeCompare(b['daterecorded'])));
  },
  show: (crm) => {
    const invoices = crm.byId('invoices');
    const modes = crm.byId('payment_modes');
    const nameOf = company(crm);
    return (row) => {
      const { invoice_number, status, currency } = invoices.get(row['invoiceid'])!;
      return {
        ...row,
        invoice_number,
        invoice_status: status,
        company: nameOf(row),
        currency: currencyOf(crm, currency),
        payment_mode_name: modes.get(row['paymentmode'])?.['name'],
      };
    };
  },
};
