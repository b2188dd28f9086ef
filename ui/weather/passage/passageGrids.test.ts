/*
 * Checks how weather grids for the route search are made from GRIB files, forecasts on board and
 * climate data, by asking the finished grid for its weather at places and times. One file goes
 * straight through `gribToWeatherGrid`; where several sources compete, `searchedIn` passes them to
 * `gridOnBoard`. Some tests instead call `completeSeries` on series that they fill by hand. They
 * share `START`, `path` and the small file that `file` builds anew at each call, so a test may
 * overwrite its values without harm to the others.
 */
import { beforeAll, expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { loadClimatology } from '../../geo/climate/climatology';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { forecastForTests } from '../at/forecastForTests';
import { type LoadedWeather, loadedWeatherForWarnings } from '../at/weatherAt';
import type { GribFile, GribPoint, GribTimeStep } from '../grib/decode/gribFile';
import { interpolateGribPoints } from '../grib/decode/interpolateGrib';
import { withTotalSea } from '../grib/files/totalSea';
import { buildClimateGrid } from './climateGrid';
import { gribToWeatherGrid } from './gribWeatherGrid';
import { gridOnBoard } from './gridOnBoard';
import { completeSeries, hasWindGaps, latticeAround } from './lattice';
import { type WeatherGrid, type Wind, weatherGridFromSummary } from './weatherGrid';

/**
 * Months count from zero, so this is the first of June.
 */
const START = Date.UTC(2026, 5, 1);
const path = [
  { lat: 46, lng: -12 },
  { lat: 44, lng: -9 },
];

// `partOfFiles` awaits the land before it completes its series; the tests that call
// `completeSeries` themselves rely on this line for it.
beforeAll(ensureLandLoaded);

/** A file with two steps: a westerly of 10 m/s, three hours later a southerly of 20 m/s and a low. */
function file(change: Partial<GribTimeStep> = {}): GribFile {
  // Nodes from 52° down to 40° north and from 20° to 4° west, 221 in all; `path` lies well inside.
  const grid = { rows: 13, columns: 17, firstLat: 52, firstLng: -20, latStep: -1, lngStep: 1 };
  const field = (value: number) => new Float32Array(grid.rows * grid.columns).fill(value);
  const steps = [
    { windU: field(10), windV: field(0), pressure: field(1000) },
    { windU: field(0), windV: field(20), pressure: field(970) },
  ];
  // `change` comes last and applies to both steps. It replaces `fields` as a whole: a test that
  // passes only wind gets a file without pressure.
  const timeSteps = steps.map((fields, i) => ({
    referenceTime: START,
    forecastHour: 3 * i,
    grid,
    fields,
    ...change,
  }));
  return { filename: 'a.grb', timeSteps, parameters: [] };
}

test('the wind of a GRIB file is interpolated between its steps, unknown before and after, and has no invented gusts', async () => {
  const grid = await gribToWeatherGrid(file(), path, START);
  expect(grid?.getWindAt(45, -10, START)).toMatchObject({
    speed: expect.closeTo(19.44, 1), // 10 m/s in knots
    direction: expect.closeTo(270, 3),
  });
  // Speed and direction are interpolated separately: 15 m/s, or 29.16 knots, from halfway between
  // 270° and 180°. The mean of the two vectors would be only 11.2 m/s and hide how hard it blows
  // while the wind shifts.
  expect(grid?.getWindAt(45, -10, START + 1.5 * HOUR_MS)).toMatchObject({
    speed: expect.closeTo(29.16, 1),
    direction: expect.closeTo(225, 3),
    gust: null,
  });
  expect(grid?.getPressureAt(45, -10, START + 1.5 * HOUR_MS)).toBeCloseTo(985);
  // The steps are at 0 and 3 hours, so both times lie one hour outside, and nothing is
  // extrapolated.
  for (const hours of [-1, 4]) expect(grid?.getWindAt(45, -10, START + hours * HOUR_MS)).toBeNull();
  expect(grid?.getWindAt(45, 170, START)).toBeNull();
});

test('a gap in a file stays unknown at sea, and ashore gets the wind from off the coast', async () => {
  const gribFile = file();
  // Both steps get the gaps, so that neither can fill them for the other. Rows count southward
  // from 52° and columns eastward from 20° west: 46° north, 11° west is 6 × 17 + 9 = 111.
  for (const { grid, fields } of gribFile.timeSteps) {
    for (const [lat, lng] of [
      [46, -11],
      [43, -6], // in Asturias
    ] as const)
      (fields.windU as Float32Array)[(52 - lat) * grid.columns + lng + 20] = Number.NaN;
  }
  const grid = await gribToWeatherGrid(gribFile, path, START);
  expect(grid && hasWindGaps(grid)).toBe(true);
  // The middle of a cell with the unknown node at one corner: three known corners aren't enough.
  // The next place lies on the cell's southern edge, between two known nodes, and has its wind.
  expect(grid?.getWindAt(45.5, -10.5, START)).toBeNull();
  expect(grid?.getWindAt(45, -10.5, START)?.speed).toBeCloseTo(19.44, 1);
  expect(grid?.getWindAt(43.2, -6.2, START)?.speed).toBeCloseTo(19.44, 1);
});

// Heights add up as the root of the sum of squares. If one part is unknown the other counts alone,
// and in a flat calm only the height is checked.
test.each([
  { swellM: 2, windWaveM: 1.5, sea: { height: 2.5, direction: 300 } }, // √(2² + 1.5²)
  { swellM: 1, windWaveM: Number.NaN, sea: { height: 1, direction: 300 } },
  { swellM: 0, windWaveM: 0, sea: { height: 0 } },
])(
  '$windWaveM m of wind waves and $swellM m of swell are combined to total waves, which are unknown after the last step that has them',
  async (parts) => {
    const gribFile = file();
    const field = (value: number) => new Float32Array(221).fill(value);
    // Only the first step gets waves. The wind goes on for three hours, but the sea ends at
    // `START`.
    Object.assign(gribFile.timeSteps[0]?.fields ?? {}, {
      windWaveHeight: field(parts.windWaveM),
      windWaveDirection: field(200),
      swellHeight: field(parts.swellM),
      swellDirection: field(300),
    });
    const grid = await gribToWeatherGrid(withTotalSea(gribFile), path, START);
    expect(grid?.getWavesAt(45, -10, START)).toMatchObject(parts.sea);
    expect(grid?.getWavesAt(45, -10, START + HOUR_MS)).toBeNull();
    expect(grid?.seaEndMs).toBe(START);
  },
);

/** The grid of the route search along `path`. */
const searchedIn = (
  onHand: Omit<LoadedWeather, 'areas'> & Partial<LoadedWeather>,
  forecast: WeatherGrid | null = null,
) => gridOnBoard(loadedWeatherForWarnings({ areas: [], ...onHand }, START), path, START, forecast, 'usual');

test('where a file has no gusts and no waves, the route search knows those of the forecasts on board', async () => {
  const forecast = forecastForTests({ lat: 45, lng: -10 }, START, () => ({
    windKn: 18,
    gustKn: 30,
    wavesM: 7,
  }));
  const grid = await searchedIn({ file: file(), points: [forecast] });
  // One answer from two sources: the speed is the file's 10 m/s, the gust that of the forecast.
  expect(grid?.getWindAt(45, -10, START)).toMatchObject({
    speed: expect.closeTo(19.4, 1),
    gust: 30,
  });
  expect(grid?.getWavesAt(45, -10, START)).toMatchObject({ height: 7, period: 9 });
  expect(grid?.getWavesAt(45.4, -10.4, START)?.height).toBe(7); // between that place and nodes without a forecast of their own
  expect(grid?.getPressureAt(45, -10, START)).toBe(1000);
  // 150 nautical miles north of the only forecast, too far to borrow its waves.
  expect(grid?.getWavesAt(47.5, -13, START)).toBeNull();
});

test('a file that covers a part of the way and a few hours warns there, and the forecast tells the rest', async () => {
  const lattice = latticeAround(path, 1);
  const times = Float64Array.from({ length: 13 }, (_, hour) => START + hour * HOUR_MS);
  const field = (value: number) => new Float32Array(13 * lattice.rows * lattice.columns).fill(value);
  const series = { windSpeed: field(25), windDirection: field(90) };
  const timeRange = { startMs: START, endMs: START + 12 * HOUR_MS };
  const forecast = weatherGridFromSummary({ ...lattice, times, series, timeRange });
  const area = { box: lattice.bounds, grid: forecast, fetchedAt: START, seaProblem: null, atSea: [] };
  // From 47° to 45° north and 13° to 11° west: the start of `path` is inside, its end outside.
  const small = { rows: 5, columns: 5, firstLat: 47, firstLng: -13, latStep: -0.5, lngStep: 0.5 };
  const wind = { windU: new Float32Array(25), windV: new Float32Array(25).fill(20) };
  const gribFile = file({ grid: small, fields: wind });
  const grid = await searchedIn({ file: gribFile, areas: [area], points: [] }, forecast);
  const windKn = (lat: number, lng: number, hour: number) =>
    grid?.getWindAt(lat, lng, START + hour * HOUR_MS)?.speed;
  // Inside the file's area and its three hours its 20 m/s win. Outside the area, or at hour 9, the
  // 25 knots of the forecast remain.
  expect(windKn(46, -12, 2)).toBeCloseTo(38.9, 1);
  expect(windKn(44, -9, 2)).toBe(25);
  expect(windKn(46, -12, 9)).toBe(25);
  expect(grid?.timeRange).toEqual(timeRange);
});

test('the files of several days are searched as one grid, each where no later run reaches', async () => {
  /** A wind over 6 by 8 degrees from a latitude to the north; that of the day before yesterday has been taken back. */
  const daily = (daysAgo: number, windKn: number, firstLat: number): GribFile => {
    // Rows run northward here. Today's file covers 44° to 50°, yesterday's 41° to 47° and the
    // oldest 43° to 49°.
    const grid = { rows: 7, columns: 9, firstLat, firstLng: -16, latStep: 1, lngStep: 1 };
    const fields = { windU: new Float32Array(63).fill(windKn / 1.94384), windV: new Float32Array(63) };
    const timeSteps = Array.from({ length: 9 }, (_, day) => ({
      referenceTime: START - daysAgo * 24 * HOUR_MS,
      forecastHour: 12 * day,
      model: '7/96',
      grid,
      fields,
    }));
    return { filename: `${daysAgo}.grb`, timeSteps, parameters: [] };
  };
  const otherFiles = [daily(2, 50, 43), daily(1, 40, 41)];
  const grid = await searchedIn({ file: daily(0, 12, 44), otherFiles, points: [] });
  expect(grid?.part).toBeUndefined();
  const windKn = (lat: number) => grid?.getWindAt(lat, -12, START + 12 * HOUR_MS)?.speed;
  // At 46° all three files have a wind and the latest run wins. At 43° today's is missing and
  // yesterday's 40 knots beat the older 50; at 42° only yesterday's reaches.
  expect([46, 43, 42].map(windKn)).toEqual([12, 40, 40].map((knots) => expect.closeTo(knots, 0)));
});

test('a step whose date is damaged, twenty years later, neither stops the search nor coarsens it', async () => {
  const { timeSteps } = file();
  const [first, last] = timeSteps as [GribTimeStep, GribTimeStep];
  // `stepsWithWind` drops a step that has no other near it in time, so this one can't stretch the
  // hours to search.
  const damaged = { ...last, referenceTime: START + 20 * 365 * 24 * HOUR_MS };
  const grid = await searchedIn({ file: { ...file(), timeSteps: [first, last, damaged] }, points: [] });
  expect(grid).toMatchObject({ latStep: 1, timeRange: { startMs: START, endMs: START + 3 * HOUR_MS } });
});

test('gaps of up to six hours are interpolated; longer ones stay unknown, because they could hide a gale', async () => {
  const lattice = latticeAround(path, 1);
  const nodes = lattice.rows * lattice.columns;
  const times = Float64Array.from({ length: 24 }, (_, hour) => START + hour * HOUR_MS);
  const windSpeed = new Float32Array(24 * nodes).fill(10);
  // Hours 1 to 5 are missing, six hours from one known value to the next, which is just within the
  // limit.
  windSpeed.fill(Number.NaN, nodes, 6 * nodes);
  // Hours 10 to 15 are missing. From hour 9 to hour 16 it is seven hours, so none of them is
  // filled.
  windSpeed.fill(Number.NaN, 10 * nodes, 16 * nodes);
  await completeSeries(lattice, times, { windSpeed }, 6 * HOUR_MS);
  const unknownHours = [...times.keys()].filter((hour) => Number.isNaN(windSpeed[hour * nodes]));
  expect(unknownHours).toEqual([10, 11, 12, 13, 14, 15]);
});

// 2 kts to the east, and four hours later 2 kts to the west. The hours between are missing.
test.each([
  { hour: 1, current: { velocity: 1, direction: 90 } },
  { hour: 1.5, current: { velocity: 0.5, direction: 90 } },
  { hour: 3, current: { velocity: 1, direction: 270 } },
])('a stream that reverses slackens: after $hour h it runs $current', async ({ hour, current }) => {
  // Currents are interpolated as vectors, unlike the wind: after one hour 2 × ¾ − 2 × ¼ = 1 knot
  // still runs east, after three hours 1 knot runs west.
  const lattice = latticeAround(path, 1);
  const nodes = lattice.rows * lattice.columns;
  const times = Float64Array.from({ length: 5 }, (_, i) => START + i * HOUR_MS);
  const seriesOf = (first: number, last: number) =>
    new Float32Array(5 * nodes)
      .fill(Number.NaN)
      .fill(first, 0, nodes)
      .fill(last, 4 * nodes);
  const series = { currentVelocity: seriesOf(2, 2), currentDirection: seriesOf(90, 270) };
  await completeSeries(lattice, times, series);
  const grid = weatherGridFromSummary({ ...lattice, times, series });
  // A corner of the lattice is itself a node, so only the interpolation in time counts.
  const { south, west } = lattice.bounds;
  const { velocity = 0, direction = 0 } = grid.getCurrentAt(south, west, START + hour * HOUR_MS) ?? {};
  expect(velocity).toBeCloseTo(current.velocity, 5);
  expect(direction).toBeCloseTo(current.direction, 3);
  // The same turn between two GRIB points must give the same stream, so that both ways of
  // interpolating agree.
  const ends = [90, 270].map((to) => ({
    lat: 0,
    lng: 0,
    oceanCurrentVelocity: 2,
    oceanCurrentDirection: to,
  }));
  const [from, to] = ends as [GribPoint, GribPoint];
  const point = interpolateGribPoints(from, to, hour / 4);
  expect(point.oceanCurrentVelocity).toBeCloseTo(current.velocity, 5);
  expect(point.oceanCurrentDirection).toBeCloseTo(current.direction, 3);
});

test('thinning a fine file keeps a storm that is smaller than the distance of the nodes', async () => {
  const grid = { rows: 121, columns: 321, firstLat: 38, firstLng: -30, latStep: 0.1, lngStep: 0.1 };
  const windU = new Float32Array(grid.rows * grid.columns).fill(5);
  const row = 63;
  const column = 187;
  // Nine nodes, 0.2° across, around 44.3° north and 11.3° west.
  for (const north of [-1, 0, 1])
    for (const east of [-1, 0, 1]) windU[(row + north) * grid.columns + column + east] = 26;
  const fields = { windU, windV: new Float32Array(windU.length) };
  const gribFile = file({ grid, fields });
  // 100 hours of 38,841 nodes make almost 3.9 million values, which forces the thinning. All steps
  // share the same fields.
  gribFile.timeSteps = Array.from({ length: 100 }, (_, forecastHour) => ({
    ...(gribFile.timeSteps[0] as GribTimeStep),
    forecastHour,
  }));
  const ends = [
    { lat: 43, lng: -24 },
    { lat: 45, lng: -4 },
  ];
  const thinned = await gribToWeatherGrid(gribFile, ends, START);
  expect(thinned?.latStep).toBeGreaterThan(0.1);
  // Only the first 20,000 values, because spreading a very long array into arguments can overflow
  // the stack.
  expect(Math.max(...(thinned?.series.windSpeed?.subarray(0, 20_000) ?? []))).toBeCloseTo(50.5, 0); // 26 m/s in knots
  expect(thinned?.getWindAt(40, -20, START)?.speed).toBeCloseTo(9.7, 1);
});

// In turn: `fields` without wind, a last step 21 hours before `START`, and a goal at 32° north,
// where the file ends at 40°.
test.each([
  { what: 'has no wind', gribFile: file({ fields: { waveHeight: new Float32Array(221) } }), to: path },
  { what: 'ends before the departure', gribFile: file({ referenceTime: START - 86_400_000 }), to: path },
  { what: "doesn't reach the goal", gribFile: file(), to: [...path, { lat: 32, lng: -17 }] },
])('a GRIB file that $what is not used', async ({ gribFile, to }) => {
  expect(await gribToWeatherGrid(gribFile, to, START)).toBeNull();
});

test('weather made from climate data has the trade winds of January', async () => {
  const trades = [
    { lat: 16, lng: -25 },
    { lat: 14, lng: -55 },
  ];
  const january = Date.UTC(2027, 0, 1);
  const grid = await buildClimateGrid(await loadClimatology(), trades, january);
  // A sample every three hours for 75 days. Single winds may differ from the trades, so the mean
  // speed and the share of easterly directions are checked.
  const winds = Array.from(
    { length: 600 },
    (_, i) => grid.getWindAt(15, -40, january + 3 * i * HOUR_MS) as Wind,
  );
  const mean = winds.reduce((sum, { speed }) => sum + speed, 0) / winds.length;
  expect(mean).toBeGreaterThan(10);
  expect(mean).toBeLessThan(20);
  const easterly = winds.filter(({ direction }) => direction > 20 && direction < 160);
  expect(easterly.length / winds.length).toBeGreaterThan(0.8);
});
