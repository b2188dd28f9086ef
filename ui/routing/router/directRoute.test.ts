import { expect, test } from 'vitest';
import { RAD } from '../../../common/angles';
import { HOUR_MS } from '../../../common/utcTime';
import type { RoutePoint } from '../isochroneResult';
import { polarSpeed } from '../polar/polar';
import { sampleDirectRoute, speedOverGround } from './directRoute';
import { ALL_ROUND, START, weatherOf } from './passagesForTests';

test.each([
  { why: 'sails one heading across a current', speed: 6, isTacking: false, current: [3, 90], kn: 5.196 }, // √(6² − 3²)
  { why: 'has a current on the quarter', speed: 6, isTacking: false, current: [3, 45], kn: 7.734 },
  { why: 'beats across a current', speed: 3.5, isTacking: true, current: [3, 90], kn: 3.5 },
  { why: 'beats against a current', speed: 3.5, isTacking: true, current: [2, 180], kn: 1.5 },
])(
  'a boat that $why makes $kn kn over the ground',
  ({ current: [speed = 0, direction = 0], kn, ...boat }) => {
    expect(speedOverGround(boat, 0, { speed, direction })).toEqual({
      speed: expect.closeTo(kn, 3),
      isOverpowered: false,
    });
  },
);

test('from Miami to Bimini the Gulf Stream across the way costs time', () => {
  const weather = {
    ...weatherOf(() => ({ speed: 12, direction: 0 })), // abeam
    getCurrentAt: () => ({ velocity: 3, direction: 0 }),
  };
  const way = [
    { lat: 25.75, lng: -80.1 },
    { lat: 25.75, lng: -79.3 },
  ];
  const route = sampleDirectRoute({ way, departure: START, polar: ALL_ROUND, speedKn: 6, weather });
  // 43.2 miles at 7 kn through the water, of which √(7² − 3²) are left.
  expect(route.totalTimeHours).toBeCloseTo(43.24 / Math.sqrt(40), 1);
});

test.each([90, 180, 200])('a current of 6.5 kn towards %i° is stronger than a boat of 6 kn', (direction) => {
  const boat = { speed: 6, isTacking: false };
  expect(speedOverGround(boat, 0, { speed: 6.5, direction })).toMatchObject({ isOverpowered: true });
});

test('on a beat the boat sails faster than she makes good', () => {
  const weather = weatherOf(() => ({ speed: 12, direction: 0 }));
  const way = [
    { lat: 45, lng: -10 },
    { lat: 45.1, lng: -10 },
  ];
  const { points } = sampleDirectRoute({ way, departure: START, polar: ALL_ROUND, speedKn: 6, weather });
  const [{ boatSpeed, twa, time }, end] = points as [RoutePoint, RoutePoint];
  expect(boatSpeed).toBe(polarSpeed(ALL_ROUND, twa, 12));
  expect(((end.time - time) / HOUR_MS) * boatSpeed).toBeGreaterThan(6 / Math.cos(twa * RAD)); // 6 miles to go
});
