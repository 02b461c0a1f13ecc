/*
 * Checks when a proposal still waits for an answer, and what the status table makes of an id it
 * lacks. Statuses come as text and as number, since both have to count alike.
 */
import { isRunning } from './proposal';
import { ProposalStatuses } from './proposal-statuses';

it.each([
  [
    'the day before its last one',
    { open_till: '2026-03-10', status: '4' },
    '2026-03-09T23:30',
    true,
  ],
  ['while it is open', { open_till: '2026-03-10', status: 1 }, '2026-03-01T08:00', true],
  ['on its last day', { open_till: '2026-03-10', status: 4 }, '2026-03-10T00:30', false],
  ['afterwards', { open_till: '2026-03-10', status: 4 }, '2026-04-01T08:00', false],
  ['without an end', { open_till: '0000-00-00', status: 4 }, '2026-03-01T08:00', false],
  ['once it is accepted', { open_till: '2026-03-10', status: 3 }, '2026-03-01T08:00', false],
])('a proposal waits for an answer %s: %o at %s', (_, proposal, now, isWaiting) => {
  // The texts name no time zone, so new Date reads them as local time.
  expect(isRunning(proposal, new Date(now))).toBe(isWaiting);
});

it('a status that the app does not know yet passes for no other', () => {
  expect(ProposalStatuses.get_status_by_id('7').name).toBe('7');
});
