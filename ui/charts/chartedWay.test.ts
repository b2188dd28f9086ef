import { expect, test } from 'vitest';
import { type Bounds, chartedShare } from './chartedWay';

const at = (lat: number, lng: number) => ({ lat, lng });

test.each<[string, ReturnType<typeof at>[], Bounds[], number]>([
  ['a harbour of an ocean passage', [at(40.5, -74), at(32.3, -64.8)], [[-74.1, 40.3, -73.7, 40.7]], 0.02],
  [
    'charts that join',
    [at(40, -10), at(40, -8)],
    [
      [-11, 39, -9, 41],
      [-9, 39, -7, 41],
    ],
    1,
  ],
  ['a chart over 180 degrees', [at(-17, 179), at(-17, -179)], [[178, -19, -178, -16]], 1],
  ['a chart beside the way, in its box', [at(40, -10), at(50, 0)], [[-10, 48, -8, 50]], 0],
])('%s', (_, way, charts, share) => {
  expect(chartedShare(way, charts)).toBeCloseTo(share, 1);
});
