import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { biscayPassage, CORUNNA, RUN, USHANT } from './biscayForTests';
import { remainingPassage } from './remainingPassage';

const MIDDLE = { lat: 46, lng: -8 };
const onward = [
  [USHANT, MIDDLE],
  [MIDDLE, CORUNNA],
];
const outAndBack = [
  [USHANT, MIDDLE],
  [MIDDLE, USHANT],
];
const NOW = RUN + 20 * HOUR_MS; // 20 hours after the planned departure
const BETWEEN = { lat: 47, lng: -6.96 };
const OFF_USHANT = { lat: 48.25, lng: -5.65 };

test.each([
  { situation: 'on the first leg', legs: onward, position: BETWEEN, course: 215, firstLeg: 0, legsAhead: 2 },
  {
    situation: 'on the second leg',
    legs: onward,
    position: { lat: 44.8, lng: -8.2 },
    course: null,
    firstLeg: 1,
    legsAhead: 1,
  },
  {
    situation: 'on her way out',
    legs: outAndBack,
    position: BETWEEN,
    course: 215,
    firstLeg: 0,
    legsAhead: 2,
  },
  {
    situation: 'beating on her way out',
    legs: outAndBack,
    position: BETWEEN,
    course: 310,
    firstLeg: 0,
    legsAhead: 2,
  },
  {
    situation: 'on her way back',
    legs: outAndBack,
    position: BETWEEN,
    course: 35,
    firstLeg: 1,
    legsAhead: 1,
  },
  {
    situation: 'hove to, so that either leg is possible',
    legs: outAndBack,
    position: BETWEEN,
    course: null,
    firstLeg: 0,
    legsAhead: 2,
  },
  { situation: 'nearly home', legs: outAndBack, position: OFF_USHANT, course: 35, firstLeg: 1, legsAhead: 1 },
])(
  'the number of legs ahead of a boat $situation is $legsAhead',
  ({ legs, position, course, firstLeg, legsAhead }) => {
    const { passageInput, ...remaining } = remainingPassage(
      biscayPassage(null, { legs }),
      { ...position, course },
      NOW,
    );
    expect(remaining).toEqual({ firstLeg, isUnderWay: true });
    expect(passageInput).toMatchObject({
      departureMs: NOW + HOUR_MS / 6, // the next full ten minutes
      legs: { length: legsAhead, 0: { 0: position } },
    });
  },
);

test.each([
  { situation: 'leaving harbour', position: OFF_USHANT, course: 215 },
  { situation: 'in harbour', position: USHANT, course: null },
  { situation: 'far from the route', position: { lat: 47, lng: 2 }, course: 215 },
])('the passage stays as planned for a boat $situation', ({ position, course }) => {
  const planned = biscayPassage(null, { legs: outAndBack });
  expect(remainingPassage(planned, { ...position, course }, NOW)).toMatchObject({
    isUnderWay: false,
    passageInput: planned,
  });
});
