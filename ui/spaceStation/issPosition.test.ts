/*
 * Checks how `trailWith` builds up a trail and when `isStale` rejects a position.
 */
import { expect, test } from 'vitest';
import { type IssPositionRecord, isStale, trailWith } from './issPosition';

const positionAt = (lng: number, second: number): IssPositionRecord => ({
  lat: 0,
  lng,
  altitudeKm: 421,
  speedKmh: 27_580,
  timeMs: second * 1000,
});
const trailOf = (...positions: IssPositionRecord[]) =>
  positions.reduce<readonly IssPositionRecord[]>(trailWith, []).map(({ lng }) => lng);

test('the trail continues across 180° and keeps the last thirty positions', () => {
  // Unwrapping starts at the newest position, -179.5, and works backwards: 179.5 becomes -180.5
  // and 179 becomes -181.
  expect(
    trailOf(positionAt(179, 0), positionAt(179.5, 10), positionAt(-180, 20), positionAt(-179.5, 30)),
  ).toEqual([-181, -180.5, -180, -179.5]);
  // Steps of 10 s stay below the age limit, so only the length limit shortens this trail.
  expect(trailOf(...Array.from({ length: 31 }, (_, i) => positionAt(i, 10 * i)))).toHaveLength(30);
});

test('the trail begins anew after a gap of two minutes and ignores a repeated position; a position is stale after a minute', () => {
  // The gap of 120 s exceeds the limit of 60 s, so only the new position remains.
  expect(trailOf(positionAt(0, 0), positionAt(10, 120))).toEqual([10]);
  expect(trailOf(positionAt(0, 0), positionAt(0, 0))).toEqual([0]);
  expect(isStale(positionAt(0, 0), 61_000)).toBe(true);
});
