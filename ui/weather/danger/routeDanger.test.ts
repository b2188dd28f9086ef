/*
 * Checks the judging of a route and the two ways of placing samples along it. Made-up forecasts
 * are fair except where a test changes an hour, so each expected alert or gap can be traced to
 * that change. `onHand` wraps such forecasts, `judge` runs the check with defaults, and `check`
 * does both for one place. Hours in the forecasts count from midnight UTC of `TODAY`.
 */
import { expect, test } from 'vitest';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { WEATHER_THRESHOLDS } from '../alertThresholds';
import type { WeatherOnHand } from '../at/weatherAt';
import { alertSamplePoints, resampleRouteEveryNm } from './alongRoute';
import { forecastForTests } from './forecastForTests';
import { checkRouteDanger, type RouteToJudge } from './routeDanger';

const TODAY = Date.parse('2026-06-12T00:00Z');
/**
 * 18:30, so judging starts at 18:00: today has 6 hours left, and with six full days that makes
 * 150.
 */
const NOW = TODAY + 18.5 * HOUR_MS;
const onHand = (...points: WeatherOnHand['points'][]): WeatherOnHand => ({
  ...{ file: null, areas: [], climatology: null },
  points: points.flatMap((some) => [...some]),
});
const place = { lat: 45, lng: -10, index: 0, name: 'Biscay' };
/**
 * `more` is spread last and so replaces any default.
 */
const judge = (weather: WeatherOnHand, more: Partial<RouteToJudge> = {}) =>
  checkRouteDanger({
    places: [place],
    onHand: weather,
    limits: WEATHER_THRESHOLDS,
    nowMs: NOW,
    momentMs: null,
    ...more,
  });
const check = (...points: Parameters<typeof forecastForTests>[2][]) =>
  judge(onHand(points.map((hourAt) => forecastForTests(place, TODAY, hourAt))));

test('a fair week is clear, and only a whole one', async () => {
  // One place times seven days gives 7 asked.
  expect(await check(() => ({}))).toMatchObject({ alerts: [], unknown: [], asked: 7 });
  // Hour 151 is 07:00 on the 18th (144 hours are six days), so the gap falls on the last day
  // alone.
  const withoutWaves = await check((hour) => (hour > 150 ? { wavesM: null } : {}));
  expect(withoutWaves.unknown).toEqual([{ place, days: ['2026-06-18'], lacks: ['sea'] }]);
  expect((await check()).unknown[0]?.days).toHaveLength(7);
  // A forecast that starts a day earlier also ends a day earlier, which leaves the seventh day
  // open.
  const yesterdays = forecastForTests(place, TODAY - DAY_MS);
  const { unknown } = await judge(onHand([yesterdays]));
  expect(unknown[0]?.days).toEqual(['2026-06-18']);
});

// Hour 50 is 02:00 on the 14th, and hour 20 is 20:00 today, still ahead. Hour 9 has passed by
// 18:00, so that gale must not be listed.
test.each([
  { why: 'a night of high waves', hours: [50], of: { wavesM: 5 }, day: '2026-06-14', severity: 'danger' },
  { why: 'a limit that is reached', hours: [20], of: { windKn: 20 }, day: '2026-06-12', severity: 'warning' },
  { why: 'a storm’s pressure', hours: [30], of: { hPa: 994 }, day: '2026-06-13', severity: 'danger' },
  { why: 'a gale of this morning', hours: [9], of: { windKn: 40 }, day: undefined, severity: undefined },
])('$why is listed on $day', async ({ hours, of, day, severity }) => {
  const { alerts } = await check((hour) => (hours.includes(hour) ? of : {}));
  expect(alerts.map((alert) => [alert.day, alert.severity])).toEqual(day ? [[day, severity]] : []);
});

test('a gust that nobody forecast is not clear, unless a file never tells gusts', async () => {
  const gustless = forecastForTests(place, TODAY, (hour) => (hour === 30 ? { gustKn: null } : {}));
  const { unknown, alerts } = await judge(onHand([gustless]));
  expect(unknown).toEqual([{ place, days: ['2026-06-13'], lacks: ['gusts'] }]);
  // A missing gust is a gap and not an alert.
  expect(alerts).toEqual([]);
  // A grid of a single point, exactly at the test place.
  const grid = { rows: 1, columns: 1, firstLat: 45, firstLng: -10, latStep: 1, lngStep: 1 };
  const fields = { windU: Float32Array.of(5), windV: Float32Array.of(0) };
  const timeSteps = [{ referenceTime: TODAY, forecastHour: 0, grid, fields }];
  const file = { filename: 'wind.grb', parameters: [], timeSteps };
  const ofFile = await judge(
    { ...onHand([forecastForTests(place, TODAY)]), file }, // the sea and the pressure are the service's
    { momentMs: TODAY },
  );
  // The file's missing gusts are told through `lacksGusts` and kept out of `unknown`, which would
  // otherwise hold this place.
  expect(ofFile).toMatchObject({ unknown: [], lacksGusts: true });
});

test('a high sea is told also when the wind is unknown', async () => {
  // Emptying `hours` takes away wind and pressure but leaves the waves.
  const sea = { ...forecastForTests(place, TODAY, () => ({ wavesM: 6 })), hours: [] };
  const { alerts, unknown } = await judge(onHand([sea]));
  expect(alerts).toHaveLength(7);
  expect(alerts[0]).toMatchObject({ severity: 'danger', forecast: { waveHeight: 6, windSpeed: null } });
  // Gusts aren't listed: they count as lacking only where the wind itself is known.
  expect(unknown).toMatchObject([{ lacks: ['wind', 'pressure'] }]);
});

test('a moment is judged alone, and says where nothing is known', async () => {
  const gale = forecastForTests(place, TODAY, (hour) => (hour === 30 ? { windKn: 36 } : {}));
  const far = { lat: 20, lng: -40, index: 1, name: 'Far' };
  const at = (hour: number) =>
    judge(onHand([gale]), { places: [place, far], momentMs: TODAY + hour * HOUR_MS });
  // Hour 29 is one hour before the gale, which must not spill over. Two places at one moment make
  // 2 asked.
  expect(await at(29)).toMatchObject({ alerts: [], unknown: [{ place: far }], asked: 2 });
  expect((await at(30)).alerts).toMatchObject([
    { waypointName: 'Biscay', severity: 'danger', forecast: { windSpeed: 36 } },
  ]);
});

test('a long leg is looked at everywhere, also across 180°', () => {
  // The short way is 50° eastwards across 180°. The second point has no name and gets "WPT 2".
  const points = alertSamplePoints([
    { lat: -20, lng: 160, name: 'Nouméa' },
    { lat: -18, lng: -150 },
  ]);
  // Waypoints come first, then 15 places between them, from 16 parts of about 177 NM; 8 parts
  // would leave some 354 NM, above the limit of 300. The exact middle carries no distance, so it
  // is optional in the pattern.
  expect(points.map(({ name }) => name)).toEqual([
    ...['Nouméa', 'WPT 2', 'Mid Nouméa→WPT 2 177 NM'],
    ...Array.from({ length: 14 }, () => expect.stringMatching(/^Mid Nouméa→WPT 2( \d+ NM)?$/)),
  ]);
  // Moves the second waypoint to the end, to measure the gaps in sailing order.
  const inOrder = [points[0], ...points.slice(2), points[1]] as LatLng[];
  const gaps = inOrder.slice(1).map((to, i) => {
    const from = inOrder[i] as LatLng;
    return haversineNm(from.lat, from.lng, to.lat, to.lng);
  });
  expect(Math.max(...gaps)).toBeLessThan(300);
  // Two degrees apart across 180°, which is a short leg. A plain subtraction would see 358° and
  // cut it up.
  expect(
    alertSamplePoints([
      { lat: 0, lng: 179 },
      { lat: 0, lng: -179 },
    ]),
  ).toHaveLength(2);
});

// The distance since the last sample carries over legs: after 30 NM, the next sample stands 20 NM
// into the second leg. The end is added only if it is more than 5 NM from the last sample, so 102
// adds none and 110 does.
test.each([
  { why: 'a straight route', legsNm: [120], samplesNm: [0, 50, 100, 120] },
  { why: 'one that ends beside a sample', legsNm: [102], samplesNm: [0, 50, 100] },
  { why: 'legs that hold none', legsNm: [30, 30, 20, 30], samplesNm: [0, 50, 100, 110] },
  { why: 'a doubled waypoint', legsNm: [60, 0, 30], samplesNm: [0, 50, 90] },
])('samples stand every 50 NM on $why', ({ legsNm, samplesNm }) => {
  const NM_PER_DEGREE = haversineNm(0, 0, 1, 0);
  // Running totals: legs of 30, 30, 20 and 30 put waypoints at 0, 30, 60, 80 and 110 NM.
  const ends = [0, ...legsNm.map((_, i) => legsNm.slice(0, i + 1).reduce((sum, nm) => sum + nm))];
  const samples = resampleRouteEveryNm(
    ends.map((nm) => ({ lat: nm / NM_PER_DEGREE, lng: 179 })),
    50,
  );
  // All points lie on one meridian, so latitude converts straight back to miles.
  expect(samples.map(({ lat }) => Math.round(lat * NM_PER_DEGREE))).toEqual(samplesNm);
});
