import { expect, test } from 'vitest';
import type { GribCacheEntry } from '../weather/grib/files/gribCache';
import { bestGrib, isReady, neededUntil, type OnBoard } from './onBoard';

const HOUR = 3_600_000;
const now = Date.UTC(2026, 11, 24);
const passage = [
  { lat: 48, lng: -5 },
  { lat: 46, lng: -5 }, // 120 NM: a day
];
const complete: OnBoard = {
  forecast: { fetchedAt: now, endMs: now + 25 * HOUR, hasSea: true },
  grib: { savedAt: now, endMs: now + 25 * HOUR, hasSea: true },
  tiles: { cached: 9, total: 9 },
  harbours: { cached: 2, total: 2 },
};
const early = now + 20 * HOUR;
const old = now - 25 * HOUR;

test.each([
  ['everything on board', complete, true, true],
  [
    'a forecast that ends on the way',
    { ...complete, forecast: { ...complete.forecast, endMs: early } },
    true,
    false,
  ],
  ['a file that ends on the way', { ...complete, grib: { ...complete.grib, endMs: early } }, true, false],
  ['yesterday’s forecast', { ...complete, forecast: { ...complete.forecast, fetchedAt: old } }, true, false],
  ['yesterday’s file', { ...complete, grib: { ...complete.grib, savedAt: old } }, true, false],
  ['no waves', { ...complete, forecast: { ...complete.forecast, hasSea: false } }, true, false],
  ['a tile missing', { ...complete, tiles: { cached: 8, total: 9 } }, true, false],
  ['no tiles allowed, and no chart of one’s own', { ...complete, tiles: null }, false, false],
  ['a chart of one’s own in place of tiles', { ...complete, tiles: null }, true, true],
  ['seamarks, but no chart under them', complete, false, false],
] as [string, OnBoard, boolean, boolean][])(
  'whether a route is ready with %s',
  (_, onBoard, hasMap, ready) => {
    expect(isReady(onBoard, hasMap, neededUntil(passage, now), now)).toBe(ready);
  },
);

test('a GRIB file without waves is used only when there is no other, however long its forecast', () => {
  const file = {
    bounds: { south: 45, north: 49, west: -6, east: -4 },
    importedAt: now,
    referenceTime: now,
    lastForecastHour: 48,
    parameters: ['wind_u', 'wind_v', 'wave_height'],
  } as GribCacheEntry;
  const windOnly = { ...file, lastForecastHour: 96, parameters: ['wind_u', 'wind_v'] };
  const elsewhere = { ...file, bounds: { ...file.bounds, south: 47 } };
  expect(bestGrib([windOnly, file], passage)).toMatchObject({ hasSea: true, endMs: now + 48 * HOUR });
  expect(bestGrib([windOnly, elsewhere], passage)).toMatchObject({ hasSea: false });
});
