import { expect, test } from 'vitest';
import { BUTTONS_WEIGH, freeBox, freePlace } from './freePlace';

const room = { width: 800, height: 600 };
const panel = { x: 30, y: 80, width: 300, height: 200 };
const button = { x: 700, y: 50, width: 64, height: 200, weight: BUTTONS_WEIGH };

test.each([
  { why: 'is free', taken: [button], at: { x: 30, y: 80, height: 510 } },
  { why: 'is taken: below it', taken: [{ ...panel, weight: 1 }], at: { x: 30, y: 290, height: 300 } },
  { why: 'lies outside', wish: { x: 900, y: 700 }, taken: [], at: { x: 490, y: 390, height: 200 } },
  {
    why: 'has room for a part: above the neighbour, in which it scrolls',
    wish: { height: 500 },
    taken: [{ x: 0, y: 400, width: 800, height: 200, weight: 1 }],
    at: { x: 30, y: 80, height: 310 },
  },
  {
    why: 'has room for no more than a row of buttons: there, rather than over the neighbour',
    wish: { height: 500 },
    taken: [{ x: 0, y: 220, width: 800, height: 380, weight: 1 }],
    at: { x: 30, y: 80, height: 130 },
  },
  {
    why: 'and all others are taken: over another panel rather than over the buttons',
    taken: [
      { x: 0, y: 0, width: 400, height: 600, weight: 1 },
      { x: 400, y: 0, width: 400, height: 600, weight: BUTTONS_WEIGH },
    ],
    at: { x: 30, y: 80, height: 510 },
  },
  {
    why: 'and all others are taken, as is the room for its whole length: it scrolls above the buttons',
    wish: { height: 500 },
    taken: [
      { x: 0, y: 0, width: 800, height: 400, weight: 1 },
      { x: 0, y: 400, width: 800, height: 200, weight: BUTTONS_WEIGH },
    ],
    at: { x: 30, y: 80, height: 310 },
  },
])('a panel whose wished place $why', ({ wish, taken, at }) => {
  expect(freePlace({ ...panel, ...wish }, room, taken)).toEqual(at);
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
