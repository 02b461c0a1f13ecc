/*
 * Checks the small rules around leads: how a call's length is written, which ink suits a colour,
 * what a lead's pill says, and which tabs its screen has in which order. The first three call
 * plain functions with tables of cases. The tabs need the injector, with settings that the tests
 * send themselves.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { type CrmSettings, SettingsHelper } from '../core/settings-helper';
import { formatDuration } from './call-logs/call-log';
import { inkOn, pillOf } from './lead-status';
import { LeadTabsService } from './lead-tabs.service';

// Lengths are in minutes, as text or number: 3.05 is 183 seconds, so 3:03. 1.995 is 119.7 seconds
// and has to be rounded before it is split, or it would read 1:60.
it.each([
  ['1.5', '1:30'],
  [0.25, '0:15'],
  ['3.05', '3:03'],
  [12, '12:00'],
  ['1.995', '2:00'],
  [undefined, ''],
])('a call of %s minutes lasts %s', (length, shown) => {
  expect(formatDuration(length)).toBe(shown);
});

// The first colour lies just under the limit of 128, with a brightness of 127.916. Null gives NaN,
// which is not at least 128, hence white.
it.each([
  ['#03a9f4', 'white'],
  ['#ff6f00', 'black'],
  [null, 'white'],
])('on %s one writes in %s', (color, ink) => {
  expect(inkOn(color)).toBe(ink);
});

const lead = { id: 1, name: 'Ada', color: '#ff6f00', status_name: 'New' };

// Only the fields named in a case are compared; the rest of the pill may be anything.
it.each([
  ['its status', lead, { text: 'New', border: '#ff6f00' }],
  ['lost before junk', { ...lead, lost: '1', junk: '1' }, { text: 'Lost', ink: 'black' }],
  ['junk', { ...lead, lost: '0', junk: 1 }, { text: 'Junk', ink: 'black' }],
  ['no ground without a status', { ...lead, status_name: '' }, { text: '', ground: null }],
  ['lost without a status', { ...lead, lost: '1', status_name: null }, { text: 'Lost', ink: null }],
])("a lead's label shows %s", (_, shown, pill) => {
  expect(pillOf(shown)).toMatchObject(pill);
});

describe('the tabs of a lead', () => {
  const settings = new BehaviorSubject<CrmSettings | null>(null);
  const activated = (activated: unknown) =>
    settings.next({ get_activated: { ai_lead_manager: { activated } } } as CrmSettings);
  const ids = () => tabs.getTabs().map(({ id }) => id);
  let tabs: LeadTabsService;

  beforeEach(() => {
    // The subject outlives each test and gives its last value to whoever subscribes. Without this,
    // the service could start with the settings of the test before.
    settings.next(null);
    TestBed.configureTestingModule({
      providers: [{ provide: SettingsHelper, useValue: { settings } }],
    });
    tabs = TestBed.inject(LeadTabsService);
  });

  it('gain the calls once the CRM says that somebody makes them, and keep them', () => {
    activated(0);
    expect(ids()).not.toContain('call_logs');
    // The second activation changes the tab that is there instead of adding another, and the 0 at
    // the end doesn't take it away. It shares order 5 with the reminders and comes after them
    // because the sort is stable.
    for (const each of ['1', 1, 0]) activated(each);
    expect(ids().slice(-4)).toEqual(['reminders', 'call_logs', 'notes', 'activity_logs']);
  });

  it('stand in their order, and those without one at the end', () => {
    tabs.registerTab({ id: 'map', label: 'notes' });
    // An order of 0 counts as none, so this tab lands at the end with 'map', in the order in which
    // they were registered.
    tabs.registerTab({ id: 'car', label: 'notes', order: 0 });
    tabs.registerTab({ id: 'notes', order: 998 });
    // Given without an order, it keeps the 1 it had and only its label changes.
    tabs.registerTab({ id: 'lead', label: 'name' });
    expect(ids().slice(-3)).toEqual(['notes', 'map', 'car']);
    expect(tabs.getTabs()[0]).toMatchObject({ id: 'lead', label: 'name', order: 1 });
    tabs.unregisterTab('map');
    expect(ids()).not.toContain('map');
  });
});
