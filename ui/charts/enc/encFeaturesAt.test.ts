import { expect, test } from 'vitest';
import { type EncFeature, sourceTileOf } from './decodeEncTile';
import { encFeaturesAt } from './encFeaturesAt';

/** A chart object of an S-57 class. `type` is 1 for a point, 2 for a line and 3 for an area. */
const feature = (objectClass: string, type: 1 | 2 | 3, priority: number, ...geometry: [number, number][][]) =>
  ({
    objectClass,
    type,
    properties: {},
    geometry: geometry.map((part) => part.map(([x, y]) => ({ x, y }))),
    style: { priority, minZoom: 0 },
  }) satisfies EncFeature;

const square = (from: number, to: number): [number, number][] => [
  [from, from],
  [to, from],
  [to, to],
  [from, to],
  [from, from],
];
/**
 * DEPARE is a depth area, RESARE a restricted area, DEPCNT a depth contour, CBLOHD an overhead cable, SLCONS a quay, SOUNDG a
 * sounding, and BOYLAT a lateral buoy.
 */
const TILE = [
  feature('DEPARE', 3, 2, square(0, 256)),
  feature('RESARE', 3, 4, square(100, 200), square(140, 160)),
  feature('DEPCNT', 2, 6, [
    [0, 62],
    [50, 62],
  ]),
  feature('BRIDGE', 3, 11, square(230, 236)),
  feature('CBLOHD', 2, 11, [
    [200, 20],
    [256, 20],
  ]),
  feature('DEPCNT', 2, 6, [
    [200, 22],
    [256, 22],
  ]),
  feature('SLCONS', 2, 9, [
    [200, 240],
    [256, 240],
  ]),
  feature('SOUNDG', 1, 15, [[16, 41]]),
  feature('LIGHTS', 1, 13, [[10, 41]]),
  feature('BOYLAT', 1, 14, [[10, 41]]),
];
const notEnlarged = { zoomFactor: 1, left: 0, top: 0 };

test.each([
  {
    spot: [10, 60],
    expected: ['BOYLAT LIGHTS', 'DEPARE', 'DEPCNT'],
    why: 'a mark is returned with its light, the depth area and a nearby contour',
  },
  { spot: [10, 61], expected: ['', 'DEPARE', 'DEPCNT'], why: 'a mark 20 pixels away isn’t returned' },
  {
    spot: [15, 41],
    expected: ['BOYLAT LIGHTS', 'DEPARE', ''],
    why: 'a mark takes precedence over a sounding beside it',
  },
  {
    spot: [24, 41],
    expected: ['SOUNDG', 'DEPARE', ''],
    why: 'a little farther from the mark, the sounding is returned',
  },
  { spot: [233, 240], expected: ['BRIDGE', 'DEPARE', 'SLCONS'], why: 'a bridge counts as an object' },
  { spot: [230, 23], expected: ['CBLOHD', 'DEPARE', 'DEPCNT'], why: 'an overhead cable counts as an object' },
  { spot: [120, 120], expected: ['', 'RESARE DEPARE', ''], why: 'all areas are returned, the topmost first' },
  { spot: [150, 150], expected: ['', 'DEPARE', ''], why: 'a hole in an area isn’t part of it' },
])('$why', ({ spot: [x = 0, y = 0], expected }) => {
  const { objects, areas, lines } = encFeaturesAt(TILE, notEnlarged, { x, y });
  const classes = [objects, areas, lines].map((features) =>
    features.map(({ objectClass }) => objectClass).join(' '),
  );
  expect(classes).toEqual(expected);
});

test('above the highest zoom of a chart, its tiles are enlarged', () => {
  const { tile, transform } = sourceTileOf({ z: 18, x: 4 * 70 + 1, y: 4 * 90 + 2 }, 16);
  expect(tile).toEqual({ z: 16, x: 70, y: 90 });
  // This is at 150, 150 in the chart's own tile: in the hole of the restricted area.
  expect(encFeaturesAt(TILE, transform, { x: 4 * 150 - 256, y: 4 * 150 - 512 }).areas[0]?.objectClass).toBe(
    'DEPARE',
  );
});
