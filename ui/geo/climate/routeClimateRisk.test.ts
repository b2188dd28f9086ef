/*
 * Checks how a route is split into legs, each with a month, a risk level and alerts for cyclones
 * and doldrums. The month follows from the departure month and the time to the middle of the leg,
 * which comes from distance and speed or from given times. Risk and alerts are those of that month
 * and take in the whole leg, not just its middle.
 */
import { expect, test } from 'vitest';
import { lookUp } from '../../core/i18n/texts';
import { analyzeRouteLegs, monthRisk } from './routeClimateRisk';

const CYCLONE = 'Cyclone season';
const DOLDRUMS = 'ITCZ / Doldrums — expect squalls & calms';

/** A short leg around a position. */
const legAt = (lat: number, lng: number) => ({
  waypoints: [
    { lat, lng: lng - 1 },
    { lat, lng: lng + 1 > 180 ? lng - 359 : lng + 1 },
  ],
});

// Two months at one place show that alerts follow the season, as off Guadeloupe in September and
// December. The cases at 176°, 180° and -174° share one basin, which thus spans the date line.
test.each([
  {
    where: 'off Guadeloupe',
    lat: 15,
    lng: -60,
    month: 9,
    alerts: [`${CYCLONE} (N Atlantic / Caribbean)`, DOLDRUMS],
  },
  { where: 'off Guadeloupe', lat: 15, lng: -60, month: 12, alerts: [] },
  { where: 'on the rim of the doldrums', lat: 18, lng: 0, month: 7, alerts: [DOLDRUMS] },
  {
    where: 'on the rim of the cyclone basin',
    lat: 35,
    lng: -15,
    month: 8,
    alerts: [`${CYCLONE} (N Atlantic / Caribbean)`],
  },
  { where: 'off Newport', lat: 41, lng: -71, month: 9, alerts: [`${CYCLONE} (N Atlantic / Caribbean)`] },
  { where: 'off the Azores', lat: 39, lng: -28, month: 9, alerts: [] },
  { where: 'off Hawaii', lat: 20, lng: -157, month: 8, alerts: [`${CYCLONE} (E Pacific)`] },
  { where: 'off Manila', lat: 14, lng: 119, month: 12, alerts: [`${CYCLONE} (W Pacific (typhoons))`] },
  { where: 'west of Fiji', lat: -18, lng: 176, month: 2, alerts: [`${CYCLONE} (SW Pacific / Australia)`] },
  {
    where: 'across the date line',
    lat: -18,
    lng: 180,
    month: 2,
    alerts: [`${CYCLONE} (SW Pacific / Australia)`],
  },
  { where: 'off Tonga', lat: -19, lng: -174, month: 1, alerts: [`${CYCLONE} (SW Pacific / Australia)`] },
  { where: 'off Tonga', lat: -19, lng: -174, month: 7, alerts: [] },
  { where: 'east of Tahiti', lat: -18, lng: -145, month: 1, alerts: [`${CYCLONE} (SW Pacific / Australia)`] },
])('a leg $where in month $month has the alerts $alerts', ({ lat, lng, month, alerts }) => {
  const [leg] = analyzeRouteLegs(legAt(lat, lng), month);
  // Compares the whole list in order, so an extra alert fails too.
  expect(leg?.alerts.map(({ label }) => lookUp(label, 'en'))).toEqual(alerts);
});

test('a leg is assigned to the month in which the boat is half-way along it, also over the new year', () => {
  /** A route along the equator at 6 knots, with waypoints that are reached on these days. */
  const eastward = (days: number[]) => ({
    waypoints: [0, ...days].map((day) => ({ lat: 0, lng: -30 + (day * 144) / 60.04 })),
  });
  // No speed is passed, and the days fit the default of 6 kn: 144 miles a day, or 144 / 60.04 ≈
  // 2.4° of longitude on the equator.
  const legs = analyzeRouteLegs(eastward([5, 40, 50]), 12);
  expect(legs.map((leg) => leg.fromMonth)).toEqual([12, 12, 1]); // middles on days 2.5, 22.5 and 45; a month counts as 30 days
  expect(legs.map((leg) => Math.round(leg.daysFromDeparture))).toEqual([0, 5, 40]);
  expect(legs[0]?.distanceNm).toBeCloseTo(720, 0);
  // One waypoint makes no leg.
  expect(analyzeRouteLegs({ waypoints: [{ lat: 0, lng: 0 }] }, 1)).toEqual([]);
});

test('gales raise the risk: the North Atlantic in January and in July', () => {
  const toIreland = { waypoints: [{ lat: 48, lng: -40 }, { lat: 51, lng: -12 }] }; // biome-ignore format: one leg
  expect(analyzeRouteLegs(toIreland, 1)[0]?.risk).toBe('high');
  expect(analyzeRouteLegs(toIreland, 7)[0]?.risk).toBe('low');
});

test('a long leg has the risk of its worst part: Biscay in January, the hurricanes off Mexico', () => {
  const leg = (from: [number, number], to: [number, number], month: number) =>
    analyzeRouteLegs({ waypoints: [from, to].map(([lat, lng]) => ({ lat, lng })) }, month)[0];
  // The leg runs from Biscay to the Caribbean, so its middle lies far out in the Atlantic, and
  // looking there alone could miss the winter gales at its start.
  expect(leg([47.5, -3.6], [14.5, -60.8], 1)?.risk).toBe('high');
  const fromMexico = leg([20, -106], [-9, -139], 9);
  expect(fromMexico?.alerts.map(({ type }) => type)).toEqual(['cyclone', 'itcz']);
});

// The limits themselves belong to the lower level: 10 % of gales is medium and 10.5 % high, waves
// of 4 m are medium and of 4.1 m high. Either value alone is enough to raise the risk.
test.each([
  [10, 2, 'medium'],
  [10.5, 2, 'high'],
  [5, 2.5, 'low'],
  [0, 4, 'medium'],
  [0, 4.1, 'high'],
])('%d percent of gales and waves of %d m are a %s risk', (galesPercent, waveHeight, risk) =>
  expect(monthRisk({ galesPercent, waveHeight })).toBe(risk),
);

test('calculated arrival times take precedence over those from distance and speed', () => {
  const start = Date.UTC(2025, 11, 1);
  const end = Date.UTC(2026, 0, 30);
  const legs = [
    { distanceNm: 1000, startMs: start, endMs: end },
    { distanceNm: 1000, startMs: end, endMs: end + 1 },
  ];
  const waypoints = [0, 16, 32].map((lng) => ({ lat: 0, lng }));
  // The first leg lasts 60 days, so its middle is day 30, which counts as January at 30 days a
  // month; the second starts on day 60, in February. At 6 kn, 1000 miles take about 7 days, and
  // both legs would be in December.
  expect(analyzeRouteLegs({ waypoints }, 12, 6, legs).map(({ fromMonth }) => fromMonth)).toEqual([1, 2]);
});
