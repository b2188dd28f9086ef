import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { biscayPassage, CORUNNA, RUN, USHANT } from './biscayForTests';
import { remainingPassage } from './remainingPassage';

const MIDDLE = { lat: 46, lng: -8 };
const onward = [
  [USHANT, MIDDLE],
  [MIDDLE, CORUNNA],
];
const andBack = [
  [USHANT, MIDDLE],
  [MIDDLE, USHANT],
];
const NOW = RUN + 20 * HOUR_MS;
const BETWEEN = { lat: 47, lng: -6.96 };
const OFF_USHANT = { lat: 48.25, lng: -5.65 };

test.each([
  { why: 'on the first leg', legs: onward, at: BETWEEN, course: 215, firstLeg: 0, left: 2 },
  { why: 'on the second', legs: onward, at: { lat: 44.8, lng: -8.2 }, course: null, firstLeg: 1, left: 1 },
  { why: 'on her way out', legs: andBack, at: BETWEEN, course: 215, firstLeg: 0, left: 2 },
  { why: 'beating on her way out', legs: andBack, at: BETWEEN, course: 310, firstLeg: 0, left: 2 },
  { why: 'on her way back', legs: andBack, at: BETWEEN, course: 35, firstLeg: 1, left: 1 },
  { why: 'hove to, out or back', legs: andBack, at: BETWEEN, course: null, firstLeg: 0, left: 2 },
  { why: 'nearly home', legs: andBack, at: OFF_USHANT, course: 35, firstLeg: 1, left: 1 },
])('a boat $why has $left legs ahead', ({ legs, at, course, firstLeg, left }) => {
  const { toReckon, ...rest } = remainingPassage(biscayPassage(null, { legs }), { ...at, course }, NOW);
  expect(rest).toEqual({ firstLeg, isUnderWay: true });
  expect(toReckon).toMatchObject({ departureMs: NOW + HOUR_MS / 6, legs: { length: left, 0: { 0: at } } });
});

test.each([
  { why: 'leaving', at: OFF_USHANT, course: 215 },
  { why: 'in harbour', at: USHANT, course: null },
  { why: 'elsewhere', at: { lat: 47, lng: 2 }, course: 215 },
])('for a boat $why the passage stays as planned', ({ at, course }) => {
  const planned = biscayPassage(null, { legs: andBack });
  expect(remainingPassage(planned, { ...at, course }, NOW)).toMatchObject({
    isUnderWay: false,
    toReckon: planned,
  });
});
