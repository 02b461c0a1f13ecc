import { effect, untracked } from '@angular/core';
import { type Observable, of, tap } from 'rxjs';
import type { Id } from '../core/values';
import type { OpenedRecord } from './opened-record';
import type { ListQuery } from './record-api.service';
import { RecordList, type RecordListOptions, type RowSource } from './record-list';

/** Rows that come in one answer, however many they are. */
export const inOneAnswer = <T extends object>(
  read: (query: ListQuery) => Observable<T[]>,
): RowSource<T> => ({
  search: (query = {}) => (query.offset ? of([]) : read(query)),
});

/** The rows that a record brings along. They follow it; to read them anew is to read the record. */
export function rowsWithin<R extends object, T extends object>(
  opened: OpenedRecord<R>,
  rowsOf: (record: R) => readonly T[] | null | undefined,
  { api, ...options }: Omit<RecordListOptions<T>, 'api'> & { api?: Pick<RowSource<T>, 'delete'> },
): RecordList<T> {
  // The record goes on telling of what was deleted until it is read anew.
  const deleted = new Set<string>();
  const read = () => {
    const record = opened.record();
    const rows = (record && rowsOf(record)) ?? [];
    return of(rows.filter((row) => !deleted.has(list.idOf(row))));
  };
  const remove = (id: Id) =>
    api!.delete!(id).pipe(tap((answer) => answer?.status && deleted.add(String(id))));
  const list: RecordList<T> = new RecordList<T>({
    // Which records are the record's own, only the server knows.
    takesIn: () => false,
    ...options,
    api: { delete: api?.delete && remove, ...inOneAnswer(read) },
    isTab: true,
  });
  effect(() => {
    opened.record();
    untracked(() => void list.reload(true));
  });
  return list;
}
