/*
 * Checks the sums of sales documents from the lines to the texts that are sent. Each row of the
 * table goes through totalsOf and sentTotals, and the result then has to pass the balance check of
 * the demo CRM as well. A second test looks at how taxes are grouped and sorted.
 */
import { balance } from '../../../demo-crm/documents.ts';
import { emptyLine, type Line, type LineTax } from './line';
import { type Discount, sentTotals, totalsOf } from './totals';

/**
 * One rate is a text and the other a number, since both have to be read alike.
 */
const VAT: LineTax = { name: 'VAT', taxrate: '10' };
const ECO: LineTax = { name: 'Eco', taxrate: 5 };

/**
 * The empty line comes first, so that the given values overwrite its own.
 */
const line = (rate: Line['rate'], qty: Line['qty'], ...taxrate: LineTax[]): Line => ({
  ...emptyLine(),
  rate,
  qty,
  taxrate,
});

/**
 * With an empty type nothing is taken off, whatever the value: percent('', 10) leaves the total of
 * TWO at 277.50.
 */
const percent = (type: Discount['type'], value: unknown): Discount => ({
  type,
  kind: 'discount-type-percent',
  value,
});
const fixed = (type: Discount['type'], value: unknown): Discount => ({
  type,
  kind: 'discount-type-fixed',
  value,
});

/**
 * 100 × 2 + 50 × 1 = 250 before tax. VAT adds 25 and Eco, on the second line alone, 2.50, which
 * makes 277.50.
 */
const TWO = [line(100, 2, VAT), line('50.00', '1', VAT, ECO)];

describe('the totals of a sales document', () => {
  it.each<[string, Line[], Discount, unknown, object]>([
    ['no line', [], percent('', 0), 0, { subtotal: '0.00', total: '0.00' }],
    ['two taxes', TWO, percent('', 10), 0, { subtotal: '250.00', total: '277.50' }],
    [
      '10 % before tax',
      TWO,
      percent('before_tax', 10),
      0,
      { total: '252.50', discount_total: '25.00' },
    ],
    [
      '10 % after tax',
      TWO,
      percent('after_tax', '10.00'),
      0,
      { total: '249.75', discount_total: '27.75' },
    ],
    ['20 off', TWO, fixed('before_tax', 20), 0, { total: '257.50', discount_percent: '' }],
    ['20 off after tax', TWO, fixed('after_tax', 20), '', { total: '257.50' }],
    ['everything off', [line(0.45, 1)], percent('before_tax', 100), 0, { total: '0.00' }],
    ['an adjustment', TWO, fixed('after_tax', 20), '-5', { total: '252.50' }],
    ['a half in two binary digits', [line(0.125, 1)], percent('', 0), 0, { total: '0.13' }],
    ['a half that binary falls short of', [line(1.005, 1)], percent('', 0), 0, { total: '1.00' }],
    [
      'a negative rate',
      [line(100, 1, VAT), line(-40, 1, VAT)],
      percent('', 0),
      0,
      { total: '66.00' },
    ],
    ['an empty quantity', [line(100, null, VAT)], percent('', 0), 0, { total: '0.00' }],
    ['only a fixed discount', [], fixed('before_tax', 20), 5, { total: '-15.00' }],
    [
      '200 lines',
      Array.from({ length: 200 }, () => line(0.1, 3, VAT)),
      percent('', 0),
      0,
      { subtotal: '60.00', total: '66.00' },
    ],
  ])('with %s', (_, lines, discount, adjustment, expected) => {
    const sent = sentTotals(totalsOf(lines, discount, adjustment), discount);
    // Only the figures that a row names are compared here.
    expect(sent).toMatchObject(expected);
    // A CRM does its own sums, and takes in no document whose figures differ by a cent.
    balance({ ...sent, items: lines, discount_type: discount.type, adjustment });
  });

  it('lists taxes by name and rate, one row for each', () => {
    // The same name at another rate has to get a row of its own, not be added to the 10 % one.
    const dearer = { name: 'VAT', taxrate: 12 };
    const numbered = { name: 7, taxrate: 7 };
    const { taxes } = totalsOf([...TWO, line(100, 1, dearer, numbered)], percent('', 0), 0);
    // Names are sorted as texts, so the number 7 comes before "Eco"; the two VAT rows follow by
    // rate, 10 before 12.
    expect(taxes).toEqual([
      { name: 7, taxrate: 7, subTotal: 7 },
      { name: 'Eco', taxrate: 5, subTotal: 2.5 },
      { name: 'VAT', taxrate: '10', subTotal: 25 },
      { name: 'VAT', taxrate: 12, subTotal: 12 },
    ]);
  });
});
