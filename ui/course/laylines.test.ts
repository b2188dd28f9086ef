import { expect, test } from 'vitest';
import { BUILTIN_POLARS } from '../routing/polar/builtinPolars';
import { corridorOf } from './corridor';
import { approachTo, formatLaylineEta, type Layline, laylinesAt, nextWaypointIndex } from './laylines';

const north = { speedKn: 12, fromDeg: 0, currentKn: 0, currentDeg: 0 };
const bearings = (lines: readonly Layline[]) => lines.map(({ bearing }) => bearing);

test('without a polar the lines lie at 45° upwind and 150° downwind', () => {
  expect(bearings(laylinesAt(null, 0, north))).toEqual([225, 135]);
  expect(bearings(laylinesAt(null, 180, north))).toEqual([330, 30]);
});

test.each(BUILTIN_POLARS.map((polar) => [polar.name, polar] as const))(
  'with the polar of %s they lie where the boat comes from, upwind and downwind',
  (_, polar) => {
    const [port, starboard] = laylinesAt(polar, 0, north);
    expect(port?.bearing).toBeCloseTo(180 + (port?.twa ?? 0), 5);
    expect(starboard?.bearing).toBeCloseTo(180 - (starboard?.twa ?? 0), 5);
    expect(port?.twa).toBeLessThan(60);
    expect(port?.vmc).toBeGreaterThan(2);
    expect(laylinesAt(polar, 180, north)[0]?.twa).toBeGreaterThan(120);
    // A current towards the mark helps.
    const helped = laylinesAt(polar, 0, { ...north, currentKn: 1 })[0];
    expect((helped?.vmc ?? 0) - (port?.vmc ?? 0)).toBeCloseTo(1, 5);
  },
);

const mark = { lat: 0, lng: 0 };
/** To the south-west: the boat sails it north-east, on port tack. */
const port: Layline = { tack: 'port', bearing: 225, twa: 45, vmc: null, isGybe: false };

test.each([
  { why: 'beating between the lines', boat: { lat: -0.1, lng: 0 }, overstood: false },
  { why: 'close to the line, not there yet', boat: { lat: -0.1, lng: -0.09 }, overstood: false },
  { why: 'past the line', boat: { lat: -0.1, lng: -0.11 }, overstood: true },
])('a boat $why', ({ boat, overstood }) =>
  expect(approachTo(mark, port, 0, boat)?.hasOverstood).toBe(overstood),
);
test('on the line, and far from it, there is nothing to say', () => {
  expect(approachTo(mark, port, 0, { lat: -0.1, lng: -0.1 })).toBeNull();
  expect(approachTo(mark, port, 0, { lat: -0.1, lng: 0.2 })).toBeNull();
});

test('the next mark, also across 180°', () => {
  const route = [179.8, 179.95, -179.9].map((lng) => ({ lat: 0, lng }));
  const next = (lng: number) => nextWaypointIndex(route, { lat: 0.01, lng });
  expect([179.7, 179.9, 179.949, 179.99, -179.5].map(next)).toEqual([0, 1, 2, 2, 2]);
});

test.each([
  [0.5, '30s'],
  [5, '5min'],
  [90, '1h 30min'],
  [300, '5h'],
])('%d minutes read "%s"', (minutes, text) => expect(formatLaylineEta(minutes)).toBe(text));

test('the corridor is narrow within 20 miles of the ends, and follows a leg over 180°', () => {
  const widths = (...lngs: number[]) =>
    corridorOf(lngs.map((lng) => ({ lat: 0, lng }))).map(({ halfWidthNm }) => halfWidthNm);
  expect(widths(0, 0.5)).toEqual([0.3]); // 30 NM
  expect(widths(0, 0.6, 2, 2.6)).toEqual([0.3, 1.5, 0.3]);
  expect(widths(0)).toEqual([]);
  const [leg] = corridorOf([{ lat: 0, lng: 179.9 }, { lat: 0, lng: -179.9 }]); // biome-ignore format: a row
  expect(leg?.left.map(({ lat }) => lat)).toEqual(Array(21).fill(expect.closeTo(0.3 / 60, 5)));
  expect((leg?.left[20]?.lng ?? 0) - (leg?.left[0]?.lng ?? 0)).toBeCloseTo(0.2, 5);
});
