import { expect, test } from 'vitest';
import { isSecondPress } from './doubleClick';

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
