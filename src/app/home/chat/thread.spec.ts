/*
 * Counts calendar days, not hours: from 2 to 8 March makes 6 and isn't over, from 2 to 9 March
 * makes 7 and is, though fewer hours have passed in that case.
 */
import { isOver } from './thread';

describe('a conversation', () => {
  const at = (text: string) => new Date(text);

  it.each([
    ['of the same day', '2026-03-02T08:00', '2026-03-02T20:00', false],
    ['at the end of its sixth day', '2026-03-02T00:01', '2026-03-08T23:59', false],
    ['at the start of its seventh day', '2026-03-02T23:59', '2026-03-09T00:01', true],
    ['that begins tomorrow', '2026-03-03T12:00', '2026-03-02T12:00', false],
  ])('%s', (_, began, today, over) => {
    const thread = { thread_id: '1', date: at(began).toISOString() };
    expect(isOver(thread, at(today))).toBe(over);
  });
});
