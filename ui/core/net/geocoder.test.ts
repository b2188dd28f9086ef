import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';

let standins: StandInServer;
let net: typeof import('./geocoder') & typeof import('./serviceStatus');

beforeEach(async () => {
  vi.resetModules();
  standins = await openPageWithStandins();
  net = { ...(await import('./geocoder')), ...(await import('./serviceStatus')) };
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await standins.close();
});

test('a position is looked up only once, one at sea has no place name, and requests are a second apart', async () => {
  const began = Date.now();
  const [horta, again, sea] = await Promise.all([
    net.reverseGeocode(38.535, -28.63),
    net.reverseGeocode(38.5351, -28.6301),
    net.reverseGeocode(40, -40),
  ]);
  expect(horta).toMatchObject({ lat: 38.535, city: 'Horta', country: 'Portugal' });
  expect(again).toBe(horta);
  expect(horta && net.placeLabel(horta)).toBe('Horta, Portugal');
  expect(sea).toBeNull();
  expect(Date.now() - began).toBeGreaterThanOrEqual(990);
  expect(standins.requests).toHaveLength(2);
  expect(JSON.parse(localStorage.getItem('brivanta-geocache') ?? '')).toEqual([
    ['38.535,-28.630', { data: horta, fetchedAt: expect.any(Number) }],
  ]);
});

test('a search for two letters returns an empty list, a repeated one is cached, and a failed one returns null', async () => {
  expect(await net.searchPlaces(' br ')).toEqual([]); // too short to search for
  expect(await net.searchPlaces('Brest')).toMatchObject([{ lat: 48.3905, lng: -4.4861 }]);
  await net.searchPlaces('brest ');
  expect(standins.requests).toHaveLength(1);
  standins.setFaults({ nominatim: { status: 500 } });
  expect(await net.searchPlaces('Horta')).toBeNull();
  expect(net.listServiceErrors()).toMatchObject([{ service: 'nominatim', message: 'HTTP 500' }]);
});

test.each([
  [{ city: 'Brest', country: null }, 'Brest'],
  [{ city: null, country: 'France' }, 'France'],
  [{}, 'Brest, Finistère'],
])('%o is labelled "%s"', (parts, label) => {
  const place = { lat: 0, lng: 0, type: null, displayName: 'Brest, Finistère, Bretagne, France' };
  expect(net.placeLabel({ ...place, ...parts })).toBe(label);
});
