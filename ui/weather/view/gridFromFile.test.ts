import { expect, test } from 'vitest';
import type { GribTimeStep } from '../grib/decode/gribFile';
import { gridFromFile } from './gridFromFile';

/** A file of the whole Earth from 0 to 359° E, north first, with a storm of 30 m/s at a single node, 51° N 33° W. */
const rows = 181;
const columns = 360;
const world: GribTimeStep = {
  referenceTime: 0,
  forecastHour: 6,
  grid: { rows, columns, firstLat: 90, firstLng: 0, latStep: -1, lngStep: 1 },
  fields: {
    windU: new Float32Array(rows * columns).fill(3),
    windV: new Float32Array(rows * columns),
    pressure: Float32Array.from({ length: rows * columns }, (_, node) => 1000 + (node % columns) / 10),
  },
};
(world.fields.windU as Float32Array)[39 * columns + 327] = 30;

test('a thinned file still shows a storm of one node, and its pressure at the right places', () => {
  const grid = gridFromFile(world, { south: 0, west: -100, north: 70, east: 20 });
  if (!grid) throw new Error('nothing in view');
  expect(grid.rows * grid.columns).toBeLessThanOrEqual(2500);
  expect(grid.latStep).toBe(2);
  const strongest = Math.max(...(grid.series.windSpeed ?? []));
  expect(strongest).toBeCloseTo(58.3, 1); // 30 m/s
  const timeMs = grid.times[0] as number;
  expect(grid.getAmountAt('pressure', 40, -20, timeMs)).toBeCloseTo(1034, 2); // 20° W is column 340
  expect(grid.getAmountAt('pressure', 40, 10, timeMs)).toBeCloseTo(1001, 2);
});

test('a file outside of the view shows nothing, and a file across 180° is shown completely', () => {
  const { grid } = world;
  const part = (firstLng: number): GribTimeStep => ({
    ...world,
    grid: { ...grid, firstLng, firstLat: -10, rows: 11, columns: 11 },
  });
  expect(gridFromFile(part(20), { south: -25, west: 170, north: -5, east: 195 })).toBeNull();
  const fiji = gridFromFile(part(174), { south: -25, west: -190, north: -5, east: -165 });
  expect(fiji?.bounds).toEqual({ south: -20, west: -186, north: -10, east: -176 });
  expect(fiji?.getWindAt(-15, 179, fiji.times[0] as number)?.direction).toBe(270);
});
