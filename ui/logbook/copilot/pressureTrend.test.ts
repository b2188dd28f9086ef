import { expect, test } from 'vitest';
import { barometerSince } from './pressureTrend';

const MINUTE_MS = 60_000;
const logged = [1015.2, 1015].map((hpa, i) => ({ at: i * 15 * MINUTE_MS, hpa }));
const shown = (source: string, minute: number, hpa: number) => ({
  source,
  timeMs: minute * MINUTE_MS,
  pascal: 100 * hpa,
});

test.each([
  {
    why: 'the barometer is the same after a restart',
    measured: [shown('a', 20, 1014.8)],
    hpa: [1015.2, 1015, 1014.8],
  },
  { why: 'there is another barometer after a restart', measured: [shown('b', 20, 1011)], hpa: [1011] },
  {
    why: 'the barometer changes later',
    measured: [shown('a', 20, 1014.8), shown('b', 40, 1011)],
    hpa: [1011],
  },
])('only readings of the same barometer are compared if $why', ({ measured, hpa }) => {
  expect(barometerSince(logged, measured, 45 * MINUTE_MS).map((reading) => reading.hpa)).toEqual(hpa);
});
