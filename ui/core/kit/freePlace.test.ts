/*
 * Checks on one 800 by 600 chart that panels are moved inside it and that its largest free part is
 * found.
 */
import { expect, test } from 'vitest';
import { freeBox, placeInside } from './freePlace';

const room = { width: 800, height: 600 };

// A moved panel keeps 10 px from the chart's edge. Of a high one, at least 230 px stay visible.
test.each([
  { why: 'inside the chart stays there', panel: { x: 30, y: 80 }, place: { x: 30, y: 80 } },
  { why: 'outside the chart is moved inside', panel: { x: 900, y: 700 }, place: { x: 490, y: 390 } },
  {
    why: 'that reaches below the chart, but is still usable, stays there',
    panel: { x: 30, y: 300, height: 500 },
    place: { x: 30, y: 300 },
  },
  {
    why: 'of which too little is visible is moved up',
    panel: { x: 30, y: 500, height: 500 },
    place: { x: 30, y: 360 },
  },
])('a panel $why', ({ panel, place }) => {
  // The case is spread last, so its `height` of 500 replaces the default 200.
  expect(placeInside({ width: 300, height: 200, ...panel }, room)).toEqual(place);
});

// The panel ends at x = 400, which leaves the column from 400 to 800, with its middle at 600.
test.each([
  { open: 'no panel open', panels: [], middle: 400 },
  { open: 'a panel at the left', panels: [{ x: 10, y: 10, width: 390, height: 580 }], middle: 600 },
])('with $open, the middle of the free chart lies at $middle', ({ panels, middle }) => {
  const free = freeBox(room, panels);
  expect(free).toMatchObject({ y: 0, height: 600 });
  expect(free && free.x + free.width / 2).toBe(middle);
});

// The panel leaves strips of 100 px at the left and top, less than the default minimum of 230.
test('if only narrow edges are uncovered, no part of the chart is free', () =>
  expect(freeBox(room, [{ x: 100, y: 100, width: 700, height: 500 }])).toBeNull());
