import type { Kind } from './kind.ts';

/** A short list that never changes. With a path it goes out whole, for people to choose from. */
export const table = (
  columns: string[],
  rows: (string | number)[][],
  wholePath?: string,
): Kind & { seed: () => Record<string, unknown>[] } => ({
  key: columns[0],
  offers: [],
  wholePath,
  seed: () =>
    rows.map((row) => Object.fromEntries(columns.map((column, index) => [column, row[index]]))),
});
