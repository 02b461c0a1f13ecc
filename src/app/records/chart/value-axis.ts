const LINES = 5;

/** Whole steps up to the largest amount, with few lines between, however large it is. */
export function valueAxisFor(amounts: readonly number[]): object {
  // Without amounts there is the baseline alone.
  if (!amounts.length) {
    return {
      interval: 1,
      max: 1,
      axisLabel: { showMaxLabel: false },
      splitLine: { showMaxLine: false },
    };
  }
  const largest = Math.max(1, ...amounts);
  const unit = 10 ** Math.max(0, Math.floor(Math.log10(largest / LINES)));
  const interval = [1, 2, 5, 10]
    .map((steps) => steps * unit)
    .find((step) => step * LINES >= largest)!;
  return { interval, max: Math.ceil(largest / interval) * interval };
}
