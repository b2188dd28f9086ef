import { expect, test } from 'vitest';
import { showsPartOf } from './areaOnChart';

const biscay = { south: 43, west: -12, north: 48, east: -3 };
const fiji = { south: -20, west: 175, north: -15, east: 185 };

test.each([
  {
    why: 'crosses it',
    view: biscay,
    path: [
      [49, -6],
      [42, -8],
    ],
    isSeen: true,
  },
  {
    why: 'only has it in the box around it',
    view: biscay,
    path: [
      [49, -13],
      [58, -2],
    ],
    isSeen: false,
  },
  {
    why: 'passes through without a waypoint in it',
    view: biscay,
    path: [
      [45, -30],
      [45, 0],
    ],
    isSeen: true,
  },
  {
    why: 'goes on beyond 180°',
    view: fiji,
    path: [
      [-18, -177],
      [-18, -170],
    ],
    isSeen: true,
  },
  {
    why: 'ends before 180°',
    view: { ...fiji, west: 181 },
    path: [
      [-18, 170],
      [-18, 179],
    ],
    isSeen: false,
  },
] as const)('a route that $why: in sight $isSeen', ({ view, path, isSeen }) => {
  expect(
    showsPartOf(
      view,
      path.map(([lat, lng]) => ({ lat, lng })),
    ),
  ).toBe(isSeen);
});
