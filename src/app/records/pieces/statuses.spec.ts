/*
 * Pins down which colour texts pass into the lightened mix, with or without a hash, and which
 * inputs end as grey.
 */
import { adjustHexBrightness } from './statuses';

it.each([
  ['#03a9f4', 'color-mix(in srgb, #03a9f4, #fff 25%)'],
  ['03A9F4', 'color-mix(in srgb, #03A9F4, #fff 25%)'],
  ['#fff', 'rgb(148 147 147)'],
  ['##03a9f4', 'rgb(148 147 147)'],
  ['red;color:red', 'rgb(148 147 147)'],
  [null, 'rgb(148 147 147)'],
])('a status of the colour %s lies on %s', (color, ground) => {
  expect(adjustHexBrightness(color, 0.25)).toBe(ground);
});
