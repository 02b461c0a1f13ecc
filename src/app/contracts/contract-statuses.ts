import { isOn } from '../core/values';
import { INFO, type Status, SUCCESS } from '../records/pieces/statuses';
import type { Contract } from './contract';

const NOT_SIGNED: Status = { id: 1, name: 'is_not_signed' };
const SIGNED: Status = { id: 2, name: 'is_signed', color: SUCCESS };
const MARKED_AS_SIGNED: Status = {
  id: 3,
  name: 'contracts_view_marked_as_signed',
  color: INFO,
};

export const ContractStatuses = {
  get_statuses: () => [NOT_SIGNED, SIGNED, MARKED_AS_SIGNED].map(({ id }) => id),
  /** In plain English: these names are no keys of texts. */
  get_statuses_list: () => [
    { id: NOT_SIGNED.id, name: 'Not Signed' },
    { id: SIGNED.id, name: 'Signed' },
    { id: MARKED_AS_SIGNED.id, name: 'Mark as Signed' },
  ],
};

/** Whether it is signed follows from two flags, and what the staff has marked goes first. */
export function contractStatus({ signed, marked_as_signed }: Contract): Status {
  if (isOn(marked_as_signed)) return MARKED_AS_SIGNED;
  return isOn(signed) ? SIGNED : NOT_SIGNED;
}
