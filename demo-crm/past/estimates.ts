/*
 * Derives estimates from invoices that exist already: a selection of them is copied without the
 * fields that belong to invoices, given an earlier or a recent date, and marked as accepted and
 * linked if it led to the invoice. The ids and numbers are given after sorting by age, so they
 * rise with the date.
 */
import { day, daysSince } from '../dates.ts';
import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { ACCEPTED, DECLINED, DRAFT, EXPIRED, SENT } from '../estimates.ts';
import { wholeNumber } from '../sales.ts';
import { sampleValues } from './custom-values.ts';

/** Every third invoice has an offer like it. */
const STEP = 3;
/** For how many days an estimate holds. */
const DAYS = 30;

/** What an invoice has that no estimate has. */
const OF_INVOICES = [
  ...['invoice_number', 'duedate', 'cancel_overdue_reminders', 'allowed_payment_modes'],
  ...['recurring', 'repeat_every_custom', 'repeat_type_custom', 'cycles', 'is_recurring_from'],
  ...['total_paid', 'total_left_to_pay', 'show_shipping_on_invoice'],
];

/** Offers of what the company also bills. About half of them have led to such an invoice. */
export function pastEstimates(crm: Installation, dice: Dice): Row[] {
  const customValues = sampleValues(crm, 'estimate', dice);
  // Invoices that a recurring one brought forth and those with 20 lines or more drop out first;
  // the step of three then counts among the remaining ones.
  const invoices = crm
    .rows('invoices')
    .filter((invoice) => !invoice['is_recurring_from'] && invoice['items'].length < 20)
    .filter((_, index) => index % STEP === 0);
  const rows = invoices.map((invoice) => {
    const isBilled = invoice['sent'] === '1' && dice.chance(0.5);
    // An offer comes before its invoice: if that is 40 days old and the draw is 7, the estimate is
    // 47 days old. One without an invoice is up to 60 days old.
    const age = isBilled ? daysSince(invoice['date']) + dice.between(2, 20) : dice.between(0, 60);
    const status = isBilled ? ACCEPTED : statusAfter(age, dice);
    // This copy is shallow, so the estimate holds the same items array as its invoice; changing a
    // line in place would change both.
    const shared = Object.entries(invoice).filter(([field]) => !OF_INVOICES.includes(field));
    return {
      ...Object.fromEntries(shared),
      prefix: crm.settings['estimate_prefix'],
      date: day(-age),
      datecreated: `${day(-age)} 10:15:00`,
      expirydate: dice.chance(0.9) ? day(DAYS - age) : null,
      status,
      sent: status === DRAFT ? '0' : '1',
      reference_no: dice.chance(0.3) ? `RFQ-${dice.between(1000, 9999)}` : '',
      invoiceid: isBilled ? invoice['id'] : null,
      clientnote: crm.settings['predefined_clientnote_estimate'],
      terms: crm.settings['predefined_terms_estimate'],
      show_shipping_on_estimate: invoice['show_shipping_on_invoice'],
      custom_fields: customValues(),
    } as Row;
  });
  rows.sort((a, b) => daysSince(b['date']) - daysSince(a['date']));
  return rows.map((row, index) => {
    // The id and number copied from the invoice are replaced here, before wholeNumber() reads the
    // row.
    const numbered = { ...row, id: String(index + 1), number: String(index + 1).padStart(6, '0') };
    return { ...numbered, ...wholeNumber('estimates', numbered) };
  });
}

/**
 * EXPIRED and SENT stand twice to be drawn more often. At an age of exactly 30 days the estimate
 * runs out today and still counts as open.
 */
const statusAfter = (age: number, dice: Dice): string =>
  dice.pick(age > DAYS ? [EXPIRED, EXPIRED, DECLINED, ACCEPTED] : [DRAFT, SENT, SENT, ACCEPTED]);
