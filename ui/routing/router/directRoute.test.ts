/*
 * Checks the speed that a boat makes good over the ground in wind, waves and currents, and the
 * direct routes that are simulated with it. Most tests call the functions of `sailing` on
 * conditions made up by hand. Two run `sampleDirectRoute` on invented weather, to see the same
 * effects in the hours and points of a route. Expected speeds come from the triangle of boat and
 * current: what she spends on holding her course across the stream is lost ahead.
 */
import { expect, test } from 'vitest';
import { RAD } from '../../../common/angles';
import { HOUR_MS } from '../../../common/utcTime';
import type { RoutePoint } from '../isochroneResult';
import type { Polar } from '../polar/polar';
import { polarSpeed } from '../polar/polar';
import { sampleDirectRoute } from './directRoute';
import { ALL_ROUND, CRUISER, START, weatherOf } from './passagesForTests';
import { isStrongerThanBoat, progressAlong, speedFactorInWaves } from './sailing';

/**
 * The wind is given by where it comes from, the current by where it flows: [12, 0] is a northerly
 * wind, [3, 90] sets to the east.
 */
const conditions = ([wind, from]: readonly [number, number], [kn, towards]: readonly [number, number]) => ({
  wind: { speed: wind, direction: from, gust: null },
  waves: null,
  current: { speed: kn, direction: towards, source: 'grid' as const },
});

/** Sails 6 kn with the wind abeam or aft, and not at all closer to it. */
const ONLY_FREE: Polar = { name: '', tws: [10], twa: [0, 89, 90, 180], speeds: [[0], [0], [6], [6]] };

// On the quarter, the current of 3 kn has 2.12 kn along the course and as much across: √(7² −
// 2.12²) + 2.12 = 8.79. The boat that can't sail high enough motors at 4.5 kn, of which √(4.5² −
// 3²) = 3.354 are left.
test.each([
  { boat: ALL_ROUND, why: 'heads up into a current across', wind: [12, 0], current: [3, 90], kn: 6.325 }, // √(7² − 3²)
  { boat: ALL_ROUND, why: 'has a current on the quarter', wind: [12, 0], current: [3, 45], kn: 8.791 },
  { boat: ALL_ROUND, why: 'is carried back by a current ahead', wind: [12, 0], current: [8, 180], kn: -1 },
  { boat: ALL_ROUND, why: 'can’t hold her course', wind: [12, 0], current: [8, 90], kn: 0 },
  // Heading 156° she has the wind of 150° right ahead, so she tacks: 3.28 kn made good, of which √(3.28² − 3²) = 1.36 are left.
  { boat: CRUISER, why: 'has to head into the wind', wind: [13, 150], current: [3, 0], course: 90, kn: 2.5 },
  { boat: ONLY_FREE, why: 'can’t sail as high as she must', wind: [10, 90], current: [3, 270], kn: 3.354 },
  // Only all the power of her engine holds her on the course: √(4.5² − 4²).
  { boat: ONLY_FREE, why: 'has a strong current across', wind: [10, 90], current: [4, 270], kn: 2.06 },
] as const)('over the ground a boat makes $kn kn if she $why', ({ boat, wind, current, kn, ...where }) => {
  // Only one case has a course of its own; the others steer north. The cast is needed because the
  // literal types of the rest lack the field.
  const { course = 0 } = where as { course?: number };
  const { overGroundKn, motoring } = progressAlong(boat, course, conditions(wind, current));
  expect(overGroundKn).toBeCloseTo(kn, 1);
  // The engine is expected where sailing gives less or nothing, and also where she can't hold her
  // course at all, but not where she is merely carried back.
  expect(motoring).toBe(boat === ONLY_FREE || kn === 2.5 || kn === 0);
});

test('hours change little with a little more wind, or a course a little closer to it', () => {
  const currents = [
    [0, 0],
    [3, 90],
    [2, 180],
  ] as const;
  for (const current of currents)
    for (let windKn = 6; windKn < 20; windKn += 0.5)
      for (let twa = 0; twa < 180; twa += 5) {
        const speedAt = (windKn: number, twa: number) =>
          progressAlong(CRUISER, 0, conditions([windKn, twa], current)).overGroundKn;
        // The comparison is strict, so it also fails where she makes no way at all, as 0 isn't
        // greater than 0.
        expect(speedAt(windKn + 0.5, twa)).toBeGreaterThan(0.8 * speedAt(windKn, twa));
        if (current[0] === 0) expect(speedAt(windKn, twa + 5)).toBeGreaterThan(0.85 * speedAt(windKn, twa));
      }
});

test('a sea of unknown direction slows the boat as much on any course', () => {
  // A set tells even rounding differences apart, so the factor has to be exactly the same on all
  // 3600 courses, a tenth of a degree apart.
  const courses = Array.from({ length: 3600 }, (_, tenth) => tenth / 10);
  const factors = courses.map((course) => speedFactorInWaves(CRUISER, { height: 4 }, course));
  expect(new Set(factors).size).toBe(1);
});

test('from Miami to Bimini the Gulf Stream across the way costs time', () => {
  // The current comes after the spread, so it replaces that of `weatherOf`.
  const weather = {
    ...weatherOf(() => ({ speed: 12, direction: 0 })), // abeam
    getCurrentAt: () => ({ velocity: 3, direction: 0 }),
  };
  const way = [
    { lat: 25.75, lng: -80.1 },
    { lat: 25.75, lng: -79.3 },
  ];
  // The planned 6 kn play no part, as there is a polar and the wind is known. Without the current
  // she would need 6.2 hours instead of 6.8.
  const route = sampleDirectRoute({ way, departure: START, polar: ALL_ROUND, speedKn: 6, weather });
  // 43.2 miles at 7 kn through the water, of which √(7² − 3²) are left.
  expect(route.totalTimeHours).toBeCloseTo(43.24 / Math.sqrt(40), 1);
});

test.each([
  { currentKn: 6.5, boatKn: 6, isStronger: true },
  { currentKn: 5, boatKn: 6, isStronger: false },
  { currentKn: 3.5, boatKn: 2, isStronger: false }, // her engine can do more
])('a current of $currentKn kn against a boat of $boatKn kn', ({ currentKn, boatKn, isStronger }) => {
  expect(isStrongerThanBoat(currentKn, boatKn)).toBe(isStronger);
});

test('on a beat the boat sails faster than she makes good', () => {
  const weather = weatherOf(() => ({ speed: 12, direction: 0 }));
  const way = [
    { lat: 45, lng: -10 },
    { lat: 45.1, lng: -10 },
  ];
  const { points } = sampleDirectRoute({ way, departure: START, polar: CRUISER, speedKn: 6, weather });
  // The way of 6 miles is shorter than a leg of the track, and there are no tidal streams, so it
  // has just a start and an end.
  const [{ boatSpeed, twa, time }, end] = points as [RoutePoint, RoutePoint];
  expect(boatSpeed).toBeCloseTo(polarSpeed(CRUISER, twa, 12));
  // Tacking at an angle `twa` to the wind, she sails 6 / cos(twa) miles through the water, at 45°
  // about 8.5.
  expect(((end.time - time) / HOUR_MS) * boatSpeed).toBeGreaterThan(6 / Math.cos(twa * RAD)); // 6 miles to go
});
