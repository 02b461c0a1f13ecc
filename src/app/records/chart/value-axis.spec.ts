/*
 * Checks step and upper end of the axis: 101 exceeds 5 * 20, so 50 and 150 follow.
 */
import { valueAxisFor } from './value-axis';

it.each([
  [[0, 0], 1, 1],
  [[3], 1, 3],
  [[14, 96, 6], 20, 100],
  [[100], 20, 100],
  [[101], 50, 150],
  [[0.4, 6400.5], 2000, 8000],
  [[1_250_000], 500_000, 1_500_000],
])('divides %j into few whole steps', (amounts, interval, max) => {
  expect(valueAxisFor(amounts)).toEqual({ interval, max });
});
