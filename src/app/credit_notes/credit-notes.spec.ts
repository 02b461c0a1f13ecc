/*
 * Pins down what CreditNoteApiService sends for new, changed and applied credit notes, and how it
 * reads refusals. The refund limit and the status lookup are checked apart from it, as they need
 * no injected service.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { HttpTestingController } from '@angular/common/http/testing';
import { bodyOf, requestProviders } from '../../testing/requests';
import type { DocumentValues } from '../sales/line';
import { refundable } from './credit-note';
import { CreditNoteApiService } from './credit-note-api.service';
import { CreditNoteStatuses } from './credit-note-statuses';

describe('what the server gets', () => {
  let api: CreditNoteApiService;
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: requestProviders });
    api = TestBed.inject(CreditNoteApiService);
  });

  // One line with two taxes of the same name, which only the rate tells apart. Its id is in
  // removed_items as well, so the tests show what becomes of both.
  const VALUES = {
    clientid: '3',
    project_id: '',
    number: '000012',
    custom_fields: { credit_note: { 41: 'R-7' } },
    removed_items: ['8'],
    lines: [
      {
        id: '8',
        description: 'Lamp',
        long_description: '',
        qty: 2,
        rate: '10.50',
        unit: '',
        taxrate: [
          { name: 'VAT', taxrate: '7.00' },
          { name: 'VAT', taxrate: '19.00' },
        ],
      },
    ],
  } as DocumentValues;

  // The order counts here, as toEqual compares the whole list. The line's id and removed_items
  // don't appear among the entries.
  it('names the project of a new credit note even if there is none', async () => {
    expect(await bodyOf(api.store(VALUES))).toEqual([
      'custom_fields[credit_note][41]=R-7',
      'clientid=3',
      'project_id=',
      'number=000012',
      'newitems[0][taxname][]=VAT|7.00',
      'newitems[0][taxname][]=VAT|19.00',
      'newitems[0][order]=0',
      'newitems[0][description]=Lamp',
      'newitems[0][long_description]=',
      'newitems[0][qty]=2',
      'newitems[0][rate]=10.50',
      'newitems[0][unit]=',
    ]);
  });

  it('replaces all lines of a changed one', async () => {
    expect(await bodyOf(api.update('5', VALUES))).toMatchObject({
      project_id: null,
      removed_items: ['8'],
      items: [],
      newitems: [{ id: '8', order: '0', taxname: ['VAT|7.00', 'VAT|19.00'] }],
    });
  });

  it('says for every invoice how much it gets', async () => {
    expect(await bodyOf(api.apply_credits_to_invoices('5', { 12: 0.5, 30: 0 }))).toEqual([
      'amount[12]=0.5',
      'amount[30]=0',
    ]);
  });

  // A message wins over an error, and an answer of null leaves the message undefined.
  it.each([
    [{ status: false, error: 'Used already' }, 'Used already'],
    [{ status: false, message: 'Not yours', error: 'x' }, 'Not yours'],
    [null, undefined],
  ])('reads the refusal %j', async (answer, message) => {
    // firstValueFrom subscribes at once, so the request is out before expectOne looks for it.
    // Awaiting it here would never end, as the answer is only flushed below.
    const marked = firstValueFrom(api.markAs(3, '5'));
    TestBed.inject(HttpTestingController)
      .expectOne('/vandrix/v1/credit_notes/mark_credit_note_status/3/5')
      .flush(answer);
    expect(await marked).toMatchObject({ message });
  });
});

// As binary fractions, 0.01 + 0.06 falls just short of 0.07, so the last case fails without the
// rounding.
it.each([
  ['2.22', undefined, 2.22],
  ['10.00', '40.00', 50],
  ['0.01', '0.06', 0.07],
])('of %j left, with %j paid back before, that much can be paid back', (left, amount, most) => {
  const refund = amount === undefined ? undefined : { amount };
  expect(refundable({ remaining_credits: left }, refund)).toBe(most);
});

// An id is found as text or as a number, and undefined gets the fallback.
it.each([
  ['2', 'credit_note_status_closed'],
  [3, 'credit_note_status_void'],
  [undefined, '[Status Not Found]'],
])('knows the status %j as %s', (status, name) => {
  expect(CreditNoteStatuses.get_status_by_id(status).name).toBe(name);
});
