import { expect, test } from 'vitest';
import { freeBox, placeInside } from './freePlace';

const room = { width: 800, height: 600 };

test.each([
  { why: 'is free', wish: { x: 30, y: 80 }, at: { x: 30, y: 80 } },
  { why: 'lies outside', wish: { x: 900, y: 700 }, at: { x: 490, y: 390 } },
  {
    why: 'has room for a part of it: it scrolls',
    wish: { x: 30, y: 300, height: 500 },
    at: { x: 30, y: 300 },
  },
  { why: 'has no useful room below', wish: { x: 30, y: 500, height: 500 }, at: { x: 30, y: 360 } },
])('a panel whose wished place $why', ({ wish, at }) => {
  expect(placeInside({ width: 300, height: 200, ...wish }, room)).toEqual(at);
});

test.each([
  { open: 'nothing', taken: [], middle: 400 },
  { open: 'a panel at the left', taken: [{ x: 10, y: 10, width: 390, height: 580 }], middle: 600 },
])('with $open, the middle of the free chart lies at $middle', ({ taken, middle }) => {
  const free = freeBox(room, taken);
  expect(free).toMatchObject({ y: 0, height: 600 });
  expect(free && free.x + free.width / 2).toBe(middle);
});

test('under a panel that leaves but an edge, no part of the chart is free', () =>
  expect(freeBox(room, [{ x: 100, y: 100, width: 700, height: 500 }])).toBeNull());
