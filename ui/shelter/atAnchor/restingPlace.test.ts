/*
 * Replays made-up tracks through `updatedRestingPlace`, one position a minute, and checks whether
 * the boat then counts as lying at anchor. `isLyingAfter` carries each returned place into the
 * next call, so the order of a case's entries matters.
 */
import { expect, test } from 'vitest';
import { type RestingPlace, updatedRestingPlace } from './restingPlace';

const MINUTE_MS = 60_000;

/**
 * Whether a boat lies still after sailing north for some minutes, with the distance made and the speed reported in
 * each.
 */
function isLyingAfter(minutes: readonly (readonly [miles: number, speedKn: number | null])[]): boolean {
  let restingPlace: RestingPlace | null = null;
  let lat = 48;
  for (const [i, [miles, speedKn]] of minutes.entries()) {
    // A minute of latitude is about a nautical mile, so 0.1 miles are 0.1 / 60 = 0.0017° north.
    lat += miles / 60;
    // Entries are exactly a minute apart: a stay that begins with the second entry is 60,000 ms
    // old at the third, just enough to count as lying.
    restingPlace = updatedRestingPlace(restingPlace, { lat, lng: -4.5 }, speedKn, i * MINUTE_MS);
  }
  return restingPlace?.isLying ?? false;
}

test.each([
  {
    why: 'has just dropped her anchor',
    isLying: false,
    minutes: [
      [0.1, 5],
      [0.02, 0.8],
    ],
  },
  {
    why: 'lies at anchor',
    isLying: true,
    minutes: [
      [0.1, 5],
      [0.02, 0.8],
      [0.01, 0.5],
    ],
  },
  {
    why: 'sheers about in a gust',
    isLying: true,
    minutes: [
      [0, 0.5],
      [0, 0.5],
      [0.03, 2.2],
    ],
  },
  {
    why: 'tacks by the anchorage',
    isLying: false,
    minutes: [
      [0.1, 5],
      [0.02, 0.8],
      [0.08, 5],
    ],
  },
  {
    why: 'sails by',
    isLying: false,
    minutes: [
      [0.2, null],
      [0.2, null],
      [0.2, null],
    ],
  },
  {
    why: 'lies there and reports no speed',
    isLying: true,
    minutes: [
      [0, null],
      [0.01, null],
    ],
  },
  {
    why: 'has weighed anchor',
    isLying: false,
    minutes: [
      [0, 0.5],
      [0, 0.5],
      [0.2, 5],
    ],
  },
] as const)('a boat that $why counts as lying at anchor: $isLying', ({ minutes, isLying }) => {
  expect(isLyingAfter(minutes)).toBe(isLying);
});
