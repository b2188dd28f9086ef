/*
 * Checks the two decisions behind ignoring accidental second presses: whether a click completes a
 * double click, and whether a press hits a button only because it has just moved there. Both
 * compare a press with the same first press, within limits of 700 ms and 25 px.
 */
import { expect, test } from 'vitest';
import { isSecondPress, isUnderSecondPress } from './doubleClick';

const firstPress = { timeMs: 5000, x: 300, y: 400 };
const pressAfter = (ms: number, px: number) => ({ timeMs: 5000 + ms, x: 300 + px, y: 400 });

const mouse = { pointerType: 'mouse', detail: 1 };
const touch = { pointerType: 'touch', detail: 1 };

// A count of 2 is enough by itself. A higher count or a touch must also be soon and near, so the
// fourth click, at 900 ms, is a new one.
test.each([
  { why: 'a second tap at the same place', click: touch, ms: 500, px: 8, isSecond: true },
  { why: 'a second tap elsewhere', click: touch, ms: 200, px: 40, isSecond: false },
  { why: 'a second tap a second later', click: touch, ms: 1000, px: 0, isSecond: false },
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
  { why: 'a click that the browser counts as a new one', click: mouse, ms: 200, px: 2, isSecond: false },
  { why: 'Enter', click: { pointerType: '', detail: 0 }, ms: 100, px: 0, isSecond: false },
])('$why is the second press of a double click: $isSecond', ({ click, ms, px, isSecond }) => {
  expect(isSecondPress(click, pressAfter(ms, px), firstPress)).toBe(isSecond);
});

/**
 * Spans x 310 to 374, so a press 12 px to the right, at x 312, is inside the box it had before.
 */
const nextToPress = { left: 310, top: 380, right: 374, bottom: 444 };
const farAway = { left: 20, top: 380, right: 84, bottom: 444 };

test.each([
  { why: 'on a button that has moved under the pointer', box: farAway, ms: 200, px: 2, isDropped: true },
  { why: 'on a button that has just appeared', box: undefined, ms: 200, px: 2, isDropped: true },
  { why: 'on the next button, which was there before', box: nextToPress, ms: 200, px: 12, isDropped: false },
  { why: 'on a moved button, long after the first press', box: farAway, ms: 800, px: 2, isDropped: false },
  { why: 'on a moved button, far from the first press', box: farAway, ms: 200, px: 40, isDropped: false },
])('a press $why is dropped: $isDropped', ({ box, ms, px, isDropped }) => {
  expect(isUnderSecondPress(pressAfter(ms, px), firstPress, box)).toBe(isDropped);
});
