import { expect, test } from 'vitest';
import { haversineNm } from '../../common/sphere';
import { formatLaylineEta } from '../core/i18n/durations';
import { BUILTIN_POLARS } from '../routing/polar/builtinPolars';
import { corridorOf } from './corridor';
import { approachTo, wayToMark } from './laylines';

const north = { speedKn: 12, fromDeg: 0, current: null };
const [cruiser = null] = BUILTIN_POLARS;
const withCurrent = (velocity: number, direction: number) => ({ ...north, current: { velocity, direction } });

// The wind is from the north. `leg` is the bearing of the mark, `bearings` are those of the laylines as seen from the mark, and
// "fetched" means that the boat reaches it without a tack or gybe.
// The cruiser makes 5.3 kn at 45° and 5.5 kn at 165°, which is best to windward and to leeward, and 6.8 kn at 90°.
test.each([
  { which: 'to windward', leg: 0, result: 'upwind', bearings: [225, 135] },
  { which: '30° off the wind', leg: 30, result: 'upwind', bearings: [225, 135] },
  { which: '50° off the wind', leg: 50, result: 'fetched', bearings: [] },
  { which: 'on a reach', leg: 260, result: 'fetched', bearings: [] },
  { which: 'to leeward', leg: 190, result: 'downwind', bearings: [345, 15] },
  { which: 'to windward, without a polar', leg: 0, polar: null, result: 'upwind', bearings: [225, 135] },
  { which: 'to leeward, without a polar', leg: 180, polar: null, result: 'downwind', bearings: [330, 30] },
  { which: 'in a calm', leg: 0, wind: { ...north, speedKn: 0 }, result: 'calm', bearings: [] },
  // Port tack: 3.75 kn north and 3.75 + 2 east. Starboard: 3.75 north and 3.75 - 2 west.
  {
    which: '30° off the wind, in a cross current',
    leg: 30,
    wind: withCurrent(2, 90),
    result: 'upwind',
    bearings: [236.9, 155],
  },
  {
    which: '40° off the wind, in a current that lets one tack reach the mark',
    leg: 320,
    wind: withCurrent(2, 90),
    result: 'fetched',
    bearings: [],
  },
  {
    which: 'against a current faster than the boat',
    leg: 0,
    wind: withCurrent(8, 180),
    result: 'none',
    bearings: [],
  },
])(
  'a leg $which: $result, laylines at $bearings',
  ({ leg, polar = cruiser, wind = north, result, bearings }) => {
    const way = wayToMark(polar, leg, wind);
    expect(way.result).toBe(result);
    expect(way.lines.map(({ bearing }) => Math.round(bearing * 10) / 10)).toEqual(bearings);
  },
);

test('a current towards the mark adds to the speed made good', () => {
  const vmc = (wind: typeof north | ReturnType<typeof withCurrent>) =>
    wayToMark(cruiser, 0, wind).lines[0]?.vmc;
  expect(vmc(north)).toBeCloseTo(3.75, 2);
  expect(vmc(withCurrent(1, 0))).toBeCloseTo(4.75, 2);
});

const mark = { lat: 0, lng: 0 };
/** The port-tack layline. Its bearing is from the mark, so the boat sails along it to the north-east. */
const port = { bearing: 225 };
const starboard = { bearing: 135 };

test.each([
  { where: 'between the lines', boat: { lat: -0.1, lng: 0 }, overstood: false },
  { where: 'just before the line', boat: { lat: -0.1, lng: -0.09 }, overstood: false },
  { where: 'past the line', boat: { lat: -0.1, lng: -0.11 }, overstood: true },
])('`hasOverstood` is $overstood for a boat $where', ({ boat, overstood }) =>
  expect(approachTo(mark, port, starboard, boat)?.hasOverstood).toBe(overstood),
);

// The boat lies 5 miles from the mark, halfway between the laylines. She reaches each after 2.5 miles / cos(half their angle).
test.each([
  { way: 'tacks', angle: 90, miles: 3.536 },
  { way: 'gybes', angle: 60, miles: 2.887 },
  { way: 'gybes almost before the wind', angle: 30, miles: 2.588 },
])('a boat that $way sails $miles miles to each layline', ({ angle, miles }) => {
  const [line, otherLine] = [{ bearing: angle / 2 }, { bearing: 360 - angle / 2 }];
  const boat = { lat: 5 / 60, lng: 0 };
  for (const approach of [approachTo(mark, line, otherLine, boat), approachTo(mark, otherLine, line, boat)]) {
    expect(approach?.awayNm).toBeCloseTo(miles, 2);
    const { lat, lng } = approach?.foot ?? mark;
    expect(haversineNm(boat.lat, boat.lng, lat, lng)).toBeCloseTo(miles, 2);
  }
});

test('no approach is returned for a boat on the line, or far from it', () => {
  expect(approachTo(mark, port, starboard, { lat: -0.1, lng: -0.1 })).toBeNull();
  expect(approachTo(mark, port, starboard, { lat: -0.1, lng: 0.2 })).toBeNull();
});

test.each([
  [0.5, '30s'],
  [5, '5min'],
  [90, '1h 30min'],
  [300, '5h'],
])('%d minutes read "%s"', (minutes, text) => expect(formatLaylineEta(minutes)).toBe(text));

test('the corridor along a route is narrow on legs whose middle is within 20 miles of the route’s start or end, has no gap at a corner, and crosses 180°', () => {
  const widths = (...lngs: number[]) =>
    corridorOf(lngs.map((lng) => ({ lat: 0, lng }))).map(({ halfWidthNm }) => halfWidthNm);
  expect(widths(0, 0.5)).toEqual([0.3]); // 30 NM
  expect(widths(0, 0.6, 2, 2.6)).toEqual([0.3, 1.5, 0.3]);
  expect(widths(0)).toEqual([]);
  // A turn from east to north: the right edge begins where that of the first leg ended, south of the corner.
  const [, north] = corridorOf([{ lat: 0, lng: 0 }, { lat: 0, lng: 0.1 }, { lat: 0.1, lng: 0.1 }]); // biome-ignore format: a row
  expect(north?.leftEdge).toHaveLength(21);
  expect(north?.rightEdge[0]).toEqual({ lat: expect.closeTo(-0.005, 5), lng: expect.closeTo(0.1, 5) });
  const [leg] = corridorOf([{ lat: 0, lng: 179.9 }, { lat: 0, lng: -179.9 }]); // biome-ignore format: a row
  expect(leg?.leftEdge.map(({ lat }) => lat)).toEqual(Array(21).fill(expect.closeTo(0.3 / 60, 5)));
  expect((leg?.leftEdge[20]?.lng ?? 0) - (leg?.leftEdge[0]?.lng ?? 0)).toBeCloseTo(0.2, 5);
});
