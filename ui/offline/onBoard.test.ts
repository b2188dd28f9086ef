import { expect, test } from 'vitest';
import { chartsAlong, isReady, type OnBoard } from './onBoard';

const now = Date.UTC(2026, 11, 24);
const later = now + 3_600_000;
const all: OnBoard = {
  forecast: { fetchedAt: now, endMs: later },
  gribEndMs: later,
  tiles: { held: 9, total: 9 },
};

test.each([
  ['all that can be had', all, true, true],
  ['a forecast that has ended', { ...all, forecast: { fetchedAt: now, endMs: now } }, true, false],
  ['a tile missing', { ...all, tiles: { held: 8, total: 9 } }, true, false],
  ['no tiles to be had, and no chart of one’s own', { ...all, tiles: null }, false, false],
  ['a chart of one’s own in place of tiles', { ...all, tiles: null }, true, true],
  ['seamarks, but no chart under them', all, false, false],
])('with %s a route is ready or not', (_, onBoard, hasMap, ready) => {
  expect(isReady(onBoard, hasMap, now)).toBe(ready);
});

test('a chart over 180 degrees lies along a route there', () => {
  const fiji = [
    { lat: -17, lng: 179 },
    { lat: -18, lng: -179 },
  ];
  expect(chartsAlong([{ bounds: [178, -19, -178, -16] }, { bounds: [0, -19, 10, -16] }, {}], [fiji])).toBe(1);
});
