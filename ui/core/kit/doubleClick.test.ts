import { expect, test } from 'vitest';
import { isSecondPress, isUnderSecondPress } from './doubleClick';

const mouse = { pointerType: 'mouse', detail: 1 };
const touch = { pointerType: 'touch', detail: 1 };

test.each([
  { why: 'a second tap of a finger at the same place', click: touch, ms: 500, px: 8, isSecond: true },
  { why: 'a tap beside it', click: touch, ms: 200, px: 40, isSecond: false },
  { why: 'a tap a second later', click: touch, ms: 1000, px: 0, isSecond: false },
  {
    why: 'the second click of a double click',
    click: { ...mouse, detail: 2 },
    ms: 200,
    px: 2,
    isSecond: true,
  },
  {
    why: 'the fourth of many fast clicks',
    click: { ...mouse, detail: 4 },
    ms: 900,
    px: 2,
    isSecond: false,
  },
  { why: 'a click that the browser takes for another one', click: mouse, ms: 200, px: 2, isSecond: false },
  { why: 'Enter', click: { pointerType: '', detail: 0 }, ms: 100, px: 0, isSecond: false },
])('$why counts as one more press: $isSecond', ({ click, ms, px, isSecond }) => {
  expect(isSecondPress(click, { at: 5000 + ms, x: 300 + px, y: 400 }, { at: 5000, x: 300, y: 400 })).toBe(
    isSecond,
  );
});

const besideIt = { left: 310, top: 380, right: 374, bottom: 444 };
const farAway = { left: 20, top: 380, right: 84, bottom: 444 };

test.each([
  { why: 'a button that has come under the pointer', box: farAway, ms: 200, px: 2, isDropped: true },
  { why: 'a button that has just appeared', box: undefined, ms: 200, px: 2, isDropped: true },
  { why: 'the button beside the one pressed before', box: besideIt, ms: 200, px: 12, isDropped: false },
  { why: 'a button that has moved, a moment later', box: farAway, ms: 800, px: 2, isDropped: false },
  { why: 'a button that has moved, elsewhere', box: farAway, ms: 200, px: 40, isDropped: false },
])('a quick press on $why is dropped: $isDropped', ({ box, ms, px, isDropped }) => {
  expect(isUnderSecondPress({ at: 5000 + ms, x: 300 + px, y: 400 }, { at: 5000, x: 300, y: 400 }, box)).toBe(
    isDropped,
  );
});
