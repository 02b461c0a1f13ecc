/*
 * Tests how an editor guards what is written in it and what others have changed in the record. The
 * first two tests steer when the settings and the record arrive, through fake timers and subjects
 * that answer on demand. The others open a stored record with edit(), let a later reading bring a
 * different one, and count how often the update is sent.
 */
import { ElementRef, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { type Observable, of, Subject, throwError } from 'rxjs';
import { requestProviders } from '../../../testing/requests';
import { SettingsHelper } from '../../core/settings-helper';
import { TavToastService } from '../../core/toast.service';
import { Network } from '../../phone/network';
import { Editing } from './editing';
import type { Kind } from '../kind';

interface Task {
  id: number;
  name: string;
}

const KIND = { name: 'task', key: 'id' } as Kind<Task>;

/**
 * Has to run before an Editing is created, as that injects these services. The subject it returns
 * plays the network's changes, and settled decides whether the date format is known.
 */
function workWith(settled: () => Promise<boolean>): Subject<boolean> {
  const changes = new Subject<boolean>();
  TestBed.configureTestingModule({
    providers: [
      ...requestProviders,
      { provide: ElementRef, useValue: new ElementRef(document.body) },
      provideTranslateService(),
      { provide: TavToastService, useValue: { show: () => undefined } },
      { provide: Network, useValue: { changes, isConnected: async () => false } },
      { provide: SettingsHelper, useValue: { settled } },
    ],
  });
  return changes;
}

it('can be saved once the server tells how it writes dates, and keeps what is written until then', async () => {
  vi.useFakeTimers();
  let isWell = false;
  workWith(async () => isWell);
  const form = new FormGroup({ name: new FormControl('') });
  const get = vi.fn(() => of({ id: 7 } as Task));
  const api = { get, store: () => of({}), update: () => of({}) };
  const options = { kind: KIND, api, form, id: signal(7), valuesOf: () => ({}) };
  const editing = TestBed.runInInjectionContext(() => new Editing(options));
  TestBed.tick();
  form.setValue({ name: 'written' });
  // Outlasts three waits of PATIENCE, 5000 ms each, with the date format still unknown after every
  // one.
  await vi.advanceTimersByTimeAsync(16_000);
  expect(editing.isReady()).toBe(false);
  // The record isn't read again during the wait; only the settings are asked.
  expect(get).toHaveBeenCalledTimes(1);
  isWell = true;
  // Long enough for one more wait to end. The settings now answer, so the editor begins anew and
  // becomes ready.
  await vi.advanceTimersByTimeAsync(6000);
  expect(editing.isReady()).toBe(true);
  expect(form.value).toEqual({ name: 'written' });
  vi.useRealTimers();
});

it('keeps what is written, though the network has changed while the record was on its way', async () => {
  const changes = workWith(async () => true);
  // Lets the promises that follow an answer run to their end.
  const settle = () => new Promise((done) => setTimeout(done));
  const answers: Subject<Task>[] = [];
  const read = () => {
    // Each reading gets a subject of its own, so the test can answer them out of order.
    answers.push(new Subject());
    return answers.at(-1)!;
  };
  const form = new FormGroup({ name: new FormControl('') });
  const editing = TestBed.runInInjectionContext(
    () =>
      new Editing({
        kind: KIND,
        api: { get: read, store: () => of({}), update: () => of({}) },
        form,
        id: signal(7),
        valuesOf: ({ name }) => ({ name }),
      }),
  );
  TestBed.tick();
  // The editor isn't ready yet, so this starts a second reading while the first is still open.
  changes.next(true);
  const [first, second] = answers;
  second!.next({ id: 7, name: 'stored' });
  await settle();
  expect(editing.isReady()).toBe(true);
  form.setValue({ name: 'written' });
  // The late answer belongs to turn 1 while the editor is at turn 2, so it is dropped. Otherwise
  // "stored" would replace "written".
  first!.next({ id: 7, name: 'stored' });
  await settle();
  expect(form.value).toEqual({ name: 'written' });
});

/**
 * The form has a control for the name only; discount and custom fields are compared because
 * BESIDE_FIELDS lists them.
 */
const STORED = { id: 7, name: 'stored', discount_percent: '10.00', customfields: [] };

/** An editor in which the record stands. One for documents reads it once more before each save. */
async function edit(isDocument: boolean) {
  workWith(async () => true);
  const get = vi.fn(() => of<Task>(STORED));
  const update = vi.fn((): Observable<object> => of({}));
  const options = {
    kind: KIND,
    api: { get, store: update, update },
    form: new FormGroup({ name: new FormControl('') }),
    id: signal(7),
    valuesOf: ({ name }: Task) => ({ name }),
    replaces: isDocument ? () => undefined : undefined,
  };
  const editing = TestBed.runInInjectionContext(() => new Editing(options));
  TestBed.tick();
  await vi.waitUntil(() => editing.isReady());
  return { editing, get, update };
}

it.each([
  ['a field', { name: 'theirs' }],
  ["a document's discount", { discount_percent: '50.00' }],
  ['the currency alone', { currency: '2' }],
  ['a custom field', { customfields: [{ label: 'Room', value: '12' }] }],
])('replaces what a colleague has changed in %s only when asked twice', async (_, change) => {
  const { editing, get, update } = await edit(true);
  get.mockReturnValue(of({ ...STORED, ...change }));
  // The reading before the save differs from the record the form took, so the save is turned down.
  // That reading becomes the new basis for comparison.
  await editing.save();
  expect(update).not.toHaveBeenCalled();
  // The record now equals the one read last, so the update goes out.
  await editing.save();
  expect(update).toHaveBeenCalledTimes(1);
});

it.each([
  ['was refused', of({ status: false }), 'before'],
  ['got lost', throwError(() => 'No answer'), 'after'],
])(
  'asks before it replaces what a colleague has changed, also when a save %s',
  async (_, failure, time) => {
    // Only the clock is faked; real timers keep running, which waitUntil in edit() needs.
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const { editing, get, update } = await edit(false);
    const change = () => get.mockReturnValue(of({ ...STORED, name: 'theirs' }));
    update.mockReturnValueOnce(failure);
    // A refusal leaves the known record as it was. A lost answer makes the editor read the record
    // again, so there the colleague's change has to come later, or it would be taken for the
    // user's own.
    if (time === 'before') change();
    await editing.save();
    if (time === 'after') change();
    // Makes the last reading too old to rely on, so the next save reads the record first and finds
    // the other name.
    vi.setSystemTime(Date.now() + 60_000);
    await editing.save();
    expect(update).toHaveBeenCalledTimes(1);
    // The reading of the save before is recent and already known, so this one is sent without
    // asking.
    await editing.save();
    expect(update).toHaveBeenCalledTimes(2);
  },
);
