/*
 * Drives weatherToTell through series of checks and changesSince through pairs of forecasts, and
 * pins when the sailor hears of something. The first table feeds what one check has told into the
 * next, so it shows repeats being held back across time. The second test compares a fixed earlier
 * forecast with a newer one along a short leg and looks at the kind and severity of each change.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { biscayPassage } from '../../routing/passage/biscayForTests';
import { reckonPassage } from '../../routing/passage/reckonPassage';
import { forecastForTests } from '../../weather/at/forecastForTests';
import type { WeatherOnHand } from '../../weather/at/weatherAt';
import type { RouteForecastAlert } from './routeDanger';
import { changesSince, type ToldDanger, weatherToTell } from './routeWatch';

/**
 * Hours of checks and of gales both count from here: gale(96) seen by the check at hour 73 lies 23
 * hours ahead.
 */
const START = Date.parse('2026-06-12T00:00Z');

/** A gale that the boat meets: 1 is the danger limit. */
const gale = (hour: number, strain = 1.1, severity = 'danger') =>
  ({ lat: 46, lng: -7, timeMs: START + hour * HOUR_MS, strain, severity }) as RouteForecastAlert;

/** At which of the checks something is told. */
function toldAt(checks: [hour: number, alerts: RouteForecastAlert[]][]): number[] {
  // Must outlive the single check: with an empty list each time, a danger that stays would be news
  // at every hour.
  let told: ToldDanger[] = [];
  return checks.flatMap(([hour, alerts]) => {
    const found = weatherToTell(alerts, told, START + hour * HOUR_MS);
    told = found.told;
    return found.news.length > 0 ? [hour] : [];
  });
}

// A gale told at hour 0 for hour 96 is told again once under 96 / 4 = 24 hours are left, so at 73
// but not at 71. A strain of 1.1 has to reach 1.43 to count as worse: 1.2 stays silent, 1.6 is
// told.
test.each([
  { why: 'a danger that stays', checks: [0, 1, 2].map((hour) => [hour, [gale(96)]]), told: [0] },
  {
    why: 'a warning that becomes a danger',
    checks: [0, 1, 2, 3].map((hour) => [hour, [hour < 2 ? gale(96, 0.97, 'warning') : gale(96, 1.03)]]),
    told: [0, 2],
  },
  {
    why: 'wind that goes up and down about a limit',
    checks: [0, 1, 2, 3].map((hour) => [hour, hour % 2 ? [] : [gale(96 + hour)]]),
    told: [0],
  },
  {
    why: 'one that becomes clearly worse',
    checks: [
      [0, [gale(96)]],
      [1, [gale(97, 1.2)]],
      [2, [gale(96, 1.6)]],
    ],
    told: [0, 2],
  },
  {
    why: 'one that comes near',
    checks: [0, 48, 71, 73, 91].map((hour) => [hour, [gale(96)]]),
    told: [0, 73],
  },
  {
    why: 'a second one two days later',
    checks: [
      [0, [gale(24)]],
      [1, [gale(24), gale(72)]],
    ],
    told: [0, 1],
  },
  {
    why: 'a storm over midnight, whose hours come near one after the other',
    checks: [0, 44, 47, 48, 59].map((hour) => [hour, [gale(61, 1.9), gale(59, 1.4)]]),
    told: [0, 47],
  },
] as { why: string; checks: [number, RouteForecastAlert[]][]; told: number[] }[])(
  '$why is told at hours $told',
  ({ checks, told }) => expect(toldAt(checks)).toEqual(told),
);

test('an hour of the passage that a new forecast shows worse is told, not one that another source shows so', () => {
  const place = { lat: 46, lng: -7 };
  const onHand = (windKn: number, hPa: number, fetchedAt: number): WeatherOnHand => ({
    file: null,
    areas: [],
    climatology: null,
    points: [forecastForTests(place, START, () => ({ windKn, hPa }), { fetchedAt })],
  });
  // The newer forecast must differ in fetchedAt from the former one, or changesSince skips the
  // comparison.
  const changes = (windKn: number, hPa: number, fetchedAt = START + HOUR_MS) => {
    const legs = [[place, { lat: 46.2, lng: -7 }]];
    const now = { ...biscayPassage(null), legs, departureMs: START, onHand: onHand(windKn, hPa, fetchedAt) };
    return changesSince(onHand(15, 1020, START), reckonPassage(now), 0).map(({ type, severity }) => [
      type,
      severity,
    ]);
  };
  // Danger needs more than twice the threshold: 38 - 15 = 23 knots is over 20, and 1020 - 1009 =
  // 11 hPa is over 10.
  expect(changes(38, 1009)).toEqual([
    ['wind_increase', 'danger'],
    ['pressure_drop', 'danger'],
  ]);
  expect(changes(27, 1013)).toEqual([
    ['wind_increase', 'warning'],
    ['pressure_drop', 'warning'],
  ]);
  expect(changes(25, 1015)).toEqual([]); // just 10 knots, just 5 hPa
  expect(changes(38, 1009, START)).toEqual([]);
});
