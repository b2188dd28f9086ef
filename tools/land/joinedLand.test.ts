import { expect, test } from 'vitest';
import { Clipper, type Path } from './clipper';
import { joinedLand } from './joinedLand';

/** Shapes on the grid of 5 m: an island of 20 km with a river of 1 km, which the true coastline leaves out. */
const BOX = { left: -1000, top: -1000, right: 5000, bottom: 5000 };
const shape = (...corners: [x: number, y: number][]): Path => corners.map(([x, y]) => ({ x, y }));
const COAST = [shape([0, 0], [4000, 0], [4000, 4000], [0, 4000])];
const WITH_RIVER = [
  shape([0, 0], [4000, 0], [4000, 4000], [2100, 4000], [2100, 1000], [1900, 1000], [1900, 4000], [0, 4000]),
];

test.each([
  { why: 'a river stays open', withoutRivers: [], km2: 385 },
  { why: 'a river is land where rivers are left out', withoutRivers: [BOX], km2: 400 },
])('$why', ({ withoutRivers, km2 }) => {
  const land = joinedLand(BOX, {
    coast: COAST,
    dry: WITH_RIVER,
    fine: WITH_RIVER,
    islets: [],
    withoutRivers: withoutRivers.map(({ left, top, right, bottom }) =>
      shape([left, top], [right, top], [right, bottom], [left, bottom]),
    ),
  });
  const units = land.reduce((sum, path) => sum + Clipper.area(path), 0);
  expect(units * 0.005 ** 2).toBeCloseTo(km2, -1);
});
