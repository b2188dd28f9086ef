import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { lookUp } from '../../core/i18n/texts';
import { WEATHER_THRESHOLDS } from '../alertThresholds';
import type { WeatherOnHand } from '../at/weatherAt';
import { forecastForTests } from './forecastForTests';
import { dangersToTell, type WatchedPoint, watchWaypoints } from './routeWatch';

const START = Date.parse('2026-06-12T00:00Z');
const brest = { lat: 48.3, lng: -4.9 };
const horta = { lat: 38.5, lng: -28.7 };
const FRESH_MS = 30 * 60_000;

type Wind = (hour: number) => number;
const calm: Wind = () => 8;

/** A watch that is checked with a new forecast, or with the last one that came. */
function startWatch(waypoints = [brest]) {
  let points: WatchedPoint[] = [];
  let onHand: WeatherOnHand = { file: null, areas: [], points: [], climatology: null };
  const check = (hour: number, forecast?: Wind, hPa = 1020, at = waypoints) => {
    const nowMs = START + hour * HOUR_MS;
    if (forecast) {
      const hours = (i: number) => ({ windKn: forecast(i), hPa });
      const fetched = { fetchedAt: nowMs };
      onHand = { ...onHand, points: at.map((place) => forecastForTests(place, START, hours, fetched)) };
    }
    const before = points;
    const isNew = ({ fetchedAt }: { fetchedAt: number | null }) => nowMs - (fetchedAt ?? 0) < FRESH_MS;
    points = watchWaypoints(at, before, onHand, WEATHER_THRESHOLDS, isNew, nowMs);
    const listed = points.flatMap(({ alerts }) => alerts);
    const text = ({ message }: (typeof listed)[number]) => lookUp(message.text, 'en', message.values);
    return {
      listed: listed.map(text),
      told: dangersToTell(points, before).map(text),
      alerts: listed,
      points,
    };
  };
  return check;
}

test('a day with a passing gale: one notification when it comes, and an empty list when it is over', () => {
  const check = startWatch();
  const gale: Wind = (hour) => (hour >= 12 && hour < 18 ? 30 + hour : 8);
  const told: [number, string[]][] = [];
  const listed: number[] = [];
  for (let hour = 0; hour < 24; hour += 0.5) {
    const found = check(hour, gale);
    if (found.told.length > 0) told.push([hour, found.told]);
    if (found.listed.length > 0) listed.push(hour);
  }
  expect(told).toEqual([[12, ['Wind 42 kts at WPT 1']]]);
  expect([listed[0], listed.at(-1), listed.length]).toEqual([12, 17.5, 12]);
});

test('wind that goes up and down about a limit is one danger; hours later it is another', () => {
  const check = startWatch();
  const gusty: Wind = (hour) => (hour < 8 ? 29.8 + 0.4 * (hour % 2) : hour === 14 ? 31 : 8);
  const told = Array.from({ length: 18 }, (_, hour) => (check(hour, gusty).told.length > 0 ? [hour] : []));
  expect(told.flat()).toEqual([1, 14]);
});

test('a cut network ends no gale, and still lets the next one be heard', () => {
  const check = startWatch();
  const gales: Wind = (hour) => (hour === 12 || hour === 20 ? 36 : 8);
  expect(check(12, gales).listed).toEqual(['Wind 36 kts at WPT 1']);
  const cut = check(15);
  expect(cut.alerts).toMatchObject([{ severity: 'danger', checkedAt: START + 12 * HOUR_MS }]);
  expect(cut.told).toEqual([]);
  expect(cut.points).toMatchObject([{ checkedAt: START + 12 * HOUR_MS }]);
  expect(check(20).alerts).toMatchObject([{ checkedAt: START + 20 * HOUR_MS }]);
  expect(check(21, gales).listed).toEqual([]);
});

test('a worse forecast for the same hour is told, until there is another', () => {
  const check = startWatch();
  check(6, () => 15);
  const worse = check(7, () => 38, 1009);
  const found = ['Wind 38 kts at WPT 1', 'Wind +23 kts at WPT 1', 'Pressure -11 hPa at WPT 1'];
  expect(worse.listed).toEqual(found);
  expect(worse.told).toEqual(found);
  expect(check(7.2).listed).toEqual(found); // the same forecast, looked at again
  expect(check(8, () => 38, 1009).listed).toEqual(['Wind 38 kts at WPT 1']);
  expect(check(9, () => 48, 1004).listed).toEqual(['Wind 48 kts at WPT 1']); // just 10 knots, just 5 hPa
});

test('a moved waypoint takes its alerts along with it out of the list', () => {
  const check = startWatch();
  check(0, () => 22);
  expect(check(0.1, calm, 1020, [horta, brest]).listed).toEqual([]);
  check(0.2, () => 22, 1020, [horta, brest]);
  const moved = check(0.3, undefined, 1020, [{ lat: 30, lng: -28.7 }, horta]);
  expect(moved.listed).toEqual(['Wind 22 kts at WPT 2', 'Wind +14 kts at WPT 2']);
  expect(moved.points[0]).toMatchObject({ alerts: [], checkedAt: null });
});
