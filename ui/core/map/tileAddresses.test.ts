import { expect, test } from 'vitest';
import { latLngToTileXY, tileUrlsForRoute } from './tileAddresses';

const TEMPLATE = '{z}/{x}/{y}';
const point = (lat: number, lng: number) => ({ lat, lng });

test.each([
  ['the middle of the map', 0, 0, 1, { x: 1, y: 1 }],
  ['Brest', 48.38, -4.49, 10, { x: 499, y: 354 }],
  ['the pole', 90, 180, 3, { x: 7, y: 0 }],
])('%s is in the expected tile', (_, lat, lng, zoom, tile) => {
  expect(latLngToTileXY(lat, lng, zoom)).toEqual(tile);
});

test('a single waypoint has tiles around it at low zooms only', () => {
  const urls = tileUrlsForRoute([point(48, -5)], [9, 10, 11, 14], TEMPLATE);
  expect(urls.length).toBe(2 * 25); // 5 by 5 tiles each at the zooms 9 and 10
  expect(tileUrlsForRoute([], [9], TEMPLATE)).toEqual([]);
});

test('a route across 180 degrees has only the tiles of the short way', () => {
  const fiji = [point(-17, 179), point(-18, -179)];
  for (const zoom of [6, 10, 12]) {
    const columns = tileUrlsForRoute(fiji, [zoom], TEMPLATE).map((url) => Number(url.split('/')[1]));
    expect(columns).toContain(0);
    expect(columns).toContain(2 ** zoom - 1);
    expect(columns).not.toContain(2 ** (zoom - 1));
  }
});

test('at high zooms only the tiles along the legs are included', () => {
  const urls = tileUrlsForRoute([point(45, -10), point(45, -9), point(46, -9)], [12], TEMPLATE);
  const { x, y } = latLngToTileXY(45, -9.5, 12); // on a leg, which has two tiles on each side
  expect(urls).toContain(`12/${x}/${y + 2}`);
  expect(urls).not.toContain(`12/${x}/${y + 3}`);
  expect(new Set(urls).size).toBe(urls.length);
});
