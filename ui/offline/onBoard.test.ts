import { expect, test } from 'vitest';
import { isReady, neededUntil, type OnBoard } from './onBoard';

const HOUR = 3_600_000;
const now = Date.UTC(2026, 11, 24);
const passage = [
  { lat: 48, lng: -5 },
  { lat: 46, lng: -5 }, // 120 NM: a day
];
const all: OnBoard = {
  forecast: { fetchedAt: now, endMs: now + 25 * HOUR, hasSea: true },
  gribEndMs: now + 25 * HOUR,
  tiles: { held: 9, total: 9 },
};
const early = now + 20 * HOUR;

test.each([
  ['all that can be had', all, true, true],
  ['a forecast that ends on the way', { ...all, forecast: { ...all.forecast, endMs: early } }, true, false],
  ['a file that ends on the way', { ...all, gribEndMs: early }, true, false],
  ['no waves', { ...all, forecast: { ...all.forecast, hasSea: false } }, true, false],
  ['a tile missing', { ...all, tiles: { held: 8, total: 9 } }, true, false],
  ['no tiles to be had, and no chart of one’s own', { ...all, tiles: null }, false, false],
  ['a chart of one’s own in place of tiles', { ...all, tiles: null }, true, true],
  ['seamarks, but no chart under them', all, false, false],
] as [string, OnBoard, boolean, boolean][])(
  'with %s a route is ready or not',
  (_, onBoard, hasMap, ready) => {
    expect(isReady(onBoard, hasMap, neededUntil(passage, now))).toBe(ready);
  },
);
