/*
 * Tests of the seasonal forecast from parsed input to drawn contours. `forecast` builds a small
 * pressure grid across 180°, and `contoursOf` sends it through `seasonalField` and
 * `seasonalAnomalyContours`, so most contour tests compare only levels and extents in degrees. The
 * others check which month is shown, how the two input formats are parsed, and which grids a map
 * view requests. Fixed times are passed in, so no result depends on the clock.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { monthOfText, monthToShow, SeasonalAnswer, type SeasonalForecast, seasonalFile } from './seasonal';
import { seasonalAnomalyContours } from './seasonalContours';
import { seasonalField } from './seasonalField';
import { nodeKey, nodesIn } from './seasonalNodes';

/** A pressure forecast on a grid of 5° across 180°. */
const forecast = (anomalyAt: (lat: number, lng: number) => number | null): SeasonalForecast => ({
  variable: 'mslp',
  issue: 0,
  months: [0],
  stepDeg: 5,
  widestDeg: 5,
  places: [-10, -5, 0, 5, 10].flatMap((lat) =>
    [165, 170, 175, 180, -175, -170].map((lng) => ({ lat, lng, anomalies: [anomalyAt(lat, lng)] })),
  ),
});

/**
 * Uses the month at index 0, and gives no contours when there is no field. Each ring alternates
 * longitude and latitude, so even positions go to `lngs` and odd ones to `lats`.
 */
function contoursOf(input: SeasonalForecast, isLand = (_lat: number, _lng: number) => false) {
  const field = seasonalField(input, 0, isLand);
  const contours = field ? seasonalAnomalyContours(field, input.variable) : [];
  return contours.map(({ level, rings }) => {
    const places = rings.flatMap((ring) => [...ring]);
    return { level, lngs: places.filter((_, i) => i % 2 === 0), lats: places.filter((_, i) => i % 2 === 1) };
  });
}
/**
 * Without values this gives [Infinity, -Infinity], whose middle is NaN, so an absent contour fails
 * the check of the middle.
 */
const spanOf = (degrees: readonly number[] = []) => [Math.min(...degrees), Math.max(...degrees)] as const;

test('contours lie around the place with the anomaly, also at 180°, and the outermost comes first', () => {
  // -3.2 reaches the levels 1, 2 and 3 of the pressure scale but not 4. No positive level is
  // reached, and levels without an area are dropped.
  const contours = contoursOf(forecast((lat, lng) => (lat === 5 && lng === 180 ? -3.2 : 0)));
  expect(contours.map(({ level }) => level)).toEqual([0, -1, -2, -3]); // level 0 covers all known data
  for (const [degrees, middle] of [
    [contours[3]?.lats, 5],
    [contours[3]?.lngs, 180],
  ] as const) {
    // Longitudes run on past 180°, so the mean is about 180 and not 0.
    const [from, to] = spanOf(degrees);
    expect((from + to) / 2).toBeCloseTo(middle, 0);
    expect(to - from).toBeLessThan(3);
  }
});

test('a contour that goes round the Earth has no gap', () => {
  // 72 places, 5° apart, go from -180 to 175 and so close the circle.
  const lngs = Array.from({ length: 72 }, (_, i) => 5 * i - 180);
  const places = [-5, 0, 5].flatMap((lat) => lngs.map((lng) => ({ lat, lng, anomalies: [1.5] })));
  // Index 1 is level 1, which 1.5 exceeds everywhere; index 0 is the known area.
  const [from, to] = spanOf(contoursOf({ ...forecast(() => null), places })[1]?.lngs);
  expect(to - from).toBeCloseTo(360, 6);
});

test('a contour ends at unknown water, but reaches the shore', () => {
  const unknown = forecast((_, lng) => (lng === 165 || lng === 170 ? null : 1.5));
  const from = (of: readonly { lngs: number[] }[]) => spanOf(of.flatMap(({ lngs }) => lngs))[0];
  expect(from(contoursOf(unknown))).toBe(175);
  // Now 165 and 170 are land. The contour crosses the square next to known water, as far as 170,
  // but not the one between two land nodes.
  expect(from(contoursOf(unknown, (_, lng) => lng > 160 && lng < 172))).toBe(170);
});

test('an additional place widens the contour near it, and leaves the known area as it is', () => {
  const wide = [0, 20, 40].flatMap((lat) =>
    [-60, -40, -20].map((lng) => ({ lat, lng, anomalies: [lng === -40 ? 3 : 0] })),
  );
  const grid = { ...forecast(() => null), stepDeg: 2.5, widestDeg: 20 };
  const before = contoursOf({ ...grid, places: wide });
  // The added place is the centre of a 20° square, a node of the next finer grid of 10°.
  const after = contoursOf({ ...grid, places: [...wide, { lat: 10, lng: -50, anomalies: [3] }] });
  expect(before[0]).toEqual(after[0]); // the known area is the same
  const west = (of: typeof before) => spanOf(of.find(({ level }) => level === 2)?.lngs)[0];
  expect(west(after)).toBeLessThan(west(before) - 5);
});

test('past months are skipped, and the next month is the default', () => {
  const months = ['2026-12', '2027-01', '2027-02'].map(monthOfText);
  const now = Date.parse('2026-12-24');
  expect(monthToShow({ months }, null, now)).toBe(1);
  expect(monthToShow({ months }, months[2] ?? 0, now)).toBe(2);
  // December has passed, so the choice is dropped. January is the present month, hence February at
  // index 2.
  expect(monthToShow({ months }, months[0] ?? 0, Date.parse('2027-01-02'))).toBe(2);
  expect(monthToShow({ months }, null, Date.parse('2027-06-02'))).toBeNull();
});

test('null values of the service stay null', () => {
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
  // A single point comes as a bare object, which the schema wraps in a list.
  expect(v.parse(SeasonalAnswer, point(1)).points).toHaveLength(1);
});

test('the forecast from a published climate file has its probabilities and grid spacing, but no damaged cells', () => {
  const cell = (lat: number, anomaly: number) => ({ lat, lng: 0, anomaly, tercile: 1, probability: 0.6 });
  const meta = { issueYear: 2026, issueMonth: 12 };
  // The last two entries lack required numbers and are dropped without failing the file.
  const months = [{ targetLabel: '2027-01', cells: [cell(2.5, 4), cell(0, 2), { lat: 5 }, null] }];
  expect(v.parse(seasonalFile('wind'), { meta, months })).toMatchObject({
    stepDeg: 2.5,
    issue: monthOfText('2026-12'),
    places: [{ anomalies: [4], odds: [{ tercile: 1, probability: 0.6 }] }, { anomalies: [2] }],
  });
});

// Steps run from coarse to fine, each half the one before. The view of the Earth is 400° wide, so
// it shows 160° to 200° twice and would reveal duplicates.
test.each([
  {
    why: 'a bay',
    view: { south: 43, west: -10, north: 49, east: 0, zoom: 7 },
    steps: [2.5],
  },
  {
    why: 'the Earth',
    view: { south: -80, west: -200, north: 80, east: 200, zoom: 2 },
    steps: [20, 10, 5],
  },
  {
    why: 'the Pacific',
    view: { south: -20, west: 160, north: 40, east: 240, zoom: 4 },
    steps: [10, 5],
  },
])('$why is requested on grids of $steps°, without duplicates in a grid', ({ view, steps }) => {
  const grids = nodesIn(view, (_, lng) => lng > 0 && lng < 120);
  expect(grids).toHaveLength(steps.length);
  for (const [i, nodes] of grids.entries()) {
    const step = steps[i] ?? 0;
    // The remainder of a negative multiple is -0, which `===` accepts as 0. A missing step becomes
    // 0, whose remainder is NaN, and fails.
    expect(nodes.every(({ lat, lng }) => lat % step === 0 && lng % step === 0)).toBe(true);
    expect(new Set(nodes.map(nodeKey)).size).toBe(nodes.length);
  }
});
