import { expect, test } from 'vitest';
import { tenMinuteMean } from './useMeasuredGale';

const samples = (minutes: number, knots: (minute: number) => number) =>
  Array.from({ length: 2 * minutes + 1 }, (_, i) => ({ atMs: i * 30_000, knots: knots(i / 2) }));

test.each([
  ['a steady wind', 15, () => 40, 40],
  ['a squall of two minutes', 10, (minute: number) => (minute > 8 ? 50 : 15), 22],
  ['a wind measured for five minutes', 5, () => 40, null],
])('%s has the right mean of ten minutes', (_, minutes, knots, mean) => {
  const result = tenMinuteMean(samples(minutes, knots), minutes * 60_000);
  expect(result && Math.round(result)).toBe(mean);
});
