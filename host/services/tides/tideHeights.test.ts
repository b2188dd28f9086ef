/*
 * Runs the tide service from end to end, without mocks: a position and a time go in, and the
 * gauge, heights and remark that come out are compared with announced tides or with what is known
 * of the place. A wrong choice of gauge therefore shows up as a wrong name, a late high water or a
 * false range. Most tests ask `predictHeights` for one place; a few ask `heightGrid`, to check
 * that both agree on missing heights and remarks.
 */
import { expect, test } from 'vitest';
import { heightGrid, predictHeights } from './tideHeights';

const MINUTE_MS = 60_000;

test.each([
  // The "tide of the century", and two king tides that the harbours announced.
  ['Saint-Malo', 48.65, -2.03, '2015-03-21T19:08Z'],
  ['Brest', 48.38, -4.49, '2015-03-21T16:50Z'],
  ['San Francisco', 37.81, -122.47, '2022-12-23T18:22Z'],
  ['Sydney', -33.85, 151.23, '2022-01-02T22:25Z'],
])('high water is predicted to within ten minutes: %s', (_, lat, lng, highWater) => {
  const highWaterMs = Date.parse(highWater);
  // Three hours on either side at 2-minute steps leave room for one high water only, as lunar high
  // waters are over twelve hours apart.
  const { predictions } = predictHeights({
    lat,
    lng,
    time_start: new Date(highWaterMs - 180 * MINUTE_MS).toISOString(),
    time_end: new Date(highWaterMs + 180 * MINUTE_MS).toISOString(),
    step_minutes: 2,
  });
  // Heights are rounded to millimetres, so neighbours at the top can be equal; `>` then keeps the
  // earliest. Without predictions `reduce` throws, which fails the test too.
  const highest = predictions.reduce((best, next) => (next.height_m > best.height_m ? next : best));
  expect(Math.abs(Date.parse(highest.time) - highWaterMs)).toBeLessThanOrEqual(10 * MINUTE_MS);
});

test.each([
  // The secondary ports here refer to San Diego and Samoa, which have other time zones.
  ['Puerto Vallarta', 20.65, -105.25, 'Puerto Vallarta Flotador'],
  ['Taiohae', -8.92, -140.1, 'Nuku Hiva'],
])(
  'a gauge is preferred to a secondary port whose standard port has another time zone: %s',
  (_, lat, lng, name) => {
    const day = { time_start: '2026-12-24T00:00:00Z', time_end: '2026-12-25T00:00:00Z', step_minutes: 60 };
    expect(predictHeights({ lat, lng, ...day }).station?.name).toBe(name);
  },
);

test.each([
  // Heights that the national tide tables announced. Above LAT, the database's datum there, they would be 0.3 to 1 m greater.
  ['Balboa', 8.95, -79.57, '2025-08-13', [5.09]],
  ['Acajutla', 13.58, -89.83, '2016-09-19', [2.2, -0.3]],
])('heights count from the zero of the country’s charts: %s', (_, lat, lng, date, published) => {
  const day = { time_start: `${date}T00:00:00Z`, time_end: `${date}T23:50:00Z`, step_minutes: 10 };
  const heights = predictHeights({ lat, lng, ...day }).predictions.map(({ height_m }) => height_m);
  // Same order as `published`: highest, then lowest. Balboa lists one height, so only its highest
  // is compared.
  const extremes = [Math.max(...heights), Math.min(...heights)];
  published.forEach((heightM, i) => {
    expect(Math.abs((extremes[i] as number) - heightM)).toBeLessThan(0.2);
  });
});

test('there is no height far from all gauges, and a grid can cross 180°', () => {
  const time = '2026-01-01T00:00:00Z';
  const ocean = { lat: 45, lng: -30, time_start: time, time_end: '2026-01-02T00:00:00Z', step_minutes: 60 };
  expect(predictHeights(ocean)).toEqual({ predictions: [] });
  // Suva, and the open sea east of Fiji at 181.4°, which is 178.6° W.
  const grid = heightGrid({
    bounds: { south: -18.2, north: -18.2, west: 178.4, east: 181.4 },
    time,
    resolution: 3,
  });
  // Longitudes stay as requested, 181.4 and not -178.6, so that they keep rising across 180°; they
  // are folded only to look up water and gauges.
  expect(grid.lngs).toEqual([178.4, 181.4]);
  expect(grid.rows).toEqual([[expect.any(Number), null]]);
  // Only the first place has a gauge, so the minimum over the gauges used is its height.
  expect(grid.min_height).toBe(grid.rows[0]?.[0]);
});

test.each([
  ['Brunsbüttel, where the nearest gauge stands in the canal', 53.885, 9.14, 2.5],
  ['Saint John, where the nearest gauge stands above the falls', 45.27, -66.06, 5],
])('a gauge without a tide is ignored at %s', (_, lat, lng, leastM) => {
  const day = { time_start: '2026-12-24T00:00:00Z', time_end: '2026-12-24T13:00:00Z', step_minutes: 30 };
  const heights = predictHeights({ lat, lng, ...day }).predictions.map(({ height_m }) => height_m);
  // Thirteen hours hold a high and a low water, so the difference is the tide's range; a gauge
  // behind a lock would give an almost flat curve.
  expect(Math.max(...heights) - Math.min(...heights)).toBeGreaterThan(leastM);
});

test('the tide at Nuku’alofa is the same in the port and at the anchorage two miles to the east', () => {
  const heightsAt = (lng: number) =>
    predictHeights({ lat: -21.133, lng, ...DAY }).predictions.map(({ height_m }) => height_m);
  const [port, anchorage] = [heightsAt(-175.2), heightsAt(-175.165)];
  // Needed before the next check: `Math.max` of no differences is -Infinity, which would pass.
  expect(port).toHaveLength(14);
  expect(Math.max(...port.map((height, i) => Math.abs(height - (anchorage[i] ?? 0))))).toBeLessThan(0.2);
});

/**
 * Hourly steps with both ends included give 14 heights. The test above can use this constant
 * because its callback runs after the whole module has been evaluated.
 */
const DAY = { time_start: '2026-12-24T00:00:00Z', time_end: '2026-12-24T13:00:00Z', step_minutes: 60 };

test.each([
  ['Veere', 51.55, 3.67, 'Veerse Meer'],
  ['Brouwershaven', 51.74, 3.91, 'Grevelingenmeer'],
  ['the Volkerak', 51.67, 4.3, 'Volkerak'],
  ['Hellevoetsluis', 51.82, 4.13, 'Haringvliet'],
  ['Amsterdam', 52.38, 4.91, 'Noordzeekanaal'],
  ['Enkhuizen', 52.7, 5.3, 'IJsselmeer'],
  ['the Lauwersmeer', 53.37, 6.2, 'Lauwersmeer'],
  ['the Rance', 48.55, -2, 'Rance'],
  ['Cardiff Bay', 51.46, -3.175, 'Cardiff Bay'],
  ['Lake Washington', 47.6, -122.25, 'Lake Washington'],
  ['the Charles River', 42.36, -71.09, 'Charles River'],
])('an enclosed water has a remark and no height: %s', (_, lat, lng, name) => {
  const tide = predictHeights({ lat, lng, ...DAY });
  // Both texts of the remark must name the water, the second perhaps in short: "Washington" is
  // enough for Lake Washington.
  expect(tide).toEqual({
    predictions: [],
    remark: [
      expect.stringContaining(name),
      expect.stringContaining(name.replace('Cardiff Bay', 'Cardiff').replace('Lake ', '')),
    ],
  });
  const grid = heightGrid({
    bounds: { south: lat, north: lat, west: lng, east: lng },
    time: DAY.time_start,
    resolution: 1,
  });
  // The remark also keeps `heightGrid` from falling back to the gauge nearest the middle of the
  // view, so the minimum stays null.
  expect(grid).toMatchObject({ rows: [[null]], min_height: null, remarks: [tide.remark] });
});

test.each([
  ['Lymington, between gauges with quite different heights', 50.751, -1.528, 4, false],
  ['Boulogne, which has its own gauge', 50.73, 1.57, 0, false],
  ['Newcastle, up a river', 54.97, -1.6, 0, true],
])('a place without a gauge gets the heights of those around it: %s', (_, lat, lng, others, isOutOfRange) => {
  const tide = predictHeights({ lat, lng, ...DAY });
  expect(tide.other_stations).toHaveLength(others);
  expect(tide.is_out_of_range).toBe(isOutOfRange);
  // The margin `SAME_TIDE_MS` adds five hourly steps at each end: 14 + 10 = 24 heights.
  for (const { predictions } of tide.other_stations ?? []) expect(predictions).toHaveLength(14 + 10);
});

test('the Golfe du Morbihan has a remark and the heights of the gauge outside; Saint-Malo and the Oosterschelde have no remark', () => {
  const vannes = predictHeights({ lat: 47.6, lng: -2.8, ...DAY });
  expect(vannes.station).toMatchObject({ name: 'Le Crouesty', is_elsewhere: true });
  expect(vannes.remark?.[0]).toContain('two hours');
  // True for an enclosed water that still has a sea tide, whatever gauge is chosen.
  expect(vannes.is_out_of_range).toBe(true);
  for (const [lat, lng] of [
    [48.64, -2.03],
    [51.6, 3.95],
  ] as const) {
    const tide = predictHeights({ lat, lng, ...DAY });
    expect(tide.predictions).not.toEqual([]);
    expect(tide.remark).toBeUndefined();
  }
});
