import * as v from 'valibot';
import { expect, test } from 'vitest';
import { monthOfText, monthToShow, SeasonalAnswer, type SeasonalForecast, seasonalFile } from './seasonal';
import { seasonalAnomalyContours } from './seasonalContours';
import { nodesIn } from './seasonalNodes';

/** A grid of 5° across 180°, on which `at` tells the pressure's anomaly. */
const forecast = (at: (lat: number, lng: number) => number | null): SeasonalForecast => ({
  variable: 'mslp',
  issue: 0,
  months: [0],
  stepDeg: 5,
  places: [-10, -5, 0, 5, 10].flatMap((lat) =>
    [165, 170, 175, 180, -175, -170].map((lng) => ({ lat, lng, anomalies: [at(lat, lng)] })),
  ),
});

test('a contour lies on its place, across 180° too, and outer ones are drawn first', () => {
  const found = seasonalAnomalyContours(
    forecast((lat, lng) => (lat === 5 && lng === 180 ? -3.2 : 0)),
    0,
  );
  expect(found.map(({ level }) => level)).toEqual([0, -1, -2, -3]); // all that is known comes first
  const ring = found[3]?.rings[0] ?? [];
  const middle = (i: 0 | 1) =>
    (Math.min(...ring.map((point) => point[i])) + Math.max(...ring.map((point) => point[i]))) / 2;
  expect([middle(0), middle(1)]).toEqual([expect.closeTo(5, 6), expect.closeTo(180, 6)]);
});

test('round the Earth a contour has no gap and no seam', () => {
  const lngs = Array.from({ length: 72 }, (_, i) => 5 * i - 180);
  const places = [-5, 0, 5].flatMap((lat) => lngs.map((lng) => ({ lat, lng, anomalies: [1.5] })));
  const [, found] = seasonalAnomalyContours({ ...forecast(() => null), places }, 0);
  const ring = found?.rings[0]?.map(([, lng]) => lng) ?? [];
  expect(Math.max(...ring) - Math.min(...ring)).toBeCloseTo(360, 6);
});

test('a contour ends where nothing is known, and isn’t drawn towards 0 there', () => {
  const found = seasonalAnomalyContours(
    forecast((_, lng) => (lng === 165 || lng === 170 ? null : 1.5)),
    0,
  );
  const lngs = found.flatMap(({ rings }) => rings.flat().map(([, lng]) => lng));
  expect(Math.min(...lngs)).toBeGreaterThanOrEqual(172.5);
});

test('months that have passed aren’t offered, and the next one is shown first', () => {
  const months = ['2026-12', '2027-01', '2027-02'].map(monthOfText);
  const now = Date.parse('2026-12-24');
  expect(monthToShow({ months }, null, now)).toBe(1);
  expect(monthToShow({ months }, months[2] ?? 0, now)).toBe(2);
  expect(monthToShow({ months }, months[0] ?? 0, Date.parse('2027-01-02'))).toBe(2);
  expect(monthToShow({ months }, null, Date.parse('2027-06-02'))).toBeNull();
});

test('the service’s nulls stay unknown', () => {
  const point = (sst: number | null) => ({
    monthly: {
      time: ['2026-12-01', '2027-01-01'],
      wind_speed_10m_anomaly: [0.8, -1],
      sea_surface_temperature_anomaly: [sst, null],
      pressure_msl_anomaly: [1, 2],
    },
  });
  const { months, points } = v.parse(SeasonalAnswer, [point(1.5), point(null)]);
  expect(months).toEqual([monthOfText('2026-12'), monthOfText('2027-01')]);
  expect(points.map(({ sst }) => sst)).toEqual([
    [1.5, null],
    [null, null],
  ]);
  expect(v.parse(SeasonalAnswer, point(1)).points).toHaveLength(1);
});

test('a published file keeps its odds, its grid tells its step, and damaged cells are unknown', () => {
  const cell = (lat: number, anomaly: number) => ({ lat, lng: 0, anomaly, tercile: 1, probability: 0.6 });
  const meta = { issueYear: 2026, issueMonth: 12 };
  const months = [{ targetLabel: '2027-01', cells: [cell(2.5, 4), cell(0, 2), { lat: 5 }, null] }];
  expect(v.parse(seasonalFile('wind'), { meta, months })).toMatchObject({
    stepDeg: 2.5,
    issue: monthOfText('2026-12'),
    places: [{ anomalies: [4], odds: [{ tercile: 1, probability: 0.6 }] }, { anomalies: [2] }],
  });
});

test.each([
  { why: 'a bay', view: { south: 43, west: -10, north: 49, east: 0 }, stepDeg: 2.5 },
  { why: 'the Earth', view: { south: -80, west: -200, north: 80, east: 200 }, stepDeg: 20 },
  { why: 'the Pacific', view: { south: -40, west: 140, north: 40, east: 240 }, stepDeg: 10 },
])('$why is asked for every $stepDeg°', ({ view, stepDeg }) => {
  const found = nodesIn(view, (_, lng) => lng > 0 && lng < 120);
  expect(found.stepDeg).toBe(stepDeg);
  expect(found.nodes.length).toBeLessThanOrEqual(100);
  expect(new Set(found.nodes.map(({ lat, lng }) => `${lat},${lng}`)).size).toBe(found.nodes.length);
});
