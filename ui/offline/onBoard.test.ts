/*
 * Checks when a route counts as ready, which GRIB file is chosen for it, and which tiles are worth
 * storing. The readiness cases start from one complete set of data and each spoils or replaces a
 * part of it, so a failure points to a single rule. Fixed times and a short passage keep the
 * limits easy to work out by hand.
 */
import { expect, test } from 'vitest';
import { readLand } from '../../common/land/readLand';
import { latLngToTileXY } from '../core/map/tileAddresses';
import type { GribCacheEntry } from '../weather/grib/files/gribCache';
import { bestGrib, forecastNeededUntil, isReady, type OnBoard } from './onBoard';
import { isTileWanted } from './routeTiles';

const HOUR = 3_600_000;
const now = Date.UTC(2026, 11, 24);
/**
 * At 5 knots, 120 NM take 24 hours, so forecasts are needed until `now` plus 24 hours.
 */
const passage = [
  { lat: 48, lng: -5 },
  { lat: 46, lng: -5 }, // 120 NM: a day
];
/**
 * Ends one hour after the passage, so the end is no obstacle unless a case changes it.
 */
const forecast = { fetchedAt: now, endMs: now + 25 * HOUR, hasSea: true };
const grib = { savedAt: now, endMs: now + 25 * HOUR, hasSea: true };
const complete: OnBoard = {
  forecast,
  grib,
  tiles: { cached: 9, total: 9 },
  harbours: { cached: 2, total: 2 },
};
/**
 * Four hours short of the 24 that the passage takes.
 */
const onTheWayMs = now + 20 * HOUR;
const yesterdayMs = now - 25 * HOUR;

test.each<{ state: string; changes: Partial<OnBoard>; hasMap?: boolean; ready: boolean }>([
  { state: 'all data are stored', changes: {}, ready: true },
  {
    state: 'the forecast ends on the way',
    changes: { forecast: { ...forecast, endMs: onTheWayMs } },
    ready: false,
  },
  { state: 'the GRIB file ends on the way', changes: { grib: { ...grib, endMs: onTheWayMs } }, ready: false },
  {
    state: 'the forecast is of yesterday',
    changes: { forecast: { ...forecast, fetchedAt: yesterdayMs } },
    ready: false,
  },
  {
    state: 'the GRIB file is of yesterday',
    changes: { grib: { ...grib, savedAt: yesterdayMs } },
    ready: false,
  },
  { state: 'the forecast has no waves', changes: { forecast: { ...forecast, hasSea: false } }, ready: false },
  { state: 'a tile is missing', changes: { tiles: { cached: 8, total: 9 } }, ready: false },
  {
    state: 'there are neither tiles nor charts of the sailor',
    changes: { tiles: null },
    hasMap: false,
    ready: false,
  },
  { state: 'charts of the sailor replace the tiles', changes: { tiles: null }, ready: true },
  { state: 'there are seamarks, but no chart below them', changes: {}, hasMap: false, ready: false },
])('when $state, a route is ready: $ready', ({ changes, hasMap = true, ready }) => {
  // Computed from the same passage and `now` as the data above, so the result doesn't depend on
  // the clock.
  const untilMs = forecastNeededUntil(passage, now);
  expect(isReady({ ...complete, ...changes }, hasMap, untilMs, now)).toBe(ready);
});

test('of the GRIB files that cover the route, one with waves comes first, and one that the sailor has removed doesn’t count', () => {
  // The bounds enclose the whole passage, from 46 to 48 north at 5 west. The cast allows for
  // leaving out fields that bestGrib doesn't read.
  const file = {
    bounds: { south: 45, north: 49, west: -6, east: -4 },
    importedAt: now,
    referenceTime: now,
    lastForecastHour: 48,
    parameters: ['wind_u', 'wind_v', 'wave_height'],
  } as GribCacheEntry;
  // Its 96 hours outlast the 48 of `file`, yet it comes second, as waves count before length.
  const windOnly = { ...file, lastForecastHour: 96, parameters: ['wind_u', 'wind_v'] };
  // A southern edge at 47 leaves out the waypoint at 46, so this file doesn't cover the route
  // despite its waves.
  const elsewhere = { ...file, bounds: { ...file.bounds, south: 47 } };
  expect(bestGrib([windOnly, file], passage)).toMatchObject({ hasSea: true, endMs: now + 48 * HOUR });
  expect(bestGrib([windOnly, elsewhere], passage)).toMatchObject({ hasSea: false });
  expect(bestGrib([windOnly, { ...file, isRemoved: true }], passage)).toMatchObject({ hasSea: false });
});

test.each([
  { place: 'Le Marin', lat: 14.4, lng: -60.9, zooms: [8, 9, 14] },
  { place: 'the middle of the Atlantic', lat: 21.2, lng: -38.1, zooms: [8] },
])('of the zooms 8, 9 and 14, $place needs tiles at $zooms', ({ lat, lng, zooms }) => {
  // Must come first: until the land is loaded, isTileWanted accepts every tile, and the Atlantic
  // would get 9 and 14 as well. Zoom 8 lies below the coastal limit of 9 and is wanted everywhere.
  readLand();
  expect([8, 9, 14].filter((z) => isTileWanted({ ...latLngToTileXY(lat, lng, z), z }))).toEqual(zooms);
});
