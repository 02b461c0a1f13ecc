import type { Contract } from './contract';
import { contractStatus } from './contract-statuses';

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
