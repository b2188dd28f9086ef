/*
 * Tests the drawing of coast tiles without a real canvas: recorded paths stand in for `Path2D`,
 * and a fake context keeps what is filled in each colour. The tests then ask whether single dots
 * lie inside those paths, and compare the answer with `isLand` or with sizes worked out by hand.
 * The real coast is projected once for all tests; the rock and the breakwater get small coasts of
 * their own.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { RAD } from '../../../common/angles';
import { outlineRing } from '../../../common/land/closedAreas';
import { isLand } from '../../../common/land/landTest';
import { wallAlong } from '../../../common/land/outlines';
import { readLandRings } from '../../../common/land/readLand';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import { type Coast, type CoastTile, drawCoastTile, projectCoast } from './coastTile';
import { ensureLandLoaded } from './loadLand';

/** A stand-in for `Path2D` that records its rings. */
class RecordedPath {
  readonly rings: [number, number][][] = [];
  moveTo(x: number, y: number) {
    this.rings.push([[x, y]]);
  }
  lineTo(x: number, y: number) {
    this.rings.at(-1)?.push([x, y]);
  }
  /**
   * Nothing to record, as `contains` joins the last point of a ring to its first.
   */
  closePath() {}
  rect(x: number, y: number, width: number, height: number) {
    this.rings.push([
      [x, y],
      [x + width, y],
      [x + width, y + height],
      [x, y + height],
    ]);
  }

  /**
   * Even-odd rule over all rings together, like the tile's land fill: a lake's ring within a land
   * ring counts as outside.
   */
  contains(x: number, y: number): boolean {
    let inside = false;
    for (const ring of this.rings)
      for (const [i, [x1, y1]] of ring.entries()) {
        const [x2, y2] = ring[(i + 1) % ring.length] as [number, number];
        // Counts the edges to the right of the point. An edge with y1 equal to y2 fails the first
        // comparison, so the division is never by zero.
        if (y1 > y !== y2 > y && x < x1 + ((x2 - x1) * (y - y1)) / (y2 - y1)) inside = !inside;
      }
    return inside;
  }
}

let coast: Coast;

beforeAll(async () => {
  // Must precede any drawing, because `drawCoastTile` creates its paths with the global `Path2D`.
  vi.stubGlobal('Path2D', RecordedPath);
  await ensureLandLoaded();
  coast = projectCoast(readLandRings());
});

/** What a tile has in each colour. */
function filledAreas(tile: CoastTile, shores = coast) {
  const areas = { land: new RecordedPath(), coast: new RecordedPath() };
  const context = {
    fillStyle: 'land' as keyof typeof areas,
    stroke() {},
    fill(path: RecordedPath) {
      areas[this.fillStyle] = path;
    },
  };
  // The colours are the keys of `areas`, so each fill lands under its own name. `coast` gets only
  // the breakwaters' walls, since shorelines are stroked.
  drawCoastTile(context as never, shores, tile, { land: 'land', coast: 'coast', grid: '' });
  return areas;
}

test.each([
  { shows: 'a quarter of the world', zoom: 1, x: 1, y: 0 },
  { shows: 'Chukotka, up to 180°', zoom: 4, x: 15, y: 4 },
  { shows: 'Chukotka, from 180° on', zoom: 4, x: 0, y: 4 },
  { shows: 'Antarctica', zoom: 3, x: 5, y: 7 },
  { shows: 'the inland of France', zoom: 9, x: 258, y: 182 },
  { shows: 'the Rade de Brest', zoom: 10, x: 499, y: 353 },
])('a tile with $shows fills exactly the land', ({ zoom, x, y }) => {
  const dots = 256;
  const filled = filledAreas({ x, y, zoom, dots, ratio: 1 }).land;
  const world = dots * 2 ** zoom;
  let checked = 0;
  let wrong = 0;
  // Samples 32 by 32 dots, 1024 in all, so the limit below allows 10 wrong ones.
  for (let across = 4; across < dots; across += 8)
    for (let down = 4; down < dots; down += 8) {
      const lng = ((x * dots + across) / world) * 360 - 180;
      const lat = Math.atan(Math.sinh(Math.PI * (1 - (2 * (y * dots + down)) / world))) / RAD;
      checked++;
      if (filled.contains(across, down) !== isLand(lat, lng)) wrong++;
    }
  // Dots right on the coast can fall on either side.
  expect(wrong / checked).toBeLessThan(0.01);
});

test('a rock of 30 m is drawn from zoom 10 on, two pixels wide', () => {
  const [lat, lng] = [50.1, -5.7];
  const ring = [lng, lat, lng + 0.0004, lat, lng + 0.0004, lat + 0.0003, lng, lat + 0.0003, lng, lat];
  const rock = projectCoast([Float32Array.from(ring)]);
  const widthAt = (zoom: number) => {
    const [x, y] = [mercatorX(lng + 0.0002) * 2 ** zoom, mercatorY(lat + 0.00015) * 2 ** zoom];
    const tile = { x: Math.floor(x), y: Math.floor(y), zoom, dots: 256, ratio: 1 };
    const filled = filledAreas(tile, rock).land;
    const isFilled = (off: number) => filled.contains((x % 1) * 256 + off, (y % 1) * 256);
    // Probes from 4.95 pixels left of the centre to 4.95 right, a tenth apart, so ten hits make
    // one pixel.
    return Array.from({ length: 100 }, (_, i) => (i - 49.5) / 10).filter(isFilled).length / 10;
  };
  // At zoom 15 the width is 0.0004 / 360 * 256 * 2^15, about 9.3 pixels; at zoom 10 it would be
  // 0.3, so the minimum of 2 applies.
  expect([9, 10, 15].map(widthAt)).toEqual([0, 2, expect.closeTo(9.3, 0)]);
});

test('a breakwater is drawn in the colour of the coast, from zoom 10 on', () => {
  const [lat, lng] = [49.67, -1.62];
  const outline = [
    { lat, lng: lng - 0.01 },
    { lat, lng: lng + 0.01 },
  ];
  const breakwater = projectCoast([], [outlineRing(wallAlong(outline))]);
  const isDrawn = (zoom: number) => {
    const [x, y] = [mercatorX(lng) * 2 ** zoom, mercatorY(lat) * 2 ** zoom];
    const tile = { x: Math.floor(x), y: Math.floor(y), zoom, dots: 256, ratio: 1 };
    // The walls are filled at every zoom, but below 10 their path has no rings.
    return filledAreas(tile, breakwater).coast.rings.length > 0;
  };
  expect([9, 10, 15].map(isDrawn)).toEqual([false, true, true]);
});
