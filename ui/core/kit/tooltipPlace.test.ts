/*
 * Runs `tooltipPlace` through a table of layouts, with "bottom" preferred throughout, and compares
 * the exact corner it returns.
 */
import { expect, test } from 'vitest';
import { tooltipPlace } from './tooltipPlace';

const room = { width: 800, height: 600 };
const anchor = { x: 100, y: 100, width: 40, height: 36 };
/**
 * Wider than the space left of `anchor`: that side would start at 100 - 120 - 4 = -24, is clamped
 * to 4 and then covers the anchor itself, so a column leaves only the right side free.
 */
const size = { width: 120, height: 30 };
const controlBelow = { ...anchor, y: 140 };
const controlAbove = { ...anchor, y: 60 };

// A tooltip keeps 4 px from its control and from the window's edge.
test.each([
  { where: 'below its control', controls: [], place: { x: 60, y: 140 } },
  { where: 'above it if another control is below', controls: [controlBelow], place: { x: 60, y: 66 } },
  {
    where: 'beside it in a column of controls',
    controls: [controlAbove, controlBelow],
    place: { x: 144, y: 103 },
  },
  {
    where: 'over one other control rather than over two or a vital one',
    controls: [
      controlAbove,
      controlBelow,
      { ...controlAbove, x: 60 },
      { ...anchor, x: 150, isVital: true },
      { ...anchor, x: 0, isVital: true },
    ],
    place: { x: 60, y: 140 },
  },
  {
    where: 'inside the window',
    control: { ...anchor, x: 760, y: 560 },
    controls: [],
    place: { x: 676, y: 526 },
  },
])('a tooltip is placed $where', ({ control = anchor, controls, place }) => {
  // The control itself is in the list, as `tooltipPlace` requires.
  expect(tooltipPlace(control, size, room, 'bottom', [control, ...controls])).toEqual(place);
});
