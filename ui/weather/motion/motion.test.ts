/*
 * Checks the steps of the animation without a canvas. The first two tests turn a shared grid into
 * a field with flowOf and motionField, and read its cells; their land test answers false
 * everywhere. The last one moves a swarm through a field of its own and paints it into a plain
 * pixel array.
 */
import { expect, test } from 'vitest';
import { RAD } from '../../../common/angles';
import type { Frame } from '../../core/map/canvas/mercator';
import { weatherGridFromSummary } from '../passage/weatherGrid';
import { flowOf } from './flowOf';
import { CELL_PX, motionField } from './motionField';
import { createSwarm, moveSwarm } from './swarm';
import { fade, fadeTable, paintDots, pixelColour } from './trails';

/** Sea on both sides of 180°: 20 knots of wind from the west, 3 m of waves from the north, and a gale at 45° S 178° W. */
const grid = weatherGridFromSummary({
  bounds: { south: -60, north: -20, west: 160, east: 200 },
  latStep: 1,
  lngStep: 1,
  rows: 41,
  columns: 41,
  times: Float64Array.of(0),
  timeRange: { startMs: 0, endMs: 0 },
  series: {
    windSpeed: new Float32Array(41 * 41).fill(20).with(15 * 41 + 22, 50),
    windDirection: new Float32Array(41 * 41).fill(270),
    waveHeight: new Float32Array(41 * 41).fill(3),
    waveDirection: new Float32Array(41 * 41).fill(0),
  },
});

/** Part of the chart at zoom 4, where the world is 4096 pixels wide. It has 180° in its middle. */
const frame: Frame = { zoom: 4, worldPx: 4096, left: 3900, top: 2300, width: 400, height: 500 };

test('a gale is at its place on the chart, also beyond 180 degrees', () => {
  const field = motionField(
    frame,
    flowOf(grid, { field: 'wind', minAmount: 0.5 }, 0, () => false),
    1,
  );
  // The gale is at index 15 × 41 + 22 of the grid: 15 rows north of 60° S and 22 columns east of
  // 160° E.
  const strongest = field.amounts.indexOf(Math.max(...field.amounts));
  const x = (strongest % field.columns) * CELL_PX + frame.left;
  const y = Math.floor(strongest / field.columns) * CELL_PX + frame.top;
  // Longitude 182 is (182 + 180) / 360 of 4096; latitude −45 is 0.5 + ln(tan 67.5°) / 2π of it.
  expect(Math.abs(x - 4119)).toBeLessThan(CELL_PX);
  expect(Math.abs(y - 2623)).toBeLessThan(CELL_PX);
});

test.each([
  { field: 'wind', from: 'west', right: 20, down: 0 },
  { field: 'waves', from: 'north', right: 0, down: 3 },
] as const)('particles of $field from the $from move away from there', ({ field: element, right, down }) => {
  // At 1 pixel per unit the velocities equal the knots and metres. Wind from 270° moves towards
  // 450°, with a sine of 1 and a cosine of 0: 20 to the right, 0 down.
  const field = motionField(
    frame,
    flowOf(grid, { field: element, minAmount: 0.1 }, 0, () => false),
    1,
  );
  const cell = field.live[0] ?? -1;
  expect([field.right[cell], field.down[cell]]).toEqual([expect.closeTo(right, 3), expect.closeTo(down, 3)]);
});

test('particles stay in the area with movement, and their trails fade completely', () => {
  const north = motionField(frame, ({ lat }) => (lat > -40 ? { towards: 90, amount: 5 } : null), 1);
  const swarm = createSwarm(500, north, { min: 50, max: 100 });
  const pixelImage = { width: 400, height: 500, pixels: new Uint32Array(400 * 500) };
  const look = {
    palette: new Uint32Array(128).fill(0x9900_0000 | pixelColour('#4ade80')),
    sizes: new Uint8Array(128).fill(1),
  };
  for (let i = 0; i < 300; i++) {
    // Moving comes before painting, so a particle that has left the area is restarted inside it
    // before its dot is drawn.
    moveSwarm(swarm, north, { min: 50, max: 100 }, 1);
    paintDots(pixelImage, swarm, north, look);
  }
  const lit = pixelImage.pixels.findLastIndex((pixel) => pixel !== 0);
  // 40° S, where the movement ends, in the Mercator projection.
  const edge = 2048 + (4096 * Math.log(Math.tan(65 * RAD))) / (2 * Math.PI) - frame.top;
  // The edge is about 245 px down. Row 30 of the cells, with its centre at 244 px, is the last
  // with movement, so dots reach down to 247 px.
  expect(Math.abs(Math.floor(lit / 400) - edge)).toBeLessThan(CELL_PX);
  // The dots start at opacity 0x99, or 153, and go to 145, 138 and 131. The extra 1 taken each
  // time brings them to exactly 0 well within 100 rounds.
  for (let i = 0; i < 100; i++) fade(pixelImage, fadeTable(0.04));
  expect(pixelImage.pixels.some((pixel) => pixel !== 0)).toBe(false);
});
