import { tap } from 'rxjs';
import { isOn } from '../../core/values';
import type { OpenedRecord } from '../opened-record';
import { isAccepted } from '../requests';
import type { Attachment, FileCalls } from './attach-file-api.service';

type Change = (files: readonly Attachment[]) => readonly Attachment[];

/**
 * Has whoever holds the files follow what is done with them, also when they are out of sight by the time of
 * the answer. A deletion changes more of the record than its files, so that is read anew.
 */
export function followed(
  calls: FileCalls,
  take: (change: Change) => void,
  readAnew: () => unknown,
): FileCalls {
  const { delete: remove, toggle } = calls;
  return {
    ...calls,
    delete:
      remove &&
      ((file) =>
        remove(file).pipe(
          tap((answer) => {
            if (!isAccepted(answer)) return;
            take((files) => files.filter(({ id }) => id !== file.id));
            void readAnew();
          }),
        )),
    toggle:
      toggle &&
      ((file) =>
        toggle(file).pipe(
          tap((answer) => {
            if (!isAccepted(answer)) return;
            const visible_to_customer = isOn(file.visible_to_customer) ? 0 : 1;
            take((files) =>
              files.map((other) =>
                other.id === file.id ? { ...other, visible_to_customer } : other,
              ),
            );
          }),
        )),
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
  return followed(calls, take, () => opened.load());
}
