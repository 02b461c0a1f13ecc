/*
 * Renders the preview of an invoice and compares the rows of its totals, label and amount run
 * together, with the expected ones. The cases cover which rows appear, in which order, and how
 * amounts are written in the invoice's own currency format.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import english from '../../assets/i18n/en.json';
import { SettingsHelper } from '../core/settings-helper';
import type { Invoice } from './invoice';
import { InvoicePreviewComponent } from './invoice-preview';

/**
 * The base of the cases: nothing discounted and nothing paid. Each case overrides only the figures
 * it is about.
 */
const PLAIN = {
  subtotal: '100.00',
  discount_total: '0.00',
  adjustment: 0,
  total: '100.00',
  total_left_to_pay: '100.00',
};

// With credits alone, 136.85 - 106.84 - 30.01 needn't come out as exactly 0 in binary fractions,
// so that case guards the rounding that keeps a row for payments away. In the last one, 100 - 40 -
// 10 leaves 50 paid.
it.each<[string, Partial<Invoice>, string[]]>([
  ['nothing beyond its lines', PLAIN, ['Total:$100.00', 'Amount Due:$100.00']],
  [
    'an amount due that nobody knows',
    { ...PLAIN, total_left_to_pay: null },
    ['Total:$100.00', 'Amount Due:$0.00'],
  ],
  [
    'a percentage with decimals',
    { ...PLAIN, discount_percent: '12.75', discount_total: '12.75' },
    ['Discount(12%):-$12.75', 'Total:$100.00', 'Amount Due:$100.00'],
  ],
  [
    'a discount in money and an adjustment',
    { ...PLAIN, discount_percent: 0, discount_total: 5, adjustment: '-2.00' },
    ['Discount:-$5.00', 'Adjustment:-$2.00', 'Total:$100.00', 'Amount Due:$100.00'],
  ],
  [
    'credits and no payment',
    { ...PLAIN, total: '136.85', total_left_to_pay: '106.84', credits_applied: '30.01' },
    ['Total:$136.85', 'Applied Credits:- $30.01', 'Amount Due:$106.84'],
  ],
  [
    'a tax, a payment and credits, in a currency of its own',
    {
      ...PLAIN,
      symbol: '€',
      decimal_separator: ',',
      placement: 'after',
      taxes: [{ taxname: 'VAT', taxrate: '19', total_tax: '19.00' }],
      total_left_to_pay: '40.00',
      credits_applied: '10.00',
    },
    [
      'VAT (19.00%)19,00€',
      'Total:100,00€',
      'Total Paid:-50,00€',
      'Applied Credits:- 10,00€',
      'Amount Due:40,00€',
    ],
  ],
])('shows the figures of an invoice with %s', (_, invoice, figures) => {
  // Credits get a row of their own only with this setting on, so the cases with credits depend on
  // it.
  const settings = { sales: { invoices: { show_credits_applied_on_invoice: '1' } } };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: SettingsHelper, useValue: { current: () => settings, formats: () => settings } },
    ],
  });
  const texts = TestBed.inject(TranslateService);
  texts.setTranslation('en', english);
  texts.use('en');

  const preview = TestBed.createComponent(InvoicePreviewComponent);
  preview.componentRef.setInput('invoice', invoice);
  preview.detectChanges();
  const rows = preview.nativeElement.querySelectorAll('app-document-totals dl > div');
  // The first row of the totals is cut off before the comparison, so no case checks it.
  expect(Array.from(rows, ({ textContent }) => textContent.trim()).slice(1)).toEqual(figures);
});
