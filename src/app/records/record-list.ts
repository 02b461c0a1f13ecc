import { DestroyRef, inject, signal, type WritableSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, finalize, firstValueFrom, type Observable } from 'rxjs';
import { onAppEvent, type RecordKind, SharedService } from '../core/events';
import type { Id } from '../core/values';
import type { RecordApiService } from './record-api.service';

/** What a list needs of the service behind it. Not every kind of row is stored, sorted or deleted. */
export type RowSource<T extends object> = Pick<RecordApiService<T>, 'search'> &
  Partial<Pick<RecordApiService<T>, 'storedPage' | 'sorts' | 'sort' | 'delete'>>;

export interface RecordListOptions<T extends object> {
  api: RowSource<T>;
  /** The field that holds a record's id. */
  key: keyof T & string;
  /** How many rows a page holds: 20 unless the server counts otherwise. */
  limit?: number;
  /** Records of this kind that a record screen has read anew are followed. */
  kind?: RecordKind;
  filters?: object;
  /** Whether a record that is not in the list yet may join it. */
  takesIn?: (record: T) => boolean;
  /** A list inside another record starts empty and empties for every reload. */
  isTab?: boolean;
  /** Shared by the tabs of a screen, whose search bar stays open from one to the next. */
  isSearching?: WritableSignal<boolean>;
}

/** The rows of a list screen or a tab: page by page, searched, sorted, filtered, and kept up to date. */
export class RecordList<T extends object> {
  private readonly loaded = signal<readonly T[]>([]);
  readonly rows = this.loaded.asReadonly();

  /** Loading, with no rows worth showing meanwhile. */
  readonly isLoading = signal(false);
  /** A page came short: there are no more. */
  readonly isComplete = signal(false);
  readonly isSearching: WritableSignal<boolean>;
  /** Something happens to a row, and nothing else may meanwhile. */
  readonly isVeiled = signal(false);
  readonly filters = signal<object>({});

  readonly api: RowSource<T>;
  private readonly searched = signal('');
  readonly search = this.searched.asReadonly();
  private readonly limit: number;
  private offset: number;
  private readonly firstFilters: object;
  private isFetchingMore = false;
  /** Rises with everything that changes what is asked for. Answers from before are dropped. */
  private turn = 0;

  constructor(private readonly options: RecordListOptions<T>) {
    this.api = options.api;
    this.limit = options.limit ?? 20;
    this.offset = -this.limit;
    this.isSearching = options.isSearching ?? signal(false);
    this.firstFilters = options.filters ?? {};
    this.filters.set(this.firstFilters);
    const destroyed = inject(DestroyRef);
    destroyed.onDestroy(() => this.turn++);
    if (options.kind) this.follow(inject(SharedService), options.kind, destroyed);
    if (!options.isTab) onAppEvent('admin:account_switched', () => void this.open());
  }

  idOf(record: T): string {
    return String(record[this.options.key]);
  }

  /** The stored first page at once, then the server's. */
  async open(): Promise<void> {
    const turn = this.startAnew();
    const page = this.options.isTab ? null : this.api.storedPage?.();
    // What is at hand stands in the screen's very first frame.
    const stored = page instanceof Promise ? await page : page;
    if (turn !== this.turn) return;
    if (stored) this.loaded.set(stored);
    await this.reload(!!stored);
  }

  /** The first page again. Rows that answer the same question stay until it has come. */
  async reload(keepRows = !this.options.isTab): Promise<void> {
    const turn = keepRows ? ++this.turn : this.startAnew();
    this.isLoading.set(!keepRows);
    const page = await this.fetch(0);
    if (turn !== this.turn) return;
    this.isLoading.set(false);
    if (!page) return;
    this.offset = 0;
    this.isComplete.set(false);
    this.loaded.set(this.merge([], page));
  }

  /** The last page again, for what may have joined it; the rows before it stay. */
  async reloadLast(): Promise<void> {
    const { turn } = this;
    const page = await this.fetch(Math.max(this.offset, 0));
    if (turn === this.turn && page) this.loaded.update((rows) => this.merge(rows, page));
  }

  async more(): Promise<void> {
    if (this.isComplete() || this.isFetchingMore || this.isLoading()) return;
    if (this.offset < 0) return this.reload(true);
    this.isFetchingMore = true;
    const { turn, offset } = this;
    const page = await this.fetch(offset + this.limit);
    this.isFetchingMore = false;
    // A page that failed is asked for again by the next scroll.
    if (turn !== this.turn || !page) return;
    this.offset = offset + this.limit;
    this.isComplete.set(page.length !== this.limit);
    this.loaded.update((rows) => this.merge(rows, page));
  }

  searchFor(text: string): Promise<void> {
    this.searched.set(text);
    return this.reload(false);
  }

  /** Opens or closes the search bar; both lead back to the whole list. */
  toggleSearch(): void {
    this.isSearching.update((isSearching) => !isSearching);
    if (this.options.isTab) return;
    this.searched.set('');
    void this.reload();
  }

  filterBy(filters: object): Promise<void> {
    this.filters.set(filters);
    return this.reload(false);
  }

  /** A request during which the list lies under its veil. */
  veiled<A>(request: Observable<A>): Observable<A> {
    this.isVeiled.set(true);
    return request.pipe(finalize(() => this.isVeiled.set(false)));
  }

  change(id: Id, changes: Partial<T>): void {
    this.loaded.update((rows) =>
      rows.map((row) => (this.idOf(row) === String(id) ? { ...row, ...changes } : row)),
    );
  }

  remove(id: Id): void {
    this.loaded.update((rows) => rows.filter((row) => this.idOf(row) !== String(id)));
  }

  private startAnew(): number {
    this.loaded.set([]);
    this.offset = -this.limit;
    this.isComplete.set(false);
    this.isLoading.set(true);
    return ++this.turn;
  }

  /** Nothing when the request failed; the service has told the user. */
  private fetch(offset: number): Promise<T[] | undefined> {
    const [search, filters] = [this.search(), this.filters()];
    const isStored = !this.options.isTab && !search && !offset && filters === this.firstFilters;
    const query = { search, offset, limit: this.limit, filters, isStored };
    return firstValueFrom(this.api.search(query)).catch(() => undefined);
  }

  /** A record keeps the place of its first appearance and takes the content of its last. */
  private merge(rows: readonly T[], page: readonly T[]): T[] {
    return [...new Map([...rows, ...page].map((row) => [this.idOf(row), row])).values()];
  }

  private follow(shared: SharedService, kind: RecordKind, destroyed: DestroyRef): void {
    shared.eventObservable$
      .pipe(
        filter(({ event }) => event === `admin:get_${kind}`),
        takeUntilDestroyed(destroyed),
      )
      .subscribe(({ data }) => this.takeIn(data as T));
  }

  private takeIn(record: T): void {
    const id = this.idOf(record);
    this.loaded.update((rows) => {
      if (rows.some((row) => this.idOf(row) === id)) {
        return rows.map((row) => (this.idOf(row) === id ? record : row));
      }
      // A list that nobody has opened yet is read whole when somebody does.
      const isRead = this.offset >= 0;
      return isRead && (this.options.takesIn?.(record) ?? true) ? [record, ...rows] : rows;
    });
  }
}
