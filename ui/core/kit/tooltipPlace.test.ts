import { expect, test } from 'vitest';
import { tooltipPlace } from './tooltipPlace';

const room = { width: 800, height: 600 };
const anchor = { x: 100, y: 100, width: 40, height: 36 };
const size = { width: 120, height: 30 };
const next = { ...anchor, y: 140 };
const before = { ...anchor, y: 60 };

test.each([
  { where: 'below its control', controls: [], at: { x: 60, y: 140 } },
  { where: 'above, where another control is the next below', controls: [next], at: { x: 60, y: 66 } },
  { where: 'beside, in a column of controls', controls: [before, next], at: { x: 144, y: 103 } },
  {
    where: 'over two other controls rather than over one that saves lives',
    controls: [
      before,
      next,
      { ...before, x: 60 },
      { ...anchor, x: 150, isVital: true },
      { ...anchor, x: 0, isVital: true },
    ],
    at: { x: 60, y: 140 },
  },
  {
    where: 'inside the window',
    from: { ...anchor, x: 760, y: 560 },
    controls: [],
    at: { x: 676, y: 526 },
  },
])('a tooltip stands $where', ({ from = anchor, controls, at }) => {
  expect(tooltipPlace(from, size, room, 'bottom', [from, ...controls])).toEqual(at);
});
