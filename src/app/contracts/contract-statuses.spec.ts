/*
 * Checks how the two signing flags become a status, and that both lists of statuses agree with
 * that result.
 */
import type { Contract } from './contract';
import { contractStatus, ContractStatuses } from './contract-statuses';

// Flags come as numbers or as text, and '0' has to count as off although it is a truthy string.
// With both flags on, the mark of the staff wins.
it.each([
  [{}, 'is_not_signed'],
  [{ signed: '0', marked_as_signed: '0' }, 'is_not_signed'],
  [{ signed: 1, marked_as_signed: 0 }, 'is_signed'],
  [{ signed: '0', marked_as_signed: '1' }, 'contracts_view_marked_as_signed'],
  [{ signed: '1', marked_as_signed: '1' }, 'contracts_view_marked_as_signed'],
])('%j reads %s', (flags, name) => {
  expect(contractStatus({ id: 1, subject: '', ...flags } satisfies Contract)).toMatchObject({
    name,
  });
});

it('lists each status under the id that a contract of that status has', () => {
  // The ids are taken from `contractStatus`, not written out, so the lists must keep this same
  // order: unsigned, signed, marked.
  const ids = [{}, { signed: 1 }, { marked_as_signed: 1 }].map(
    (flags) => contractStatus({ id: 1, subject: '', ...flags }).id,
  );
  const names = ['Not Signed', 'Signed', 'Mark as Signed'];
  expect(ContractStatuses.get_statuses()).toEqual(ids);
  expect(ContractStatuses.get_statuses_list()).toEqual(
    ids.map((id, place) => ({ id, name: names[place] })),
  );
});
