import { expect, test } from 'vitest';
import { currentBarometerReadings } from './pressureTrend';

const MINUTE_MS = 60_000;
const logged = [1015.2, 1015].map((hpa, i) => ({ at: i * 15 * MINUTE_MS, hpa }));
const sampleOf = (source: string, minute: number, hpa: number) => ({
  source,
  timeMs: minute * MINUTE_MS,
  pascal: 100 * hpa,
});

// Logged readings don't name their barometer: a jump of more than 1.5 hPa, plus 2 hPa for each hour between, shows that
// it was another one.
test.each([
  {
    rule: 'after a restart, logged readings are used if the barometer is the same',
    measured: [sampleOf('a', 20, 1014.8)],
    hpa: [1015.2, 1015, 1014.8],
  },
  {
    rule: 'after a restart, logged readings are ignored if there is another barometer',
    measured: [sampleOf('b', 20, 1011)],
    hpa: [1011],
  },
  {
    rule: 'when the barometer changes, all earlier readings are ignored',
    measured: [sampleOf('a', 20, 1014.8), sampleOf('b', 40, 1011)],
    hpa: [1011],
  },
])('$rule', ({ measured, hpa }) => {
  expect(currentBarometerReadings(logged, measured, 45 * MINUTE_MS).map((reading) => reading.hpa)).toEqual(
    hpa,
  );
});
