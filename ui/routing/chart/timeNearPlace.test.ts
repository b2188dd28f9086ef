/*
 * Checks that the time of the closest approach is interpolated along the legs, and that places too
 * far away give null.
 */
import { expect, test } from 'vitest';
import type { RoutePoint } from '../isochroneResult';
import { timeNearPlace } from './timeNearPlace';

/** Ten hours east along the equator, over the date line, then ten hours north. */
const passage = [
  { lat: 0, lng: 179, time: 0 },
  { lat: 0, lng: -179, time: 10 },
  { lat: 2, lng: -179, time: 20 },
] as RoutePoint[];

// 0.166 degrees are about ten miles. Beyond the arrival, the closest point is clamped to the end
// of the leg.
test.each([
  { place: 'half-way on the first leg', lat: 0.1, lng: 180, time: 5 },
  { place: 'ten miles off the second leg', lat: 1, lng: -178.834, time: 15 },
  { place: 'just beyond the arrival', lat: 2.2, lng: -179, time: 20 },
])('the boat is closest to a place $place after $time hours', ({ lat, lng, time }) => {
  expect(Math.round(timeNearPlace(passage, { lat, lng }) ?? Number.NaN)).toBe(time);
});

// 0.42 degrees are 25.2 miles, more than the limit of 20.
test.each([
  { place: '25 miles off the first leg', lat: -0.42, lng: 180 },
  { place: 'on the other side of the Earth', lat: 0, lng: 0 },
])('a place $place isn’t on the passage', ({ lat, lng }) => {
  expect(timeNearPlace(passage, { lat, lng })).toBeNull();
});
