import { expect, test } from 'vitest';
import { type Rest, restOf } from './restingPlace';

const MINUTE_MS = 60_000;

/** A boat that goes north, each minute so many miles, and tells these speeds. */
const sail = (minutes: readonly (readonly [miles: number, speedKn: number | null])[]) => {
  let [rest, lat]: [Rest | null, number] = [null, 48];
  minutes.forEach(([miles, speedKn], i) => {
    lat += miles / 60;
    rest = restOf(rest, { lat, lng: -4.5 }, speedKn, i * MINUTE_MS);
  });
  return (rest as Rest | null)?.isLying;
};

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
    why: 'lies there and tells no speed',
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
] as const)('a boat that $why', ({ minutes, isLying }) => {
  expect(sail(minutes)).toBe(isLying);
});
