/*
 * Checks when DocumentLines keeps the figures a document came with and when it reckons them anew.
 * The stored total is 25.01, while the lines give 2 × 10 + 1 × 5 = 25, less 10 percent, so 22.50.
 * A total therefore tells which of the two ways was taken.
 */
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { DocumentLines, type StoredDocument } from './document-lines';
import type { Line } from './line';
import type { DiscountType } from './totals';

/** Its figures are not those of its lines: the server may have rounded in another way. */
const STORED: StoredDocument = {
  items: [
    {
      id: '1',
      description: 'A',
      long_description: 'two<br />\nlines',
      qty: '2',
      rate: '10.00',
      unit: '',
    },
    { id: '2', description: 'B', long_description: '', qty: 1, rate: 5, unit: '' },
  ],
  subtotal: '25.01',
  total: '25.01',
  discount_type: 'before_tax',
  discount_percent: '10',
  adjustment: '0.00',
};

/**
 * Each call makes a fresh pair, so no test sees another's changes. The form already holds the
 * stored discount type and adjustment before the document is taken.
 */
function opened() {
  const form = new FormGroup({
    discount_type: new FormControl<DiscountType>('before_tax', { nonNullable: true }),
    adjustment: new FormControl<number | string | null>('0.00'),
  });
  // DocumentEditor builds its lines in an injection context too; Angular's inject works only in
  // one.
  const document = TestBed.runInInjectionContext(() => new DocumentLines(form));
  document.take(STORED);
  return { form, document };
}

/** A change of what the first line says. */
const changed =
  (values: Partial<Line>) =>
  ({ document }: ReturnType<typeof opened>) =>
    document.change(0, { ...document.lines()[0]!, ...values });

describe('a stored document', () => {
  it('shows the figures that it came with while only words change', () => {
    const { document } = opened();
    const [line] = document.lines();
    expect(line!.long_description).toBe('two\nlines');
    // The quantity changes from the text '2' to the number 2. That is the same amount, so it must
    // not count as a change.
    document.change(0, { ...line!, description: 'Another word', qty: 2 });
    expect(document.totals().total).toBe(25.01);
  });

  // Worked from the lines: a quantity of 3 gives 35 less 10 percent, 31.5. Turning the percentage
  // into an amount keeps the number 10, so 25 becomes 15. Without a discount type nothing is taken
  // off, and 25 is left.
  it.each<[string, (opened_: ReturnType<typeof opened>) => void, number]>([
    ['a quantity', changed({ qty: 3 }), 31.5],
    ['a rate', changed({ rate: 20 }), 40.5],
    ['a tax', changed({ taxrate: [{ name: 'VAT', taxrate: 10 }] }), 24.5],
    ['the discount', ({ document }) => document.setDiscount(20), 20],
    [
      'a percentage to an amount',
      ({ document }) => document.changeDiscountType('discount-type-fixed'),
      15,
    ],
    ['the adjustment', ({ form }) => form.patchValue({ adjustment: 1 }), 23.5],
    ['what the discount is taken from', ({ form }) => form.patchValue({ discount_type: '' }), 25],
    [
      'the discount, while it was taken from nothing',
      ({ form, document }) => {
        // The type ends as it began, so comparing types alone would find no change. The 20 set in
        // between has to count: 25 less 20 percent is 20.
        form.patchValue({ discount_type: '' });
        document.setDiscount(20);
        form.patchValue({ discount_type: 'before_tax' });
      },
      20,
    ],
    ['a line that goes', ({ document }) => document.remove(0), 4.5],
  ])('is reckoned anew after a change of %s', (_, change, total) => {
    const both = opened();
    change(both);
    expect(both.document.totals().total).toBe(total);
  });

  it.each<[string, (document: DocumentLines) => void]>([
    ['a discount that is still being typed', (document) => document.typeDiscount('1')],
    ['the kind of discount', (document) => document.changeDiscountType('discount-type-fixed')],
  ])('has something to lose after a change of %s', (_, change) => {
    const { form, document } = opened();
    // Taking a stored document is no edit. The discount and its kind are not controls of this
    // form, so DocumentLines has to mark the form dirty itself.
    expect(form.dirty).toBe(false);
    change(document);
    expect(form.dirty).toBe(true);
  });

  it('is reckoned at once when it came without its total', () => {
    const { document } = opened();
    // One missing figure is enough: the stored subtotal of 25.01 is given up as well, and both are
    // sent as text with two decimals.
    document.take({ ...STORED, total: undefined });
    expect(document.sent()).toMatchObject({ subtotal: '25.00', total: '22.50' });
  });

  it('loses the line that is removed, and no other', () => {
    const { document } = opened();
    document.remove(0);
    expect(document.lines().map(({ description }) => description)).toEqual(['B']);
    expect(document.removed_items).toEqual(['1', '2']);
  });
});

// With both figures at zero, begin chooses a percentage and take a fixed amount. For begin, an
// amount without a percentage means fixed, but a percentage wins where both are given.
it.each([
  ['begin', '0.00', '0.00', 'discount-type-percent'],
  ['begin', '0.00', '5.00', 'discount-type-fixed'],
  ['begin', '10.00', '2.50', 'discount-type-percent'],
  ['take', '0.00', '0.00', 'discount-type-fixed'],
] as const)(
  'to %s a discount of %s percent and the amount %s chooses %s',
  (way, discount_percent, discount_total, kind) => {
    const { document } = opened();
    // The document has already taken STORED with its 10 percent, so this second reading must
    // replace the kind chosen then.
    document[way]({ ...STORED, discount_percent, discount_total });
    expect(document.kind()).toBe(kind);
  },
);
