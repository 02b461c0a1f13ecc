import { effect, untracked } from '@angular/core';
import { EMPTY, type Observable, of, tap } from 'rxjs';
import type { Id } from '../../core/values';
import type { OpenedRecord } from './opened-record';
import { type ListQuery, rowsOf } from '../api/record-api.service';
import { RecordList, type RecordListOptions, type RowSource } from '../list/record-list';
import { isAccepted } from '../api/requests';

/** Rows that come in one answer, however many they are. */
export const inOneAnswer = <T extends object>(
  read: (query: ListQuery) => Observable<T[]>,
): RowSource<T> => ({
  search: (query = {}) => (query.offset ? of([]) : read(query)),
});

type RowIn<R, F extends keyof R> =
  NonNullable<R[F]> extends readonly (infer T extends object)[] ? T : never;

interface RowsWithin<T extends object> extends Omit<RecordListOptions<T>, 'api'> {
  api?: Pick<RowSource<T>, 'delete'>;
  /** The record's sums and status follow from these rows: it is read anew when one is deleted. */
  isCounted?: boolean;
}

/** The rows that a record brings along in a field. They follow it; to read them anew is to read the record. */
export function rowsWithin<R extends object, F extends keyof R, T extends object = RowIn<R, F>>(
  opened: OpenedRecord<R>,
  field: F,
  { api, isCounted, ...options }: RowsWithin<T>,
): RecordList<T> {
  // A reading of the record that set out before a deletion still tells of what has gone.
  const deleted = new Set<string>();
  const left = () => {
    const rows = rowsOf(opened.record()?.[field] as readonly T[] | null);
    // Instead of none, the server may send one that is empty.
    return rows.filter((row) => row[list.key] && !deleted.has(list.idOf(row)));
  };
  const read = () => (opened.record() || opened.isMissing() ? of(left()) : EMPTY);
  const remove = (id: Id) =>
    api!.delete!(id).pipe(
      tap((answer) => {
        if (!isAccepted(answer)) return void opened.load();
        deleted.add(String(id));
        opened.change({ [field]: left() } as Partial<R>);
        if (isCounted) void opened.showSaved();
      }),
    );
  const list: RecordList<T> = new RecordList<T>({
    // Which records are the record's own, only the server knows.
    takesIn: () => false,
    isComing: () => !opened.record(),
    ...options,
    api: { delete: api?.delete && remove, ...inOneAnswer(read) },
    isTab: true,
  });
  effect(() => {
    opened.record();
    opened.isMissing();
    untracked(() => void list.reload(true));
  });
  return list;
}
