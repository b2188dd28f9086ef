import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { RoutePoint } from '../isochroneResult';
import { currentRelativeToHeading, interpolateRouteAtTime } from './plannedBoat';

/** Two hours northwards against the wind, an hour's wait, and two more hours. */
const points = [0, 0.2, 0.2, 0.4]
  .map(
    (lat, i): RoutePoint => ({
      lat,
      lng: 0,
      time: [0, 2, 3, 5][i] as number,
      boatSpeed: 6,
      twa: 45,
      tws: 12,
      windDir: 10,
      waveHeight: null,
      comfortScore: null,
      motoring: false,
    }),
  )
  .map((point) => ({ ...point, time: point.time * HOUR_MS }));

test.each([
  { hour: -1, phase: 'before', lat: 0, speedKn: null, toGoNm: 24 },
  { hour: 1, phase: 'underWay', lat: 0.1, speedKn: 6, toGoNm: 18 },
  { hour: 2.5, phase: 'waiting', lat: 0.2, speedKn: null, toGoNm: 12 },
  { hour: 6, phase: 'arrived', lat: 0.4, speedKn: null, toGoNm: 0 },
])('at hour $hour the phase of the passage is $phase', ({ hour, lat, toGoNm, ...expected }) => {
  const boat = interpolateRouteAtTime(points, hour * HOUR_MS);
  expect(boat).toMatchObject({ ...expected, courseDeg: 0, headingDeg: 325 }); // she beats, 45° off the wind
  expect(boat?.lat).toBeCloseTo(lat);
  expect(boat?.toGoNm).toBeCloseTo(toGoNm, 1);
});

test.each([
  [10, 'fair'],
  [180, 'foul'],
  [45, 'cross'],
])('on a course of 0°, a current towards %i° is %s, or ignored if it is weak', (towards, expected) => {
  expect(currentRelativeToHeading(towards, 0, 1)).toBe(expected);
  expect(currentRelativeToHeading(towards, 0, 0.05)).toBeNull();
});
