import { computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { finalize, type Observable, tap } from 'rxjs';
import { onAppEvent, SharedService } from '../../core/events';
import { painted } from '../../core/first-screen';
import { OwnInstallation } from '../../core/own-installation';
import { type Id, sameId } from '../../core/values';
import { answerTo, isRecent, Overdue } from '../api/answers';
import { type Filters, isFiltering, noChoices } from './filters';
import type { Kind } from '../kind';
import type { ApiResult, RecordApiService, Sort } from '../api/record-api.service';
import { isAccepted, tryAgain } from '../api/requests';

/** What a list needs of the service behind it. Not every kind of row is stored, sorted or deleted. */
export type RowSource<T extends object> = Pick<RecordApiService<T>, 'search'> &
  Partial<Pick<RecordApiService<T>, 'storedPage' | 'forget' | 'sorts' | 'sort' | 'delete'>>;

export interface RecordListOptions<T extends object> {
  api: RowSource<T>;
  /** Records of this kind that a record screen has read anew are followed. */
  kind?: Kind<T>;
  /** The field that holds a row's id, where the rows are of no kind of their own. */
  key?: keyof T & string;
  /** How many rows a page holds: 20 unless the server counts otherwise. */
  limit?: number;
  /** What the user may narrow the list by. */
  choices?: Filters;
  /** How it is narrowed as it begins, if not by empty choices. */
  filters?: Record<string, unknown>;
  /** The record around a tab, as the server filters by it: asked when the rows are. */
  within?: () => object;
  /** Whether a record that is not in the list yet may join it; where `within` doesn't tell. */
  takesIn?: (record: T) => boolean;
  /** Whether the rows are still on their way with something else, such as the record around a tab. */
  isComing?: () => boolean;
  /** A list inside another record starts empty and empties for every reload. */
  isTab?: boolean;
}

/** The rows of a list screen or a tab: page by page, searched, sorted, filtered, and kept up to date. */
export class RecordList<T extends object> {
  private readonly loaded = signal<readonly T[]>([]);
  readonly rows = this.loaded.asReadonly();
  /** Loading, with no rows worth showing meanwhile. */
  readonly isLoading = signal(false);
  /** A page came short: there are no more. */
  readonly isComplete = signal(false);
  /** The first page came full: there may be more, however many of its rows have gone since. */
  readonly isFull = signal(false);
  readonly isSearching = signal(false);
  private readonly begun = signal(0);
  /** Rises whenever other rows take the place of those that are shown: they are read from their top. */
  readonly beginnings = this.begun.asReadonly();
  /** Something happens to a row, and nothing else may meanwhile. */
  readonly isVeiled = signal(false);
  private readonly searched = signal('');
  readonly search = this.searched.asReadonly();
  private readonly chosen = signal<object>({});
  readonly filters = this.chosen.asReadonly();

  readonly api: RowSource<T>;
  readonly isTab: boolean;
  readonly key: keyof T & string;
  private readonly limit: number;
  /** Where the next page begins on the server. Rows that have gone bring it nearer. */
  private next = 0;
  private readonly hasArrived = signal(false);
  /** The rows are the server's latest: not while they are on their way anew, or after that has failed. */
  readonly isRead = this.hasArrived.asReadonly();
  private readonly isAnswered = signal(false);
  /** Nobody knows yet whether there are any rows: neither the server has said so, nor the store. */
  readonly isAwaited = computed(() => this.isLoading() || !this.isAnswered());
  /** Rises with everything that changes what is asked for. Answers from before are dropped. */
  private turn = 0;
  /** Rises with every change that a page which was asked for before may not tell of. */
  private changeCount = 0;
  /** As the first page was sorted. Another list of the kind may be sorted anew before the next one is read. */
  private sort?: Sort;
  /** Whoever has scrolled far stays where they are. */
  private readonly overdue = new Overdue(() => this.ask(!!this.rows().length, this.rows().length));
  /** There is nothing to show, since the rows couldn't be had. They are asked for again until there is an answer. */
  readonly isLost = computed(
    () => this.overdue.isLost() && !this.isAnswered() && !this.options.isComing?.(),
  );
  /** Of a tab, which belongs to its record. Other lists go along to the next installation. */
  private readonly installation?: OwnInstallation;
  /** When the rows came from the server. Those that were merely stored never did. */
  readAt = 0;
  private reading?: Promise<void>;
  private readingMore?: Promise<void>;

  constructor(private readonly options: RecordListOptions<T>) {
    this.api = options.api;
    this.key = options.kind?.key ?? options.key!;
    this.isTab = !!options.isTab;
    if (this.isTab) this.installation = new OwnInstallation();
    this.limit = options.limit ?? 20;
    this.chosen.set(options.filters ?? (options.choices ? noChoices(options.choices) : {}));

    const destroyed = inject(DestroyRef);
    destroyed.onDestroy(() => this.turn++);
    if (options.kind) this.follow(inject(SharedService), options.kind, destroyed);
    if (!options.isTab) onAppEvent('admin:account_switched', () => void this.open());
    onAppEvent('admin:refresh_data', () => this.catchUp());
    onAppEvent('admin:answer_lost', () => tryAgain(() => this.catchUp()));
  }

  /** Lights the button of the filters. */
  readonly isFiltered = computed(
    () => this.options.choices?.isOn?.(this.chosen()) ?? isFiltering(this.chosen()),
  );

  /** Whether nobody has narrowed the rows, or whoever did has taken it back. */
  private readonly isWhole = computed(() => !this.searched() && !this.isFiltered());

  get kind(): Kind<T> | undefined {
    return this.options.kind;
  }

  get choices(): Filters | undefined {
    return this.options.choices;
  }

  idOf(record: T): string {
    return String(record[this.key]);
  }

  /** The stored first page at once, then the server's. */
  async open(): Promise<void> {
    const turn = this.startAnew();
    const page = this.isTab ? null : this.api.storedPage?.();
    // What is at hand stands in the screen's very first frame.
    const stored = page instanceof Promise ? await page : page;
    if (turn !== this.turn) return;
    // What an earlier version has left there may be a refusal.
    const isShown = Array.isArray(stored) && this.isWhole();
    if (isShown) {
      this.loaded.set(stored);
      this.isAnswered.set(true);
      this.isLoading.set(false);
      // To ask the server takes a slow phone some time, too.
      await painted();
      if (turn !== this.turn) return;
    }
    await this.reload(isShown);
  }

  /** The first page again. Rows that answer the same question stay until it has come. */
  reload(keepRows = !this.isTab, count = this.limit): Promise<void> {
    // Without an answer, there is nothing to see, or only what was stored the last time.
    if (!keepRows || !this.isRead()) this.overdue.awaitSaved(true);
    this.overdue.isLost.set(false);
    return this.ask(keepRows, count);
  }

  private ask(keepRows: boolean, count: number): Promise<void> {
    const turn = keepRows ? this.overtake() : this.startAnew();
    this.isLoading.set(!keepRows);
    return (this.reading = this.readFirst(turn, count));
  }

  /** Every page again that is there: whoever has scrolled far stays where they are. */
  readAnew(): Promise<void> {
    return this.reload(true, this.rows().length);
  }

  /** The rows again, with what was just saved. */
  showSaved(): Promise<void> {
    this.overdue.awaitSaved(!this.rows().length);
    return this.readAnew();
  }

  /**
   * A row as it is by now, for an editor that begins with it: an old one would put back what colleagues have changed
   * since. Nothing when it has gone, or can't be read.
   */
  async latest(row: T): Promise<T | undefined> {
    if (!isRecent(this.readAt)) {
      this.isVeiled.set(true);
      // New ones above it may have moved it on to the next page.
      await this.reload(true, this.rows().length + 1);
      this.isVeiled.set(false);
    }
    return isRecent(this.readAt) ? this.find(this.idOf(row)) : undefined;
  }

  more(): Promise<void> {
    if (this.isComplete() || this.isLoading()) return Promise.resolve();
    return (this.readingMore ??= this.readMore(this.turn));
  }

  searchFor(text: string): Promise<void> {
    this.searched.set(text);
    return this.reload(false);
  }

  /** Opens or closes the search bar; both lead back to the whole list. */
  openSearch(): void {
    this.isSearching.update((isSearching) => !isSearching);
    const wasSearched = !!this.search();
    if (this.isTab && !wasSearched) return;
    this.searched.set('');
    this.begun.update((count) => count + 1);
    // What a search has found must not pass for the whole list, should that fail to come.
    void (wasSearched ? this.open() : this.reload());
  }

  filterBy(filters: object): Promise<void> {
    this.chosen.set(filters);
    return this.reload(false);
  }

  /** A request during which the list lies under its veil. */
  veiled<A>(request: Observable<A>): Observable<A> {
    this.isVeiled.set(true);
    return request.pipe(finalize(() => this.isVeiled.set(false)));
  }

  /** A request that changes a row. The list follows it, also when its rows are out of sight by then. */
  changing(id: Id, changes: Partial<T>, request: Observable<ApiResult>): Observable<ApiResult> {
    return request.pipe(tap((answer) => isAccepted(answer) && this.change(id, changes)));
  }

  change(id: Id, changes: Partial<T>): void {
    this.replace(id, (row) => ({ ...row, ...changes }));
  }

  remove(id: Id): void {
    this.drop(id);
    void this.api.forget?.(this.key, id);
  }

  private drop(id: Id): void {
    this.changeCount++;
    this.loaded.update((rows) => rows.filter((row) => !sameId(this.idOf(row), id)));
    this.moveUp();
  }

  /** Takes a record's new state over, and a new record in. What it no longer has, the server has dropped. */
  put(record: T): void {
    if (this.find(this.idOf(record))) {
      this.replace(this.idOf(record), (row) => ({ ...this.listedOnly(row), ...record }));
      // Changed, it may stand elsewhere or answer the filters no longer.
      this.moveUp();
    } else {
      this.loaded.update((rows) => [record, ...rows]);
      this.changeCount++;
    }
  }

  private replace(id: Id, next: (row: T) => T): void {
    this.changeCount++;
    this.loaded.update((rows) => rows.map((row) => (sameId(this.idOf(row), id) ? next(row) : row)));
  }

  private listedOnly(row: T): object {
    const fields: readonly string[] = this.kind?.listedOnly ?? [];
    return Object.fromEntries(Object.entries(row).filter(([field]) => fields.includes(field)));
  }

  /** The next page begins with a row that is known already, rather than behind one that nobody has seen. */
  private moveUp(): void {
    this.next = Math.max(0, this.next - 1);
  }

  private overtake(): number {
    this.readingMore = undefined;
    return ++this.turn;
  }

  private startAnew(): number {
    this.begun.update((count) => count + 1);
    this.loaded.set([]);
    this.readAt = 0;
    this.hasArrived.set(false);
    this.isAnswered.set(false);
    this.isComplete.set(false);
    this.isFull.set(false);
    this.isLoading.set(true);
    return this.overtake();
  }

  private async readFirst(turn: number, count: number): Promise<void> {
    const { changeCount, limit } = this;
    this.sort = this.api.sort?.();
    const page = await this.fetch(0);
    if (turn !== this.turn) return;
    // The other pages come in one.
    const others = Math.ceil(count / limit - 1) * limit;
    const hasOthers = page?.length === limit && others > 0;
    const rest = hasOthers ? await this.fetch(limit, others) : [];
    if (turn !== this.turn) return;
    if (page && changeCount !== this.changeCount) return this.readFirst(turn, count);
    this.isLoading.set(false);
    // The first page alone would take whoever has scrolled far from their place.
    void this.overdue.note(rest && page);
    if (!page || !rest) return;
    this.hasArrived.set(true);
    this.isAnswered.set(true);
    this.readAt = Date.now();
    this.next = limit + rest.length;
    this.isComplete.set(false);
    this.isFull.set(page.length >= limit);
    this.loaded.set(this.merge(page, rest));
  }

  private async readMore(turn: number): Promise<void> {
    // A page that overlaps a reload would begin where the old rows ended.
    await this.reading;
    if (turn === this.turn) await (this.isRead() ? this.readNext(turn) : this.reload(true));
    if (turn === this.turn) this.readingMore = undefined;
  }

  private async readNext(turn: number): Promise<void> {
    const from = this.next;
    const page = await this.fetch(from);
    // A page that failed is asked for again by the next scroll.
    if (turn !== this.turn || !page) return;
    // Rows that went meanwhile may have let one slip through: it is asked for again.
    if (this.next === from) this.next += this.limit;
    this.isComplete.set(page.length !== this.limit);
    const known = this.rows().length;
    this.loaded.update((rows) => this.merge(rows, page));
    // Many changes have led back to rows that are there already: whoever scrolled is still waiting.
    const hasNone = this.rows().length === known && !this.isComplete();
    if (hasNone && this.next <= known) await this.readNext(turn);
  }

  /** Nothing when the request failed; the service has told the user. */
  private fetch(offset: number, limit = this.limit): Promise<T[] | undefined> {
    const { search, sort } = this;
    const filters = { ...this.options.within?.(), ...this.filters() };
    const isStored = !this.isTab && this.isWhole() && !offset;
    const request = this.api.search({ search: search(), offset, limit, filters, sort, isStored });
    return answerTo(this.installation?.only(request) ?? request);
  }

  /** A record keeps the place of its first appearance and takes the content of its last. */
  private merge(rows: readonly T[], page: readonly T[]): T[] {
    return [...new Map([...rows, ...page].map((row) => [this.idOf(row), row])).values()];
  }

  private follow(shared: SharedService, { name }: Kind<T>, destroyed: DestroyRef): void {
    shared.eventObservable$.pipe(takeUntilDestroyed(destroyed)).subscribe(({ event, data }) => {
      if (event === `admin:get_${name}`) this.hearOf(data as T);
      if (event === `admin:changed_${name}`) this.hearOf(data as T, false);
      if (event === `admin:deleted_${name}` && this.find(data as Id)) this.remove(data as Id);
      // One that isn't here may be new: whoever doesn't find it writes it once more.
      if (event === `admin:missed_${name}`) tryAgain(() => this.catchUp());
    });
  }

  /** Something has changed that only the server can tell the rows of. What nobody has opened yet can wait. */
  private catchUp(): void {
    if (this.isRead() || this.overdue.isMissing) void this.showSaved();
    else this.changeCount++;
  }

  private find(id: Id): T | undefined {
    return this.rows().find((row) => sameId(this.idOf(row), id));
  }

  /** One that has only changed is no newcomer: it may stand on a page that nobody has read yet. */
  private hearOf(record: T, isNew = true): void {
    const known = this.find(this.idOf(record));
    const isMissing = isNew && !known && this.fits(record);
    if (known && this.hasLeft(known, record)) this.drop(this.idOf(record));
    else if (known || (isMissing && this.isRead() && this.isWhole())) this.put(record);
    // A list that nobody has opened yet is read whole when somebody does. What a search or a filter says to a
    // new record, only the server knows.
    else if (isMissing || !this.isRead()) tryAgain(() => this.catchUp());
  }

  /** It belongs to another record now than to the one around this tab. */
  private hasLeft(row: T, record: T): boolean {
    return Object.entries(this.options.within?.() ?? {}).some(([name, value]) => {
      const [before, now] = [row, record].map((each) => each[name as keyof T]);
      return sameId(before, value) && now !== undefined && !sameId(now, value);
    });
  }

  private fits(record: T): boolean {
    if (this.options.takesIn) return this.options.takesIn(record);
    return Object.entries(this.options.within?.() ?? {}).every(([field, value]) =>
      sameId(record[field as keyof T], value),
    );
  }
}
