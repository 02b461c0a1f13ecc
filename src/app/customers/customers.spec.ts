/*
 * Pins down what the customer and contact services put into their request bodies, which filter
 * choices count as filtering, and which letter stands for a customer. The body tests store or
 * update through the injected services and compare what bodyOf gives back, order included where it
 * is a list. The filter and letter tests call plain functions and need no injection.
 */
import { TestBed } from '@angular/core/testing';
import { bodyOf, requestProviders } from '../../testing/requests';
import { ContactApiService, type ContactForm } from './contact-api.service';
import { avatarLetter } from './customer';
import { CustomerApiService } from './customer-api.service';
import { CUSTOMER_FILTERS } from './customer-filters';

describe('what the server is sent', () => {
  beforeEach(() => TestBed.configureTestingModule({ providers: requestProviders }));

  // A row's values are laid over an empty groups_in, so the first row shows that an empty string
  // sends no group at all, whereas null is sent as an empty value. In the long row, field 3 keeps
  // A and C because option 1 is false, and fields 4 and 6 vanish because nothing in them is set.
  it.each([
    ['no group', {}, []],
    ['groups', { groups_in: ['2', 5] }, ['groups_in[]=2', 'groups_in[]=5']],
    ['an unticked box', { show_primary_contact: false }, ['show_primary_contact=false']],
    ['nothing', { vat: null }, ['vat=']],
    [
      'custom fields, of which only ticked options count, before the rest',
      {
        company: 'Acme',
        custom_fields: {
          customers: {
            3: { 0: 'A', 1: false, 2: 'C' },
            4: { 0: false },
            5: 'x',
            6: null,
            7: ['B'],
          },
        },
      },
      [
        'custom_fields[customers][3][]=A',
        'custom_fields[customers][3][]=C',
        'custom_fields[customers][5]=x',
        'custom_fields[customers][7][]=B',
        'company=Acme',
      ],
    ],
  ])('of a new customer: %s', async (_, value, parts) => {
    expect(
      await bodyOf(TestBed.inject(CustomerApiService).store({ groups_in: '', ...value })),
    ).toEqual(parts);
  });

  const contact = {
    permissions: { 1: false, 2: 2, 3: false, 4: false, 5: true, 6: false },
    custom_fields: { contacts: { 7: { 0: 'A', 1: false } } },
    customer_id: '12',
    firstname: 'Ann',
    is_primary: null,
    donotsendwelcomeemail: true,
    invoice_emails: 'invoice_emails',
    ticket_emails: 0,
    task_emails: false,
    contract_emails: 1,
  } satisfies ContactForm & Record<string, unknown>;

  it('of a new contact: permissions by their id, and no notification that is off', async () => {
    // Both contact tests use the same object, so store must leave it alone. The copy is needed
    // because comparing the object with itself would prove nothing.
    const before = structuredClone(contact);
    // Permissions 2 and 5 have truthy values, so their keys are sent. Unlike a customer's, a
    // contact's unticked custom option goes out as false under its index.
    expect(await bodyOf(TestBed.inject(ContactApiService).store(contact))).toEqual([
      'permissions[]=2',
      'permissions[]=5',
      'custom_fields[contacts][7][0]=A',
      'custom_fields[contacts][7][1]=false',
      'customer_id=12',
      'firstname=Ann',
      'is_primary=',
      'donotsendwelcomeemail=true',
      'invoice_emails=invoice_emails',
      'contract_emails=1',
    ]);
    expect(contact).toEqual(before);
  });

  it('of a changed contact: neither its customer nor a welcome', async () => {
    // The update is an object rather than a list of parts, so is_primary stays null here instead
    // of becoming empty text.
    expect(await bodyOf(TestBed.inject(ContactApiService).update('3', contact))).toEqual({
      permissions: ['2', '5'],
      custom_fields: { contacts: { 7: { 0: 'A', 1: false } } },
      firstname: 'Ann',
      is_primary: null,
      invoice_emails: 'invoice_emails',
      contract_emails: 1,
    });
  });
});

// The last column is the active value that is sent. Inactive, '0', counts as a filter, while
// 'all', null and empty groups do not.
it.each([
  [{ active: 'all' }, false, undefined],
  [{ active: null }, false, undefined],
  [{ active: '0' }, true, '0'],
  [{ active: 'all', groups_in: [] }, false, undefined],
  [{ active: 'all', invoice_statuses: [1, 4] }, true, undefined],
  [{ active: 'all', groups_in: null }, false, undefined],
])('the choice %o filters: %s', (choice, isFiltered, active) => {
  expect(CUSTOMER_FILTERS.isOn!(choice)).toBe(isFiltered);
  expect(CUSTOMER_FILTERS.sent!(choice)).not.toHaveProperty('active', 'all');
  expect((CUSTOMER_FILTERS.sent!(choice) as { active?: string }).active).toBe(active);
});

// A blank company falls back to the address, and with neither the letter is A. The cast lets a
// number through the type check, as 1887 has to give 1.
it.each([
  ['  acme', 'b@acme.test', 'A'],
  ['', 'bea@acme.test', 'B'],
  ['  ', null, 'A'],
  ['éclair', null, 'É'],
  [1887 as unknown as string, null, '1'],
])('a customer called "%s" with the address %s shows %s', (company, email, letter) => {
  expect(avatarLetter({ company, email })).toBe(letter);
});
