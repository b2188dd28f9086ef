/*
 * Checks the detection of isobars, centres and fronts, and the written summary, on weather made
 * from formulas, so that the right answer is known beforehand. A formula gives the pressure at a
 * place; `weatherOver` samples it at the nodes of a chart's lattice and derives a matching wind.
 * The grids have the single time 0, which is why the detectors are called with 0. Some tests then
 * overwrite values in the grid's own arrays, so there the order of the steps matters.
 */
import { expect, test } from 'vitest';
import { directionOf, RAD } from '../../../common/angles';
import { type Box, foldLongitude } from '../../../common/sphere';
import { momentOfHour } from '../../core/session/useShown';
import { WEATHER_THRESHOLDS } from '../alertThresholds';
import { NOTHING_KNOWN, type WeatherHere } from '../at/weatherAt';
import { nodesOf } from '../passage/lattice';
import { type WeatherField, type WeatherGrid, weatherGridFromSummary } from '../passage/weatherGrid';
import { viewLattice } from '../view/viewLattice';
import { detectFronts } from './fronts';
import { isobarsOf } from './isobars';
import { detectPressureCenters } from './pressureCenters';
import { finerPressureGrid, pressureGridOf } from './pressureGrid';
import { buildSynopticSnapshot, type RouteContext } from './synopticSnapshot';
import { offlineSynopticSummary } from './synopticWords';

type ValueAt = (lat: number, lng: number) => number;

/** The box of a chart of 1000 by 800 pixels around 50° N 30° W. */
function viewAt(zoom: number): Box {
  // Degrees of longitude per pixel on a Web Mercator map, whose world is 256 pixels wide at zoom 0
  // and doubles with each zoom. At zoom 5 that is 360 / 8192, about 0.044°, so 1000 pixels span
  // 44°.
  const perPixel = 360 / (256 * 2 ** zoom);
  const middle = Math.asinh(Math.tan(50 * RAD));
  // The inverse of the Mercator projection, since equal steps in pixels aren't equal steps in
  // latitude. At zoom 3 the box reaches from about 12° S to 78° N, not equally far from 50° N.
  const latOf = (up: number) => Math.atan(Math.sinh(middle + up * perPixel * RAD)) / RAD;
  return { south: latOf(-400), north: latOf(400), west: -30 - 500 * perPixel, east: -30 + 500 * perPixel };
}

/** Weather with a wind along the isobars that turns 15° towards the low. */
function weatherOver(
  view: Box,
  pressure: ValueAt,
  temperature: ValueAt = (lat) => 30 - lat / 2,
  windSpeed: ValueAt = () => 20,
): WeatherGrid {
  const lattice = viewLattice(view);
  const seriesOf = (valueAt: ValueAt) =>
    Float32Array.from(nodesOf(lattice), ({ lat, lng }) => valueAt(lat, lng));
  // The pressure gradient from differences over 0.2°. Only its direction is used, so it needn't be
  // divided by the distance, but the eastward part needs the cosine because degrees of longitude
  // shrink towards the poles.
  const windDirection: ValueAt = (lat, lng) => {
    const north = pressure(lat + 0.1, lng) - pressure(lat - 0.1, lng);
    const east = (pressure(lat, lng + 0.1) - pressure(lat, lng - 0.1)) / Math.cos(lat * RAD);
    // The wind comes from 75° to the right of the rising pressure, in the southern hemisphere from
    // 75° to the left. With the low in the north, pressure rises towards 180°, so the wind comes
    // from 255°: a west wind of 270°, turned 15° towards the low.
    const side = lat < 0 ? -1 : 1;
    // The remainder of a negative number is negative in JavaScript, hence the 360 added first: 30
    // - 75 gives 315, not -45.
    return (directionOf(east, north) + side * 75 + 360) % 360;
  };
  return weatherGridFromSummary({
    ...lattice,
    times: Float64Array.of(0),
    timeRange: { startMs: 0, endMs: 0 },
    series: {
      pressure: seriesOf(pressure),
      windSpeed: seriesOf(windSpeed),
      windDirection: seriesOf(windDirection),
      windGust: seriesOf((lat, lng) => 1.3 * windSpeed(lat, lng)),
      temperature: seriesOf(temperature),
    },
  });
}

const fieldOf = (weather: WeatherGrid) => {
  const field = pressureGridOf(weather, 0);
  if (!field) throw new Error('no pressure');
  return field;
};

/** A low with a gradient of 1.5 hPa per degree. */
const roundLow: ValueAt = (lat, lng) => 985 + 1.5 * Math.hypot(lat - 50, lng + 30);

test.each([3, 4, 5, 6, 7])('a low has one L, no H, no front and closed isobars at zoom %i', (zoom) => {
  const weather = weatherOver(viewAt(zoom), roundLow);
  const field = fieldOf(weather);
  const centres = detectPressureCenters(field);
  expect(centres).toEqual([expect.objectContaining({ type: 'L' })]);
  // The low needn't lie on a node, but the nearest node is at most half a step away in each
  // direction.
  expect(Math.abs((centres[0]?.lat ?? 0) - 50)).toBeLessThanOrEqual(field.latStep / 2);
  expect(Math.abs((centres[0]?.lng ?? 0) + 30)).toBeLessThanOrEqual(field.lngStep / 2);
  // On a grid too coarse for fronts the result is null, which counts as no front here.
  expect(detectFronts(weather, 0) ?? []).toEqual([]);
  // Isobars come lowest first, so this is the innermost ring. By the formula it is the one of 988
  // hPa, 2° from the centre.
  const [inner] = isobarsOf(finerPressureGrid(field));
  expect(inner?.lines).toHaveLength(1);
  expect(inner?.lines[0]?.[0]).toEqual(inner?.lines[0]?.at(-1));

  // Every second node is missing.
  const holed = {
    ...weather,
    series: {
      pressure: weather.series.pressure?.map((hPa, node) =>
        (Math.floor(node / field.columns) + node) % 2 === 0 ? Number.NaN : hPa,
      ),
    },
  };
  // A whole step is allowed now, because the node nearest to the low can be among the missing
  // ones.
  const [centre, ...otherCentres] = detectPressureCenters(fieldOf(holed));
  expect(otherCentres).toEqual([]);
  expect(Math.abs((centre?.lat ?? 0) - (centres[0]?.lat ?? 0))).toBeLessThanOrEqual(field.latStep);
  expect(Math.abs((centre?.lng ?? 0) - (centres[0]?.lng ?? 0))).toBeLessThanOrEqual(field.lngStep);
});

test('an area without data causes no isobars and no pressure centres around it', () => {
  // 1014 lies between the isobars of 1012 and 1016, so any line found could come only from the
  // edge of the gap.
  const weather = weatherOver(viewAt(5), () => 1014);
  const { pressure } = weather.series;
  const { columns } = weather;
  for (const node of pressure?.keys() ?? []) if (node % columns < 5 && pressure) pressure[node] = Number.NaN;
  const field = fieldOf(weather);
  expect(isobarsOf(finerPressureGrid(field))).toEqual([]);
  expect(detectPressureCenters(field)).toEqual([]);
  pressure?.fill(Number.NaN);
  expect(pressureGridOf(weather, 0)).toBeNull();
});

test('smoothing adds no isobar above the highest pressure beside a deep low', () => {
  // 960 hPa in the centre, rising to nearly 1015 within a few degrees. A smooth curve can
  // overshoot beside such a steep slope, and 1 hPa too much would already draw an isobar of 1016.
  const deepLow: ValueAt = (lat, lng) =>
    1015 - 55 * Math.exp(-(((lat - 50) / 3) ** 2) - ((lng + 30) / 3) ** 2);
  const highest = isobarsOf(finerPressureGrid(fieldOf(weatherOver(viewAt(5), deepLow)))).at(-1);
  expect(highest?.hPa).toBe(1012); // isobars are 4 hPa apart, and the pressure is nowhere above 1015
});

/** A low at 55° N with a trough to the south along 30° W. */
const trough: ValueAt = (lat, lng) => {
  const east = (lng + 30) * Math.cos(lat * RAD);
  // Raises the pressure on both sides of 30° W, which gives the isobars a sharp bend there. The
  // effect grows from nothing at 55° N to its full size at 52° N, and up to 4° away from the axis.
  // At 50° N and 2° beside it, `kink` is 2, which adds 4 hPa.
  const kink = lat < 55 ? Math.min(1, (55 - lat) / 3) * Math.min(4, Math.abs(east)) : 0;
  return 985 + 1.2 * Math.hypot(east, lat - 55) + 2 * kink;
};

// `west` and `east` are the temperatures on either side of 30° W. South of the low the wind is
// westerly, so the western air follows the front. The last case differs by 0.5°, less than the
// 1.5° that a cold or warm front needs.
test.each([
  { why: 'cold air follows from the west', west: 8, east: 14, zoom: 5, type: 'cold' },
  { why: 'cold air follows, on a chart that is zoomed in', west: 8, east: 14, zoom: 7, type: 'cold' },
  { why: 'warm air follows', west: 14, east: 8, zoom: 6, type: 'warm' },
  { why: 'the air hardly differs', west: 11, east: 11.5, zoom: 6, type: 'occluded' },
])('a trough is a $type front where $why', ({ west, east, zoom, type }) => {
  const weather = weatherOver(viewAt(zoom), trough, (_, lng) => (lng < -30 ? west : east));
  const fronts = detectFronts(weather, 0) ?? [];
  // The trough crosses several isobars, so one marker would be too few. Ten or more would mean
  // that nodes which found the same bend weren't merged.
  expect(fronts.length).toBeGreaterThan(1);
  expect(fronts.length).toBeLessThan(10);
  for (const front of fronts) {
    expect(front.type).toBe(type);
    expect(Math.abs(front.lng + 30)).toBeLessThanOrEqual(weather.lngStep / 2);
  }

  // Null means that fronts can't be detected, unlike an empty list, which means that there are
  // none. The array taken out here is still the one in `weather`, so filling it below changes that
  // grid.
  const { temperature, ...otherSeries } = weather.series;
  expect(detectFronts(weatherGridFromSummary({ ...weather, series: otherSeries }), 0)).toBeNull();
  temperature?.fill(Number.NaN); // the field exists, but has no value at this hour
  expect(detectFronts(weather, 0)).toBeNull();
});

test('a shallow trough is not a front', () => {
  // Scaling keeps the directions of the isobars, and so their bend, but flattens the gradient.
  // Close to the axis south of 52° N it falls from about 2.3 to 0.35 hPa per degree, below the
  // minimum of 0.5 for a front.
  const shallow: ValueAt = (lat, lng) => 1018 + 0.15 * (trough(lat, lng) - 985);
  expect(
    detectFronts(
      weatherOver(viewAt(6), shallow, (_, lng) => (lng < -30 ? 8 : 14)),
      0,
    ),
  ).toEqual([]);
});

const calmSea: WeatherHere = {
  ...NOTHING_KNOWN,
  sea: { value: { height: 0.8 }, source: 'forecast', fetchedAt: 0 },
};

/** The summary of a calm sea with a storm of 960 hPa in one corner, at 56° N 42° W. */
async function summaryOf({
  storm = true,
  sea = calmSea,
  route = null as RouteContext | null,
  unknownIn = null as WeatherField | null,
  isOld = false,
  view = { south: 42, west: -44, north: 58, east: -20 },
}) {
  // 1 in the centre of the storm, fading to 0 around it. Pressure and wind both follow it: 1018 -
  // 58 = 960 hPa and 6 + 46 = 52 knots in the centre. Folding the longitude puts the storm at 318°
  // as well as at -42°.
  const near: ValueAt = (lat, lng) =>
    storm ? Math.exp(-(((lat - 56) / 3) ** 2) - ((foldLongitude(lng) + 42) / 4) ** 2) : 0;
  const weather = weatherOver(
    view,
    (lat, lng) => 1018 - 58 * near(lat, lng),
    undefined,
    (lat, lng) => 6 + 46 * near(lat, lng),
  );
  // Three unknown nodes are enough to test that a gap in a small part of the chart is reported.
  if (unknownIn) weather.series[unknownIn]?.fill(Number.NaN, 0, 3);
  const snapshot = await buildSynopticSnapshot({
    weather,
    route,
    source: 'forecast',
    limits: WEATHER_THRESHOLDS,
    moment: momentOfHour(Date.UTC(2026, 11, 24, 12)),
    isAtSea: () => true,
    weatherAt: () => sea,
  });
  return snapshot && offlineSynopticSummary(snapshot, 'en', route, isOld);
}

test('the summary has the time of its weather data, and the storm in one corner of the chart', async () => {
  const summary = await summaryOf({});
  expect(summary).toContain('**1970-01-01 00:00 UTC**'); // data with a single time are used for any moment
  expect(summary).toContain('**52 kts**');
  expect(summary).toContain('Bft 10 (Storm), at 56°N 42°W');
  expect(summary).toContain('Active conditions');
  expect(summary).not.toContain('Favorable');
  // On a chart that was panned round the world, the longitudes go on above 180.
  const once = await summaryOf({ view: { south: 42, west: 316, north: 58, east: 340 } });
  expect(once).toContain('Bft 10 (Storm), at 56°N 42°W');
  expect(once).toMatch(/Low .*56°N 42°W/);
});

test('conditions are called favorable only if all is known and within the limits', async () => {
  const route = {
    name: 'South',
    waypoints: [
      { lat: 44, lng: -40 },
      { lat: 44, lng: -25 },
    ],
  };
  // The storm is still on the chart, but the route runs along 44° N, 12° south of it, where `near`
  // is about e^-16 and the wind stays at 6 knots.
  expect(await summaryOf({ route })).toContain('Favorable sailing conditions.');
  expect(await summaryOf({ storm: false })).toContain('Favorable sailing conditions.');
  expect(await summaryOf({ storm: false, sea: NOTHING_KNOWN })).toContain('Not known everywhere: waves');
  expect(await summaryOf({ storm: false, unknownIn: 'windGust' })).toContain('Not known everywhere: gusts');
  expect(await summaryOf({ storm: false, unknownIn: 'pressure' })).toContain(
    'Not known everywhere: pressure',
  );
  expect(await summaryOf({ storm: false, isOld: true })).toContain('In this old forecast');
  // 80° wide instead of 24°, with the same calm weather, so only the size of the chart can cause
  // the advice.
  const ocean = { south: 20, west: -80, north: 65, east: 0 };
  expect(await summaryOf({ storm: false, view: ocean })).toContain('Zoom in before you rely on it.');
  // The added waypoint at 5° W lies outside the view, which ends at 20° W, so the wind isn't known
  // along the whole route.
  const beyond = { ...route, waypoints: [...route.waypoints, { lat: 44, lng: -5 }] };
  expect(await summaryOf({ route: beyond })).toContain('Not known everywhere: wind');
});
