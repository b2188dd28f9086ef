import { expect, test } from 'vitest';
import { speedOverGround } from './directRoute';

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

test.each([90, 180, 200])('a current of 6.5 kn towards %i° is stronger than a boat of 6 kn', (direction) => {
  const boat = { speed: 6, isTacking: false };
  expect(speedOverGround(boat, 0, { speed: 6.5, direction })).toMatchObject({ isOverpowered: true });
});
