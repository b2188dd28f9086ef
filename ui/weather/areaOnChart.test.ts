import { expect, test } from 'vitest';
import { showsPartOf } from './areaOnChart';

const biscay = { south: 43, west: -12, north: 48, east: -3 };
const fiji = { south: -20, west: 175, north: -15, east: 185 };

test.each([
  {
    why: 'crosses the view from north to south',
    view: biscay,
    path: [
      [49, -6],
      [42, -8],
    ],
    isSeen: true,
  },
  {
    why: 'passes beside the view, though its bounding box overlaps the view',
    view: biscay,
    path: [
      [47, -14],
      [58, -2],
    ],
    isSeen: false,
  },
  {
    why: 'crosses the view from west to east',
    view: biscay,
    path: [
      [45, -30],
      [45, 0],
    ],
    isSeen: true,
  },
  {
    why: 'lies east of 180°, as part of the view does',
    view: fiji,
    path: [
      [-18, -177],
      [-18, -170],
    ],
    isSeen: true,
  },
  {
    why: 'ends at 179° E, while the view begins at 179° W',
    view: { ...fiji, west: 181 },
    path: [
      [-18, 170],
      [-18, 179],
    ],
    isSeen: false,
  },
] as const)('a route that $why is visible: $isSeen', ({ view, path, isSeen }) => {
  expect(
    showsPartOf(
      view,
      path.map(([lat, lng]) => ({ lat, lng })),
    ),
  ).toBe(isSeen);
});
