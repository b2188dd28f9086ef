import { expect, test } from 'vitest';
import services from '../config/services.json';
import { nearbyForecast } from './nearbyForecast';
import { publicAddress, requestClass } from './requestClass';

const scope = 'https://boat.test/brivanta/';

test.each([
  ['https://c.basemaps.cartocdn.com/dark_all/6/31/22@2x.png?key=abc', 'tile'],
  ['https://tile.openstreetmap.org/6/31/22.png', 'tile'],
  ['https://api.open-meteo.com/v1/elevation?latitude=1&longitude=2', 'weather'],
  ['https://ensemble-api.open-meteo.com/v1/ensemble?latitude=1&longitude=2', 'other'],
  ['https://nominatim.openstreetmap.org/search?q=brest', 'answer'],
  ['https://boat.test/brivanta/assets/index-Cb13W9Cp.js', 'code'],
  ['https://boat.test/brivanta/timezones/timezones.json', 'file'],
  ['https://boat.test/brivanta/charts/12.mbtiles', 'other'],
  ['https://elsewhere.test/harbour.jpg', 'other'],
  ['http://127.0.0.1:8081/v1/models', 'other'],
])('%s is kept as %s', (address, kept) => {
  expect(requestClass(address, false, scope, services)).toBe(kept);
});

test("a forecast asked of the host's proxy is kept under its public address", () => {
  const query = '?latitude=1&longitude=2';
  expect(publicAddress(`http://127.0.0.1:8083/api/marine${query}`, services)).toBe(
    `https://marine-api.open-meteo.com/v1/marine${query}`,
  );
  expect(publicAddress(`http://127.0.0.1:8083/api/geonames${query}`, services)).toContain(':8083');
});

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
  expect(nearbyForecast(forecast(47, -8), stored)).toBe(found === null ? null : stored[found]);
});

test('a neighbour can lie across 180 degrees; several points have none', () => {
  expect(nearbyForecast(forecast(-18, 179.95), [forecast(-18, -179.95)])).not.toBeNull();
  expect(nearbyForecast(forecast('47,48', '-8,-8'), [forecast(47, -8)])).toBeNull();
});
