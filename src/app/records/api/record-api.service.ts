import { HttpClient } from '@angular/common/http';
import { inject, signal } from '@angular/core';
import { catchError, map, type Observable, of, switchMap, tap, throwError } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import type { Refusal } from '../../core/common-api.service';
import { StorageService } from '../../core/storage.service';
import { type TextKey, Texts } from '../../core/texts';
import { type Answer, type Id, sameId } from '../../core/values';
import { holding, Requests } from './requests';

export interface Sort {
  sort_by: string;
  order: 'asc' | 'desc';
}

/** One way to sort a list. The row with a default order is how the list starts. */
export interface SortOption {
  key: string;
  name: TextKey;
  default_order?: Sort['order'];
}

/** The answer to a save, with the id of what is new. */
export interface ApiResult extends Answer {
  insert_id?: Id;
}

/** The server knows of no such record, or of none for this user. Any other failure may pass. */
export class RecordGone extends Error {}

/** The record, or null for one that has gone: that is an answer, too, and asking again would only repeat it. */
export const unlessGone = <T>(request: Observable<T>): Observable<T | null> =>
  request.pipe(
    catchError((failure) => (failure instanceof RecordGone ? of(null) : throwError(() => failure))),
  );

/** Left out, limit and offset ask for every row. */
export interface ListQuery {
  search?: string;
  offset?: number;
  limit?: number;
  filters?: object;
  /** The one that the user has chosen last, unless a list goes on in an older one. */
  sort?: Sort;
  /** Lists say it of their first page as it opens, to have it at once the next time. */
  isStored?: boolean;
}

export interface RecordKindPaths {
  /** Names the stored first page, too. */
  name: string;
  path?: string;
  /** Where saves and actions go, if not there. */
  callPath?: string;
  deletePath?: string;
  sorts?: SortOption[];
}

export const isRefusal = (answer: unknown): answer is Refusal =>
  (answer as Refusal | null)?.status === false;

/** A list, or the refusal that means that there are no rows. */
export const isList = (answer: unknown): boolean => Array.isArray(answer) || isRefusal(answer);

export const rowsOf = <T>(answer: readonly T[] | Refusal | null): T[] =>
  Array.isArray(answer) ? (answer as T[]) : [];

/** Neither a refusal, nor nothing at all, nor a list, which some servers send in place of nothing. */
const isRecord = (answer: unknown): boolean =>
  !isRefusal(answer) && !Array.isArray(answer) && Object.keys(answer ?? {}).length > 0;

/** Some lists come in the server's own order and send no sort. Phones put a blank behind a word that they complete. */
export function writeQuery(query: ListQuery, sort?: Sort): string {
  const { search = '', limit, offset, filters = {} } = query;
  return Object.entries({
    search: search.trim(),
    limit: limit ?? 'null',
    offset: offset ?? 'null',
    filters: JSON.stringify(filters),
    ...(sort && { sort: JSON.stringify(sort) }),
  })
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&');
}

/**
 * The server's protocol for records, written once. A kind adds its paths, its sorts and its own calls, for
 * which it finds `post`, `put`, `act` and `rows` here.
 */
export abstract class RecordApiService<T extends object> {
  protected readonly http = inject(HttpClient);
  protected readonly requests = inject(Requests);
  private readonly storage = inject(StorageService);
  private readonly session = inject(AuthenticationService);
  private readonly texts = inject(Texts);
  /** What a list asked for last. */
  private latest?: ListQuery;

  protected readonly path: string;
  protected readonly callPath: string;
  private readonly deletePath: string;
  private readonly name: string;
  readonly sorts: SortOption[];
  /** Holds for every list and picker of this kind, until the app ends. */
  readonly sort = signal<Sort>({ sort_by: '', order: 'asc' });

  protected constructor(kind: RecordKindPaths) {
    this.name = kind.name;
    this.path = kind.path ?? `/vandrix/v1/${kind.name}`;
    this.callPath = kind.callPath ?? this.path;
    this.deletePath = kind.deletePath ?? this.callPath;
    this.sorts = kind.sorts ?? [];
    const start = this.sorts.find((option) => option.default_order);
    if (start) this.sort.set({ sort_by: start.key, order: start.default_order! });
  }

  /** Quiet, where nobody has asked for the record: then it isn't told that there is none. */
  get(id: Id, isQuiet = false): Observable<T> {
    let isGone = false;
    const request = this.http
      .get<T | Refusal | null>(`${this.path}/${encodeURIComponent(id)}`)
      .pipe(
        switchMap((answer) => {
          if (isRecord(answer)) return of(withoutPassword(answer as T));
          isGone = isRefusal(answer);
          return throwError(() => (isRefusal(answer) && answer.message) || '');
        }),
        tap({ error: (text) => (isGone ||= text === this.texts.of('request_failed_not_found')) }),
      );
    return this.requests
      .ask(request, isQuiet)
      .pipe(catchError((failure) => throwError(() => (isGone ? new RecordGone() : failure))));
  }

  /** A refusal means that there are no rows. */
  search(query: ListQuery = {}): Observable<T[]> {
    const key = this.storedPageKey;
    const isOfList = query.isStored !== undefined;
    if (isOfList) this.latest = query;
    const sort = this.sorts.length ? (query.sort ?? this.sort()) : undefined;
    const address = `${this.path}/search?${writeQuery(query, sort)}`;
    // Whoever opens an editor hasn't asked for all that it offers to choose from.
    const isAskedFor = isOfList || !!query.search;
    const request = this.http.get<T[] | Refusal>(address).pipe(holding(isList));
    return this.requests.askForRows(request, isAskedFor).pipe(
      map((answer) => {
        const rows = rowsOf(answer).map(withoutPassword);
        const isOvertaken = this.latest !== query;
        // Also that there are none: what stood there before may not be theirs to see any more.
        if (query.isStored && !isOvertaken) void this.storage.setObject(key, rows);
        return rows;
      }),
    );
  }

  delete(id: Id): Observable<ApiResult> {
    const request = this.http.delete<ApiResult>(`${this.deletePath}/${encodeURIComponent(id)}`);
    return this.requests.askAndTell(request);
  }

  /** The first page as it last came from the active installation. */
  storedPage(): Promise<T[] | null> | T[] {
    const key = this.storedPageKey;
    return this.storage.getRecent<T[]>(key) ?? this.storage.getObject<T[]>(key);
  }

  /** Takes a record that is gone out of the stored first page, or it would be back as the list opens. */
  async forget(idField: keyof T, id: Id): Promise<void> {
    // Another installation may be the active one by the time that the store has answered.
    const key = this.storedPageKey;
    const rows = rowsOf(await this.storedPage());
    const left = rows.filter((row) => !sameId(row[idField], id));
    if (left.length < rows.length) await this.storage.setObject(key, left);
  }

  /** Sends a new record, or a new part of one under a path of its own. */
  protected post<A = ApiResult>(form: FormData, path = ''): Observable<A> {
    return this.ask(this.http.post<A>(this.callPath + path, form));
  }

  /** Sends a changed record, or a changed part of one: `comment/7`. */
  protected put(path: Id, value: object): Observable<ApiResult> {
    return this.ask(this.http.put<ApiResult>(`${this.callPath}/${path}`, value));
  }

  /** Has the server do something: `copy/7`. It changes data, though it is a GET. */
  protected act<A = ApiResult>(path: string): Observable<A> {
    return this.ask(this.http.get<A>(`${this.callPath}/${path}`));
  }

  /** A list that is no page of records, such as a record's comments. */
  protected rows<R>(path: string): Observable<R[]> {
    const request = this.http.get<R[] | Refusal>(`${this.callPath}/${path}`);
    return this.requests.askForRows(request).pipe(map(rowsOf));
  }

  /** Takes a part of a record away, and says what the server says to it. */
  protected remove(path: string): Observable<ApiResult> {
    return this.requests.askAndTell(this.http.delete<ApiResult>(`${this.callPath}/${path}`));
  }

  protected ask<A>(request: Observable<A>): Observable<A> {
    return this.requests.ask(request);
  }

  private get storedPageKey(): string {
    return `${this.session.IDENTIFIER}-${this.name}`;
  }
}

/** Passwords come with some records, or with what lies in them; they must not lie in stores or on screens. */
export function withoutPassword<T extends object>(record: T): T {
  for (const part of Object.values(record)) {
    if (typeof part === 'object' && part !== null) withoutPassword(part as object);
  }
  delete (record as { password?: unknown }).password;
  return record;
}
