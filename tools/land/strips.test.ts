/*
 * Checks that land cut into strips at the seams is joined again with the right areas.
 */
import { expect, test } from 'vitest';
import { UNITS_PER_DEG } from '../../common/land/packedLand';
import { Clipper, type Path } from './clipper';
import { inStrips } from './strips';

const shape = (...corners: [lng: number, lat: number][]): Path =>
  corners.map(([lng, lat]) => ({ x: lng * UNITS_PER_DEG, y: lat * UNITS_PER_DEG }));
const areas = (paths: readonly Path[]) =>
  paths.map((path) => Math.round(Clipper.area(path) / UNITS_PER_DEG ** 2)).sort((a, b) => a - b);

test('land that strips cut comes out whole, with its lake', () => {
  const land = [
    shape([-8, 0], [12, 0], [12, 10], [-8, 10]),
    shape([4, 2], [4, 4], [6, 4], [6, 2]), // a lake, clockwise
    shape([15, 0], [17, 0], [17, 2], [15, 2]),
    shape([13, 0], [15, 0], [15, 1], [13, 1]),
  ];
  // The lake, 2 by 2, counts as -4. The two small pieces, 4 and 2, touch at the seam of 15 degrees
  // and become one of 6.
  expect(areas(inStrips([land], (paths) => paths))).toEqual([-4, 6, 200]);
});
