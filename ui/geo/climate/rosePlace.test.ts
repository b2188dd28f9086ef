/*
 * Checks where a wind rose is placed near land: at the zone's centre, moved aside, or marked as
 * not clear.
 */
import { beforeAll, expect, test } from 'vitest';
import { RAD } from '../../../common/angles';
import { ensureLandLoaded } from '../land/loadLand';
import { rosePlace } from './rosePlace';

// `rosePlace` tests for land synchronously, so the land data must be there first.
beforeAll(ensureLandLoaded);

test.each([
  { why: 'stays at the centre on the high seas', lat: 40, lng: -40, isMoved: false, isClear: true },
  { why: 'is moved aside from the Azores', lat: 38.6, lng: -28, isMoved: true, isClear: true },
  { why: 'has no clear place in the Sahara', lat: 22, lng: 10, isMoved: false, isClear: false },
])('a wind rose $why', ({ lat, lng, isMoved, isClear }) => {
  const place = rosePlace({ lat, lng }, 7); // at zoom 7
  expect(place.isClear).toBe(isClear);
  expect(place.lat === lat && place.lng === lng).toBe(!isMoved);
});

test('a wind rose doesn’t cover an island that is small on the chart', () => {
  const { lat } = rosePlace({ lat: 38, lng: -28 }, 5);
  const milesPerPx = (60 * 360 * Math.cos(38 * RAD)) / (256 * 2 ** 5);
  const pico = 38.46; // latitude of the island
  // At the centre the rose would be 0.46 × 60 ≈ 28 miles from the island, well within its radius
  // of 36 × 2.08 ≈ 75 miles.
  expect(Math.abs(pico - lat) * 60).toBeGreaterThan(36 * milesPerPx); // a rose has a radius of 36 px
});
