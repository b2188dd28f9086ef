/*
 * Checks where drawEncTile puts labels near symbols, by running it on a fake canvas that records
 * only the filled texts.
 */
import { expect, test } from 'vitest';
import type { EncFeature } from '../decodeEncTile';
import { drawEncTile } from './drawEncTile';
import { encPalette } from './palettes';
import type { EncFeatureStyle } from './styleEncFeature';

/** Returns the texts that are drawn on a tile, with their positions. */
function textsOn(features: readonly EncFeature[]) {
  const texts: unknown[] = [];
  // Each property read gives a function that does nothing, except fillText, which stores its
  // label, x and y. The halo's strokeText isn't recorded, so a label appears once.
  const context = new Proxy({} as Record<string, unknown>, {
    get: (_, name) => (name === 'fillText' ? (...text: unknown[]) => texts.push(text) : () => {}),
    // Returning true is required: in a module, assigning to a proxy whose setter returns false
    // throws.
    set: () => true,
  });
  drawEncTile(
    context as unknown as CanvasRenderingContext2D,
    features,
    { zoomFactor: 1, left: 0, top: 0 },
    encPalette('day'),
    () => null,
  );
  return texts;
}

const feature = (type: 1 | 2, spots: [number, number][], style: Partial<EncFeatureStyle>): EncFeature => ({
  objectClass: '',
  properties: {},
  type,
  geometry: [spots.map(([x, y]) => ({ x, y }))],
  style: { minZoom: 0, priority: 1, ...style },
});
const buoy = (x: number, y: number) => feature(1, [[x, y]], { iconSvg: 'buoy', iconSize: 20 });
const shoal = feature(1, [[100, 100]], { label: '1.2', isBold: true, depthM: 1.2 });
const contour = feature(
  2,
  [
    [50, 100],
    [100, 100],
    [150, 100],
  ],
  { label: '9.1' },
);

// The buoy's size of 20 gives a reach of 10, and half the label height adds 8, so the depth moves
// from 100 to 118 or 82. A buoy at 122 covers 118, which leaves 82.
test.each([
  { why: 'the label of a contour is left out', features: [contour, buoy(104, 100)], texts: [] },
  {
    why: 'the depth of a shoal moves below the buoy',
    features: [shoal, buoy(104, 100)],
    texts: [['1.2', 100, 118]],
  },
  {
    why: 'the depth of a shoal moves above the buoy, if there is another one below',
    features: [shoal, buoy(104, 100), buoy(100, 122)],
    texts: [['1.2', 100, 82]],
  },
])('labels don’t cover buoys: $why', ({ features, texts }) => {
  expect(textsOn(features)).toEqual(texts);
});
