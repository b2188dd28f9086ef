/*
 * Checks how measured wind and a falling barometer change the verdict of a departure, which may
 * only get worse. The clock and the harbour are fixed, so each case varies just the forecast
 * verdict, the measurement, and its distance in time or place.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { IsochroneDepartureWindow } from '../isochroneResult';
import type { DepartureVerdict } from '../verdicts';
import { inMeasuredWeather } from './inMeasuredWeather';

const now = Date.UTC(2026, 5, 12);
const harbour = { lat: 43.1, lng: 5.9 };

// Measurements count for departures within 12 hours and 60 miles: six hours is inside, 24 is not,
// and 3.1 degrees of longitude at this latitude are about 136 miles.
test.each<
  [why: string, verdict: DepartureVerdict, galeKn: number, hours: number, lng: number, DepartureVerdict]
>([
  ['in 42 kts, a GO now', 'GO', 42, 0, 5.9, 'WAIT'],
  ['in 42 kts, a CAUTION now', 'CAUTION', 42, 0, 5.9, 'WAIT'],
  ['in 34 kts, a GO in six hours', 'GO', 34, 6, 5.9, 'CAUTION'],
  ['in 34 kts, a WAIT now', 'WAIT', 34, 0, 5.9, 'WAIT'],
  ['in 42 kts, a GO tomorrow', 'GO', 42, 24, 5.9, 'GO'],
  ['in 42 kts at another coast, a GO now', 'GO', 42, 0, 9, 'GO'],
])('%s (%s)', (_, verdict, galeKn, hours, lng, expected) => {
  const departureTime = new Date(now + hours * HOUR_MS);
  const window = { departureTime, verdict, route: null, score: 90, rank: 1, label: '' };
  const judged = inMeasuredWeather(window, harbour, { lat: 43.1, lng, galeKn, fallHpa: 0 }, now);
  expect(judged).toMatchObject({
    verdict: expected,
    ...(expected !== verdict && { reason: 'galeMeasured' }),
  });
});

test('a barometer that falls by 6 hPa on board makes a GO a CAUTION', () => {
  const window = {
    departureTime: new Date(now),
    verdict: 'GO',
    route: null,
    score: 90,
    rank: 1,
    label: '',
  } as const;
  // Without a gale only the fall decides. The type argument is needed to read `reason`, which the
  // literal type of `window` lacks.
  const reasonFor = (fallHpa: number) =>
    inMeasuredWeather<IsochroneDepartureWindow>(window, harbour, { ...harbour, galeKn: 0, fallHpa }, now)
      .reason;
  expect([5, 6].map(reasonFor)).toEqual([undefined, 'fallMeasured']);
});
