/*
 * Checks how a GRIB time step becomes spots for the chart: how far apart symbols are, which places
 * get one, and what a tooltip says. Most cases share one grid of three by three nodes whose speed
 * changes only by column, so expected values follow from the longitude. One node holds NaN as a
 * gap.
 */
import { expect, test } from 'vitest';
import { textsIn } from '../../core/i18n/texts';
import type { GribTimeStep } from '../grib/decode/gribFile';
import { gribDisplayStep, gribFieldSpots, gribSymbolSpots } from './gribSpots';
import { windTooltipHtml } from './tooltips';
import { windOf } from './weatherSpot';

test.each([
  [10, 0.25, 1],
  [1, 0.25, 0.125],
  [0.5, 0.25, 0.0625],
  [2, 0.25, 0.25],
])(
  'in a view of %d degrees a file with steps of %d degrees has symbols every %d degrees',
  (viewDeg, fileDeg, shownDeg) => {
    expect(gribDisplayStep(viewDeg, fileDeg)).toBe(shownDeg);
  },
);

/** Three rows from 50° N southward, three columns from 179° E eastward. The north wind increases by 10 m/s for each column. */
const step: GribTimeStep = {
  referenceTime: Date.parse('2026-06-12T00:00Z'),
  forecastHour: 6,
  grid: { rows: 3, columns: 3, firstLat: 50, firstLng: 179, latStep: -1, lngStep: 1 },
  fields: {
    windU: new Float32Array(9),
    windV: Float32Array.of(-10, -20, -30, -10, -20, Number.NaN, -10, -20, -30),
  },
};

const noLand = () => false;

// The width of 2.2 degrees gives symbols every 0.25 degrees. At 179.25 the wind is 12.5 m/s, or
// 24.3 knots. East of 180 each place needs the NaN node at 181, so the row ends there.
test('symbols between nodes are interpolated and faded, and absent beside a node without a value', () => {
  const view = { south: 48.4, west: 178.9, north: 49.1, east: 181.1 };
  const spotsWithWind = gribSymbolSpots(step, view, noLand).filter((spot) => spot.wind);
  const at49 = spotsWithWind.filter(({ lat }) => lat === 49);
  expect(at49.map(({ lng }) => lng)).toEqual([179, 179.25, 179.5, 179.75, 180]);
  expect(at49.map((spot) => windOf(spot)?.speed)).toEqual([19.4, 24.3, 29.2, 34, 38.9]);
  expect(at49.map(({ faded }) => faded)).toEqual([false, true, true, true, false]);
  expect(spotsWithWind[0]).toMatchObject({
    time: '2026-06-12 06:00 UTC',
    source: 'GRIB',
    pressure: null,
    sea: null,
  });
});

// The heatmap adds a margin of two degrees here, which reaches 47° N and still misses the file's
// southern row at 48° N.
test('a view outside of the file has no symbols', () => {
  const view = { south: 40, west: 0, north: 45, east: 5 };
  expect(gribSymbolSpots(step, view, noLand)).toEqual([]);
  expect(gribFieldSpots(step, view).spots).toEqual([]);
});

// No row lies on a multiple of 17 degrees, so the middle one is taken.
test('a small file has at least one symbol in a view of the whole world', () => {
  const world = { south: -85, west: 0, north: 85, east: 360 };
  expect(gribSymbolSpots(step, world, noLand)).toMatchObject([{ lat: 49, lng: 180 }]);
});

test('a tooltip has the currents and sea level of a file, also where it has no waves', () => {
  const constantField = (value: number) => new Float32Array(9).fill(value);
  const fields = {
    ...step.fields,
    oceanCurrentVelocity: constantField(1.2),
    oceanCurrentDirection: constantField(225),
    seaLevelHeight: constantField(0.35),
  };
  const [spot] = gribFieldSpots({ ...step, fields }, { south: 48, west: 179, north: 50, east: 181 }).spots;
  expect(spot && windTooltipHtml(spot, textsIn('en'))).toContain(
    'Current 1.2 kts to SW 225° · Sea level +0.35 m',
  );
});
