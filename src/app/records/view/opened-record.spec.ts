/*
 * Tests when an opened record is veiled, when it is read again and what lists are told. `open`
 * builds it around a fake `get` that adds a Subject to `readings` at each call, so a test answers
 * the readings by index, in the order and at the time it wants.
 */
import { ElementRef, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { requestProviders } from '../../../testing/requests';
import { SharedService } from '../../core/events';
import { PAUSE, readTimes } from '../api/answers';
import type { Kind } from '../kind';
import { OpenedRecord } from './opened-record';
import { type ApiResult, RecordGone } from '../api/record-api.service';

interface Task {
  id: string;
  status: string;
}

const KIND = { name: 'task', key: 'id' } as Kind<Task>;
/**
 * A timeout runs after the promise callbacks that are pending, so the record's chains of awaits
 * have moved on by then. Under fake timers it would not fire by itself; those tests advance the
 * clock instead.
 */
const settle = () => new Promise((done) => setTimeout(done));

const readings: Subject<Task>[] = [];

/** A row that comes along was read just now. */
function open(record?: Task, readAt = Date.now()): OpenedRecord<Task> {
  // With 0 the row counts as read long ago, and opening it starts a reading. With the present time
  // it shows without one.
  if (record) readTimes.set(record, readAt);
  TestBed.configureTestingModule({
    providers: [
      ...requestProviders,
      provideTranslateService(),
      { provide: ElementRef, useValue: new ElementRef(document.body) },
    ],
  });
  readings.length = 0;
  const get = () => {
    readings.push(new Subject());
    return readings.at(-1)!;
  };
  const inputs = { id: signal('7'), record: signal(record) };
  const task = TestBed.runInInjectionContext(() => new OpenedRecord(KIND, { get }, inputs));
  // Runs the constructor's effect, which takes the row or begins to read. Before this, `readings`
  // is empty.
  TestBed.tick();
  return task;
}

it('changes while it is being read, once at a time, and stays veiled until all has come', async () => {
  const answer = async <A>(request: Subject<A>, value: A) => {
    request.next(value);
    request.complete();
    await settle();
  };
  const task = open({ id: '7', status: 'open' });

  void task.load();
  const change = new Subject<ApiResult>();
  const second = new Subject<ApiResult>();
  void task.act(change);
  // Dropped and not queued: one change is under way, so this request is never subscribed to.
  void task.act(second);
  expect(change.observed).toBe(true);
  expect(second.observed).toBe(false);
  // The work under way falls from two to one, as the change has no answer yet.
  await answer(readings[0]!, { id: '7', status: 'open' });
  expect(task.isLoading()).toBe(true);
  // An accepted change reads the record anew under the same veil, which is where `readings[1]`
  // comes from.
  await answer(change, { status: true });
  expect(task.isLoading()).toBe(true);
  await answer(readings[1]!, { id: '7', status: 'done' });
  expect(task.isLoading()).toBe(false);
  expect(task.record()?.status).toBe('done');
});

it('is not veiled each time that it is asked for once more, though somebody may not see it', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const task = open();
  expect(task.isLoading()).toBe(true);
  readings[0]!.error('Forbidden');
  // The failed reading has lifted the veil, and its repetition goes through `read`, which doesn't
  // lower it again.
  await vi.advanceTimersByTimeAsync(PAUSE);
  expect(readings).toHaveLength(2);
  expect(task.isLoading()).toBe(false);
});

it('is asked for once when the server says that it is gone', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const task = open();
  readings[0]!.error(new RecordGone());
  await vi.advanceTimersByTimeAsync(60_000);
  expect(readings).toHaveLength(1);
  expect(task.isMissing()).toBe(true);
});

const ROW = { id: '7', status: 'open' };
// An old row is read at opening, but after leaving it is kept and nothing is told. Without a row,
// lists are told that one was missed. A reading after a save isn't an opening one, so its answer
// is told even then.
it.each([
  ['nothing of a row that was merely looked at', ROW, 0, []],
  ['to look for themselves where no row came along', undefined, 0, ['admin:missed_task']],
  ['what was done with it', ROW, Date.now(), ['admin:get_task']],
])('tells lists %s, though it is left before the answer', async (_, row, readAt, told) => {
  const task = open(row, readAt);
  const events: string[] = [];
  TestBed.inject(SharedService).eventObservable$.subscribe(({ event }) => events.push(event));
  // Only the row read just now needs this; the other two cases began a reading when they were
  // opened.
  if (readAt) void task.readSaved();
  // Destroys the injector, as leaving the screen would, while the reading is still open.
  TestBed.resetTestingModule();
  readings[0]!.next({ id: '7', status: 'done' });
  await settle();
  expect(events).toEqual(told);
});

it('counts as read when its latest state has come, and not with an older one', async () => {
  const task = open({ id: '7', status: 'open' });
  const read = vi.fn();
  void task.read().then(read);
  // Makes the first reading out of date: its answer is ignored, and its promise ends with the
  // second one's.
  void task.read();
  readings[0]!.next({ id: '7', status: 'open' });
  await settle();
  expect(read).not.toHaveBeenCalled();
  readings[1]!.next({ id: '7', status: 'done' });
  await settle();
  expect(read).toHaveBeenCalled();
  expect(task.record()?.status).toBe('done');
});
