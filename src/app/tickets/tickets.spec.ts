/*
 * Checks which copy addresses are taken, how a ticket's contact is named, and what a new ticket or
 * a reply sends. The first two call plain functions. The last runs the real service against
 * Angular's HTTP testing backend, where `bodyOf` subscribes, answers the request and gives back
 * its body.
 */
import { FormControl } from '@angular/forms';
import { TestBed } from '@angular/core/testing';
import { bodyOf, requestProviders } from '../../testing/requests';
import { emails } from './addresses';
import { contactOf } from './ticket';
import { TicketApiService } from './ticket-api.service';

// `emails` works as a validator, so null means that the value is fine. A blank alone doesn't part
// two addresses, and a comma at the end asks for one more.
it.each([
  ['', true],
  [null, true],
  ['a@b.example', true],
  ['a@b.example, c@d.example,e@f.example', true],
  ['ada@müller.example', true],
  ['a@b.example c@d.example', false],
  ['a@b.example,', false],
  ['a@b.example, nobody', false],
])('takes %j for copies: %s', (value, isTaken) => {
  expect(emails(new FormControl(value)) === null).toBe(isTaken);
});

// `heard` is laid over a list row of Ada Quill. In the last case her `firstname` and `lastname`
// are still there, but the contactid '0' decides first.
it.each([
  ['of a row', {}, 'Ada Quill'],
  [
    'of a row that heard of another contact',
    { user_firstname: 'Ben', user_lastname: 'Oak' },
    'Ben Oak',
  ],
  [
    'of a row that heard of none',
    { contactid: '0', user_firstname: null, user_lastname: null },
    '',
  ],
])('names the contact %s', (_, heard, name) => {
  const row = { ticketid: 1, subject: '', contactid: '7', firstname: 'Ada', lastname: 'Quill' };
  expect(contactOf({ ...row, ...heard })).toBe(name);
});

describe('what is sent', () => {
  const file = (name: string) => new File(['x'], name);
  let api: TicketApiService;

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: requestProviders });
    api = TestBed.inject(TicketApiService);
  });

  // The custom fields go first although they stand late in the ticket. `userid` and `assigned`
  // drop out as undefined and null, while the empty `service` stays.
  it('holds what was given, custom fields first and files with their places', async () => {
    const ticket = {
      subject: 'Late',
      contactid: '7',
      userid: undefined,
      assigned: null,
      service: '',
      custom_fields: { tickets: { 12: { 0: 'A', 1: false } } },
      attachments: [file('a.png'), file('b.png')],
    };
    const sent = [
      'custom_fields[tickets][12][0]=A',
      'custom_fields[tickets][12][1]=false',
      'subject=Late',
      'contactid=7',
      'service=',
      'attachments[0]=[object File]',
      'attachments[1]=[object File]',
    ];
    // A file turns into `[object File]` when it is joined to its name, so this compares the names
    // and places of files, not their content.
    expect(await bodyOf(api.store(ticket))).toEqual(sent);
    // A second try sends the same.
    expect(await bodyOf(api.store(ticket))).toEqual(sent);
  });

  it('leaves out an address that a reply never had, but not one that was emptied', async () => {
    const reply = { message: '', email: null, cc: '', attachments: [] };
    expect(await bodyOf(api.addReply(3, reply))).toEqual(['message=', 'cc=']);
  });
});
