import { expect, test } from 'vitest';
import { nearbyAnswer } from './nearbyAnswer';

const forecast = (lat: number | string, lng: number | string, rest = 'v1/forecast?hourly=wind') =>
  `https://weather.test/${rest.replace('?', `?latitude=${lat}&longitude=${lng}&`)}`;

test.each([
  { why: '0.14 away', stored: [forecast(47.1, -8.04)], found: 0 },
  { why: 'exactly 0.15 away', stored: [forecast(47.1, -8.05)], found: null },
  {
    why: 'the first of two as near',
    stored: [forecast(47.2, -8), forecast(47.1, -8), forecast(46.9, -8)],
    found: 1,
  },
  { why: 'for other variables', stored: [forecast(47, -8, 'v1/forecast?hourly=waves')], found: null },
  { why: 'of another service', stored: [forecast(47, -8, 'v1/elevation?hourly=wind')], found: null },
  { why: 'for several points', stored: [forecast('47,48', '-8,-8')], found: null },
])('a stored forecast $why', ({ stored, found }) => {
  expect(nearbyAnswer(forecast(47, -8), stored, 0.15)).toBe(found === null ? null : stored[found]);
});

test('a neighbour can lie across 180 degrees; several points have none', () => {
  expect(nearbyAnswer(forecast(-18, 179.95), [forecast(-18, -179.95)], 0.15)).not.toBeNull();
  expect(nearbyAnswer(forecast('47,48', '-8,-8'), [forecast(47, -8)], 0.15)).toBeNull();
});
