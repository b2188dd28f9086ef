import { expect, test } from 'vitest';
import { polygonContains } from './polygonContains';

const box = (west: number, south: number, east: number, north: number) => [
  [west, south],
  [east, south],
  [east, north],
  [west, north],
  [west, south],
];
const west = [box(0, 0, 1, 1)];
const east = [box(1, 0, 2, 1)];

test.each([
  { why: 'on the edge of two cells', place: [1, 0.5], in: [true, false] },
  { why: 'on a northern edge', place: [0.5, 1], in: [true, false] },
  { why: 'on a southern edge', place: [1.5, 0], in: [false, false] },
  { why: 'within', place: [1.5, 0.5], in: [false, true] },
])('a place $why belongs to one cell at most', ({ place, in: expected }) => {
  expect([west, east].map((cell) => polygonContains(cell, place))).toEqual(expected);
});

test('a hole is outside', () => {
  expect(polygonContains([box(0, 0, 3, 3), box(1, 1, 2, 2)], [1.5, 1.5])).toBe(false);
});
