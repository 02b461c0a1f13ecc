/*
 * Tests `RecordList` against a fake server whose requests stay open until a test answers or fails
 * them, so that answers can arrive in any order. A test usually starts a reading with `void`,
 * since awaiting it before the answer would never end, then answers and looks at the rows. Many
 * also compare the offsets that were asked for, which show whether a page was skipped or read
 * twice. The server and `renewed` are made anew for each test.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import { sendAppEvent, SharedService } from '../../core/events';
import { painted } from '../../core/first-screen';
import type { Kind } from '../kind';
import type { ListQuery, Sort } from '../api/record-api.service';
import type { OpenedRecord } from '../view/opened-record';
import { rowsWithin } from '../view/rows-within';
import { RecordList, type RecordListOptions } from './record-list';

interface Row {
  id: string;
  owner?: string;
  text?: string;
}

/**
 * The name is part of the events that the list listens to, such as `admin:get_task`; the key is
 * the field by which rows are told apart.
 */
const KIND = { name: 'task', key: 'id' } as Kind<Row>;
/**
 * `rows(20, 5)` gives the ids '20' to '24'. The default of 20 is the list's own page size, so such
 * a page counts as full, and a shorter one ends the list.
 */
const rows = (from: number, count = 20): Row[] =>
  Array.from({ length: count }, (_, index) => ({ id: String(from + index) }));

/** A server that answers when the test says so. */
class Server {
  readonly asked: { query: ListQuery; answer: Subject<Row[]> }[] = [];
  search = (query: ListQuery = {}) => {
    const answer = new Subject<Row[]>();
    this.asked.push({ query, answer });
    return answer;
  };

  get offsets() {
    return this.asked.map(({ query }) => query.offset);
  }

  /** Lets the app take the answer in. */
  async answer(found: Row[], request = this.asked.at(-1)!): Promise<void> {
    // Without a request of its own, this answers the one asked last. The test goes on only when
    // the list has worked through the answer, including a follow-up request it may have made.
    request.answer.next(found);
    request.answer.complete();
    await settle();
  }

  async fail(request = this.asked.at(-1)!): Promise<void> {
    request.answer.error('No network');
    await settle();
  }
}

/**
 * A timer fires after the promise callbacks that are already waiting. `more()` needs that: it
 * awaits the first page's reading before it asks the server.
 */
const settle = () => new Promise((done) => setTimeout(done));

describe('a list of records', () => {
  let server: Server;
  let renewed: Subject<void>;
  // The list injects services in its constructor, so it has to be made in an injection context.
  // The options come last and may replace the server or the kind.
  const listWith = (options: Partial<RecordListOptions<Row>> = {}) =>
    TestBed.runInInjectionContext(
      () => new RecordList<Row>({ api: server, kind: KIND, ...options }),
    );
  const ids = (list: RecordList<Row>) => list.rows().map(({ id }) => Number(id));

  beforeEach(() => {
    server = new Server();
    renewed = new Subject();
    TestBed.configureTestingModule({
      providers: [{ provide: AuthenticationService, useValue: { renewed } }],
    });
  });

  it('reads a page that failed again, and ends with a short one', async () => {
    const list = listWith();
    void list.reload();
    await server.answer(rows(0));
    void list.more();
    // The next page is asked for only after this; without it, `fail` would hit the first request,
    // which is complete already.
    await settle();
    await server.fail();
    expect(list.isComplete()).toBe(false);
    void list.more();
    await settle();
    await server.answer(rows(20, 5));
    expect(ids(list)).toHaveLength(25);
    expect(list.isComplete()).toBe(true);
    await list.more();
    // The failed page left the next offset at 20, so 20 is there twice. The last `more()` asked
    // nothing, the list being complete.
    expect(server.offsets).toEqual([0, 20, 20]);
  });

  it('takes a stored refusal for no rows', () => {
    const refusal = { status: false, message: 'No data were found' };
    const storedPage = () => refusal as never;
    const list = listWith({ api: { search: server.search, storedPage } });
    void list.open();
    // A stored page that is no array is passed over. No waiting is needed here, since the stored
    // page is no promise and the list goes straight on to ask the server.
    expect(list.rows()).toEqual([]);
    expect(list.isLoading()).toBe(true);
  });

  it('misses no row when a further page and a pull meet', async () => {
    const list = listWith();
    void list.reload();
    await server.answer(rows(0));
    void list.more();
    await settle();
    // Kept for later: the pull raises the list's turn, so this answer is dropped when it comes.
    // The second `more()` waits for the pull and then asks for offset 20 itself.
    const late = server.asked.at(-1)!;
    void list.reload();
    void list.more();
    await server.answer(rows(20), late);
    await server.answer(rows(0));
    await server.answer(rows(20));
    expect(ids(list)).toEqual(ids(list).toSorted((a, b) => a - b));
    expect(ids(list)).toHaveLength(40);
    expect(server.offsets).toEqual([0, 20, 0, 20]);
  });

  it('asks for the next page where it begins after rows have gone', async () => {
    const list = listWith();
    void list.reload();
    await server.answer(rows(0));
    // Ids match as number or as string. Each removal brings the next offset one nearer, from 20 to
    // 18; the one below, made while the page is under way, leaves it at 17 rather than adding a
    // page.
    list.remove(3);
    list.remove('4');
    void list.more();
    await settle();
    expect(server.offsets).toEqual([0, 18]);
    // One goes while the page is on its way: what may have slipped through is asked for again.
    list.remove(5);
    await server.answer(rows(20));
    void list.more();
    await settle();
    expect(server.offsets).toEqual([0, 18, 17]);
  });

  it('goes on to new rows after many have changed', async () => {
    const list = listWith();
    void list.reload();
    await server.answer(rows(0));
    void list.more();
    await settle();
    await server.answer(rows(20));
    // Each changed row moves the next offset back by one, from 40 to 20. The page read there holds
    // only known rows, so the list reads on at 40 by itself, without another scroll.
    for (const row of rows(0)) list.put(row);
    void list.more();
    await settle();
    await server.answer(rows(20));
    await server.answer(rows(40));
    expect(ids(list)).toHaveLength(60);
    expect(server.offsets).toEqual([0, 20, 20, 40]);
  });

  it('asks again when a row has changed or gone while the first page was on its way', async () => {
    const stored = rows(0, 3);
    const list = listWith({ api: { search: server.search, storedPage: () => stored } });
    void list.open();
    // The server is asked only once the stored rows were painted. Changes made before that would
    // not count as made during the reading, and no second one would follow.
    await painted();
    list.remove(1);
    list.change(2, { text: 'changed' });
    // This answer still has the removed row and the old text. Two changes were counted since it
    // was asked for, so it is dropped and the page is read again.
    await server.answer(stored);
    expect(list.rows()).toEqual([{ id: '0' }, { id: '2', text: 'changed' }]);
    await server.answer([{ id: '0' }, { id: '2', text: 'changed on the server' }]);
    expect(list.rows()).toEqual([{ id: '0' }, { id: '2', text: 'changed on the server' }]);
    expect(server.offsets).toEqual([0, 0]);
  });

  it('reads itself anew when a record is deleted before its first page has come', async () => {
    const list = listWith({ isTab: true });
    sendAppEvent('admin:refresh_data');
    expect(server.asked).toHaveLength(0);
    void list.reload();
    // This counts as a change while the first page is under way, so the two rows that come are not
    // shown and the page is asked for again.
    sendAppEvent('admin:refresh_data');
    await server.answer(rows(0, 2));
    expect(list.isLoading()).toBe(true);
    await server.answer(rows(1, 1));
    expect(list.isLoading()).toBe(false);
    expect(ids(list)).toEqual([1]);
  });

  it('goes on in its own order when another list of the kind was sorted anew', async () => {
    const byName = { sort_by: 'name', order: 'asc' } as const;
    const byDate = { sort_by: 'date', order: 'desc' } as const;
    const sort = signal<Sort>(byName);
    const list = listWith({ api: { search: server.search, sort } });
    void list.reload();
    await server.answer(rows(0));
    // The list keeps the sort its first page was read with, since offset 20 by date would not
    // follow on 20 rows by name. Only the reload takes up the new one.
    sort.set(byDate);
    void list.more();
    await settle();
    await server.answer(rows(20));
    void list.reload();
    expect(server.asked.map(({ query }) => query.sort)).toEqual([byName, byName, byDate]);
  });

  it('drops what an older search finds, and pages on in the new one', async () => {
    const list = listWith();
    void list.searchFor('a');
    const older = server.asked.at(-1)!;
    void list.searchFor('b');
    await server.answer(rows(100));
    // The older answer comes last on purpose: it belongs to an earlier turn and must not replace
    // the newer finds.
    await server.answer(rows(0), older);
    expect(ids(list)[0]).toBe(100);
    void list.more();
    await settle();
    expect(server.asked.at(-1)!.query).toMatchObject({ search: 'b', offset: 20 });
  });

  it('shows no finds as the whole list when that fails to come', async () => {
    const list = listWith();
    list.openSearch();
    void list.searchFor('a');
    await server.answer(rows(100, 1));
    // Closing a search empties the list before it asks, so the find is gone even though the
    // request fails. The next `more()` then reads the first page, as there is none to go on from.
    list.openSearch();
    await settle();
    await server.fail();
    expect(list.rows()).toEqual([]);
    void list.more();
    await settle();
    await server.answer(rows(0));
    expect(ids(list)).toHaveLength(20);
  });

  it('keeps its rows when a pull reads nothing, and shows what a pull reads', async () => {
    const list = listWith();
    void list.reload();
    await server.answer([{ id: '1', text: 'old' }]);
    void list.reload();
    await server.fail();
    expect(list.rows()).toEqual([{ id: '1', text: 'old' }]);
    void list.reload();
    await server.answer([{ id: '1', text: 'new' }]);
    expect(list.rows()).toEqual([{ id: '1', text: 'new' }]);
  });

  it('keeps the place of whoever has scrolled far, whichever reading fails', async () => {
    const list = listWith();
    void list.reload();
    await server.answer(rows(0));
    void list.more();
    await settle();
    await server.answer(rows(20));

    // With 40 rows shown, the first 20 are read and then the other 20 in one request. If either
    // fails, neither is taken over, and the 40 rows stay.
    void list.showSaved();
    await server.answer(rows(0));
    await server.fail();
    expect(ids(list)).toHaveLength(40);
    renewed.next();
    await server.answer(rows(1));
    await server.answer(rows(21));
    expect(ids(list)).toEqual(rows(1, 40).map(({ id }) => Number(id)));
  });

  it('knows of nothing before there is an answer', async () => {
    const list = listWith({ isTab: true });
    void list.reload();
    await server.fail();
    // A failure says nothing about whether there are rows, so the list still counts as awaited. An
    // empty answer settles it.
    expect(list.isAwaited()).toBe(true);
    renewed.next();
    await server.answer([]);
    expect(list.isAwaited()).toBe(false);
  });

  it('calls no rows lost that it has, or that come with the record around them', async () => {
    const list = listWith();
    void list.reload();
    await server.fail();
    expect(list.isLost()).toBe(true);
    void list.reload();
    await server.answer(rows(0));
    void list.reload();
    await server.fail();
    expect(list.isLost()).toBe(false);

    const opened = { record: signal(undefined), isMissing: signal(false) };
    const within = TestBed.runInInjectionContext(() =>
      rowsWithin(opened as unknown as OpenedRecord<{ rows: Row[] }>, 'rows', { key: 'id' }),
    );
    await within.reload();
    expect(within.isAwaited()).toBe(true);
    expect(within.isLost()).toBe(false);
  });

  it('gives a row to its editor as it is by now, and at once when it was just read', async () => {
    // Only the date is faked: `settle` needs real timers to go on.
    vi.useFakeTimers({ toFake: ['Date'] });
    const list = listWith({ isTab: true });
    const old = { id: '1', text: 'old' };
    void list.reload();
    await server.answer([old]);
    expect(await list.latest(old)).toBe(old);
    const askLater = () => {
      // A minute later the last reading is no longer recent, so `latest` has to ask the server
      // before it gives the row out.
      vi.setSystemTime(Date.now() + 60_000);
      return list.latest(old);
    };
    const changed = askLater();
    await server.answer([{ id: '1', text: 'new' }]);
    expect(await changed).toEqual({ id: '1', text: 'new' });
    // Two ways to nothing: a failed reading leaves the old reading time, which isn't recent
    // enough, while an empty answer is recent but no longer has the row.
    const unread = askLater();
    await server.fail();
    expect(await unread).toBeUndefined();
    const gone = askLater();
    await server.answer([]);
    expect(await gone).toBeUndefined();
    vi.useRealTimers();
  });

  it('keeps of a row that is read anew only what lists alone are sent', async () => {
    const list = listWith({ kind: { ...KIND, listedOnly: ['owner'] } });
    void list.reload();
    await server.answer([{ id: '1', owner: '7', text: 'dropped since' }]);
    // The new state has neither owner nor text. The owner is kept, as `listedOnly` names it; the
    // text is taken as dropped by the server.
    TestBed.inject(SharedService).dispatchEvent({ event: 'admin:get_task', data: { id: '1' } });
    expect(list.rows()).toEqual([{ id: '1', owner: '7' }]);
  });

  it('follows the records that screens read, and takes in only what fits', async () => {
    const hear = (data: Row) =>
      TestBed.inject(SharedService).dispatchEvent({ event: 'admin:get_task', data });
    const list = listWith({ within: () => ({ owner: 7 }), isTab: true });
    // The list hasn't been read yet, so even a record that fits is not put in; the first reading
    // will bring it.
    hear({ id: '9', owner: '7' });
    expect(ids(list)).toEqual([]);
    void list.reload();
    await server.answer([{ id: '1', owner: '7' }]);
    hear({ id: '1', owner: '7', text: 'changed' });
    hear({ id: '2', owner: '8' });
    hear({ id: '3', owner: '7' });
    // What was done elsewhere to a record makes it no newcomer.
    for (const data of [
      { id: '3', owner: '7', text: 'paid' },
      { id: '4', owner: '7' },
    ]) {
      TestBed.inject(SharedService).dispatchEvent({ event: 'admin:changed_task', data });
    }
    expect(list.rows()).toEqual([
      { id: '3', owner: '7', text: 'paid' },
      { id: '1', owner: '7', text: 'changed' },
    ]);

    // Handed on to another owner, it leaves.
    hear({ id: '1', owner: '8' });
    expect(ids(list)).toEqual([3]);

    // What a filter says to a new one, the server tells.
    void list.filterBy({ status: [1] });
    await server.answer([]);
    hear({ id: '4', owner: '7' });
    expect(ids(list)).toEqual([]);
    await server.answer([{ id: '4', owner: '7' }]);
    expect(ids(list)).toEqual([4]);

    // An empty array and null both count as no choice, so the list is whole again and takes a
    // fitting newcomer in without asking the server.
    void list.filterBy({ status: [], assigned: null });
    await server.answer([]);
    hear({ id: '5', owner: '7' });
    expect(ids(list)).toEqual([5]);
  });
});
