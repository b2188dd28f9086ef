import { expect, test } from 'vitest';
import { nearbyRequest } from './nearbyRequest';

const forecast = (lat: number | string, lng: number | string, rest = 'v1/forecast?hourly=wind') =>
  `https://weather.test/${rest.replace('?', `?latitude=${lat}&longitude=${lng}&`)}`;

test.each([
  { why: '0.1° north and 0.04° west is used', stored: [forecast(47.1, -8.04)], index: 0 },
  {
    why: '0.1° north and 0.05° west is not used, because these add up to the limit',
    stored: [forecast(47.1, -8.05)],
    index: null,
  },
  {
    why: 'is used if it is the nearest, or the first of two equally near ones',
    stored: [forecast(47.2, -8), forecast(47.1, -8), forecast(46.9, -8)],
    index: 1,
  },
  {
    why: 'for other variables is not used',
    stored: [forecast(47, -8, 'v1/forecast?hourly=waves')],
    index: null,
  },
  {
    why: 'of another service is not used',
    stored: [forecast(47, -8, 'v1/elevation?hourly=wind')],
    index: null,
  },
  { why: 'for several points is not used', stored: [forecast('47,48', '-8,-8')], index: null },
])('a stored forecast $why', ({ stored, index }) => {
  expect(nearbyRequest(forecast(47, -8), stored, 0.15)).toBe(index === null ? null : stored[index]);
});

test('a nearby forecast is also found across 180 degrees, but none for a request with several points', () => {
  expect(nearbyRequest(forecast(-18, 179.95), [forecast(-18, -179.95)], 0.15)).not.toBeNull();
  expect(nearbyRequest(forecast('47,48', '-8,-8'), [forecast(47, -8)], 0.15)).toBeNull();
});
