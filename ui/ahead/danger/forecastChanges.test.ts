import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { biscayPassage } from '../../routing/passage/biscayForTests';
import { simulatePassage } from '../../routing/passage/simulatePassage';
import { forecastForTests } from '../../weather/at/forecastForTests';
import type { LoadedWeather } from '../../weather/at/weatherAt';
import { worsenedSince } from './forecastChanges';

const START = Date.parse('2026-06-12T00:00Z');

test('a new forecast is reported if it has over 10 knots more wind or over 5 hPa less pressure than the one before', () => {
  const place = { lat: 46, lng: -7 };
  const onHand = (windKn: number, hPa: number, fetchedAt: number): LoadedWeather => ({
    file: null,
    areas: [],
    points: [forecastForTests(place, START, () => ({ windKn, hPa }), { fetchedAt })],
  });
  const changes = (windKn: number, hPa: number, fetchedAt = START + HOUR_MS) => {
    const legs = [[place, { lat: 46.2, lng: -7 }]];
    const now = { ...biscayPassage(null), legs, departureMs: START, onHand: onHand(windKn, hPa, fetchedAt) };
    return worsenedSince(onHand(15, 1020, START), simulatePassage(now)).map(({ type, severity }) => [
      type,
      severity,
    ]);
  };
  // The forecast before had 15 knots and 1020 hPa.
  expect(changes(38, 1009)).toEqual([
    ['wind_increase', 'danger'],
    ['pressure_drop', 'danger'],
  ]);
  expect(changes(27, 1013)).toEqual([
    ['wind_increase', 'warning'],
    ['pressure_drop', 'warning'],
  ]);
  expect(changes(25, 1015)).toEqual([]); // just 10 knots, just 5 hPa
  expect(changes(38, 1009, START)).toEqual([]); // the same fetch time: not a new forecast
});
