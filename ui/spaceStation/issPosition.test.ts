import { expect, test } from 'vitest';
import { type IssPositionRecord, isLost, trailWith } from './issPosition';

const at = (lng: number, second: number): IssPositionRecord => ({
  lat: 0,
  lng,
  altitudeKm: 421,
  speedKmh: 27_580,
  timeMs: second * 1000,
});
const trailOf = (...positions: IssPositionRecord[]) =>
  positions.reduce<readonly IssPositionRecord[]>(trailWith, []).map(({ lng }) => lng);

test('the trail goes on across 180° and keeps the last thirty positions', () => {
  expect(trailOf(at(179, 0), at(179.5, 10), at(-180, 20), at(-179.5, 30))).toEqual([
    -181, -180.5, -180, -179.5,
  ]);
  expect(trailOf(...Array.from({ length: 31 }, (_, i) => at(i, 10 * i)))).toHaveLength(30);
});

test('after a gap, and for one that came twice, no line is drawn', () => {
  expect(trailOf(at(0, 0), at(10, 120))).toEqual([10]);
  expect(trailOf(at(0, 0), at(0, 0))).toEqual([0]);
  expect(isLost(at(0, 0), 61_000)).toBe(true);
});
