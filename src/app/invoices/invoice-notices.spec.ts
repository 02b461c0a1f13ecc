/*
 * Renders the notices for invoices at different points of their recurrence and compares the text
 * of the boxes with what is expected, in order. The texts come from the real English file, so a
 * change of wording there can fail these cases.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import english from '../../assets/i18n/en.json';
import { SettingsHelper } from '../core/settings-helper';
import type { Invoice } from './invoice';
import { InvoiceNotices } from './invoice-notices';

/**
 * Recurs every three months, which takes 2026-01-15 to 2026-04-15.
 */
const RECURRING = { date: '2026-01-15', recurring: '3', show_recurring_invoice_info: 1 };

// What remains is cycles less total_cycles: 5 - 2 gives 3, and 5 - 5 gives 0, which drops the next
// date too.
it.each<[string, object, string[]]>([
  ['never recurs', { recurring: '0', recurring_invoice: [] }, []],
  [
    'recurs without end',
    { ...RECURRING, recurring_invoice: { cycles: '0', total_cycles: '2' } },
    ['Cycles RemainingInfinity', 'Next Invoice Date2026-04-15'],
  ],
  [
    'recurs three more times',
    { ...RECURRING, recurring_invoice: { cycles: '5', total_cycles: '2' } },
    ['Cycles Remaining3', 'Next Invoice Date2026-04-15'],
  ],
  [
    'has recurred for the last time',
    {
      ...RECURRING,
      is_recurring_from: null,
      recurring_invoice: { cycles: '5', total_cycles: '5' },
    },
    ['This recurring invoice has ended.'],
  ],
])('says of an invoice that %s what is to come', (_, invoice, notices) => {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: SettingsHelper, useValue: { formats: () => undefined } },
    ],
  });
  const texts = TestBed.inject(TranslateService);
  texts.setTranslation('en', english);
  texts.use('en');

  const shown = TestBed.createComponent(InvoiceNotices);
  shown.componentRef.setInput('invoice', invoice as Invoice);
  shown.detectChanges();
  // Label and value follow each other without a space in textContent, hence 'Cycles Remaining3'.
  const boxes = shown.nativeElement.querySelectorAll('.notice');
  expect(Array.from(boxes, ({ textContent }) => textContent.trim())).toEqual(notices);
});
