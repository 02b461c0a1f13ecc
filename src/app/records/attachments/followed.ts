import { tap } from 'rxjs';
import { isOn } from '../../core/values';
import type { OpenedRecord } from '../view/opened-record';
import type { ApiResult } from '../api/record-api.service';
import { isAccepted } from '../api/requests';
import type { Attachment, FileCalls } from './attach-file-api.service';

type Change = (files: readonly Attachment[]) => readonly Attachment[];

/**
 * Has whoever holds the files follow what is done with them, also when they are out of sight by the time of
 * the answer. They are read anew all the same: a deletion changes more of the record, and the server turns a file's
 * visibility over, whatever a colleague has made of it.
 */
export function followed(
  calls: FileCalls,
  take: (change: Change) => void,
  readAnew: () => unknown,
): FileCalls {
  const { delete: remove, toggle } = calls;
  const taking = (change: Change) =>
    tap((answer: ApiResult) => {
      if (!isAccepted(answer)) return;
      take(change);
      void readAnew();
    });
  return {
    ...calls,
    delete:
      remove &&
      ((file) => remove(file).pipe(taking((files) => files.filter(({ id }) => id !== file.id)))),
    toggle:
      toggle &&
      ((file) => {
        const visible_to_customer = isOn(file.visible_to_customer) ? 0 : 1;
        const turn = (other: Attachment) =>
          other.id === file.id ? { ...other, visible_to_customer } : other;
        return toggle(file).pipe(taking((files) => files.map(turn)));
      }),
  };
}

/** The same for files that the record brings along. */
export function followedBy<T extends { attachments?: readonly Attachment[] | null }>(
  opened: OpenedRecord<T>,
  calls: FileCalls,
): FileCalls {
  const take = (change: Change) => {
    const attachments = change(opened.record()?.attachments ?? []);
    opened.change({ attachments } as Partial<T>);
  };
  return followed(calls, take, () => opened.readSaved());
}
