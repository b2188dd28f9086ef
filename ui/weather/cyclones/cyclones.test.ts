/*
 * Checks how a route is compared with tropical cyclones, and how the service's replies are read
 * before that. Cones and positions are built as GeoJSON features and go through the valibot
 * schemas, while the near-pass cases build their cyclone by hand to set its hours directly.
 * Features give longitude first, routes name lat and lng. Several cases lie across 180°, where
 * longitudes change sign.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { crossingsOf, cyclonesWithoutCone } from './conesOnRoute';
import { areOfOneRun, Cones, type Cyclone, Cyclones, cycloneCategory, labelledTime } from './cyclone';
import { nearPassOn } from './nearPass';

/**
 * The given properties are spread last, so they can replace the default basin and storm number.
 * Without that, all features carry the same two values.
 */
const feature = (properties: object, type: string, coordinates: unknown) => ({
  properties: { BASIN: 'SP', STORMNUM: 3, ...properties },
  geometry: { type, coordinates },
});
const cones = (type: string, coordinates: unknown, properties = {}) =>
  v.parse(Cones, { features: [feature(properties, type, coordinates)] }).list;

/**
 * A closed ring around 20° S, with its first corner repeated at the end as GeoJSON requires.
 * square(179, 183) reaches from 22° S to 18° S. Longitudes are left as given, so that 183 and -177
 * can both be tried.
 */
const square = (west: number, east: number, half = 2) => [
  [west, -20 - half],
  [east, -20 - half],
  [east, -20 + half],
  [west, -20 + half],
  [west, -20 - half],
];

const MINUTE = 60_000;
/**
 * From 178.4° to -175.2°, which is 184.8°, the direct way is 6.4 degrees across 180°. Both ends
 * lie outside a square from 179° to 183°, so only the leg between them can meet it.
 */
const suva = { lat: -18.2, lng: 178.4 };
const tonga = { lat: -21.1, lng: -175.2 };
const north = { lat: -10, lng: -178 };

test.each([
  {
    why: 'has longitudes beyond 180°',
    type: 'Polygon',
    shape: [square(179, 183)],
    way: [suva, tonga],
    meets: true,
  },
  {
    why: 'changes sign at 180°',
    type: 'Polygon',
    shape: [square(179, -177)],
    way: [suva, tonga],
    meets: true,
  },
  {
    why: 'is cut at 180°',
    type: 'MultiPolygon',
    shape: [[square(179, 180)], [square(-180, -177)]],
    way: [tonga, suva],
    meets: true,
  },
  {
    why: 'the route goes round',
    type: 'Polygon',
    shape: [square(179, 183)],
    way: [suva, north, tonga],
    meets: false,
  },
  {
    why: 'has a hole around the whole route',
    type: 'Polygon',
    shape: [square(170, 190, 9), square(175, 187, 4)],
    way: [suva, tonga],
    meets: false,
  },
  {
    why: 'lies around a route of one waypoint',
    type: 'Polygon',
    shape: [square(170, 190, 9)],
    way: [suva],
    meets: true,
  },
])('a cone that $why is crossed by the route: $meets', ({ type, shape, way, meets }) => {
  const crossings = crossingsOf({ cones: cones(type, shape), cyclones: [] }, way);
  // One crossing is expected even for the cone cut into two polygons at 180°: its parts must not
  // count separately.
  expect(crossings).toHaveLength(meets ? 1 : 0);
});

test('a crossing is where the route enters the cone', () => {
  const [crossing] = crossingsOf({ cones: cones('Polygon', [square(181, 183)]), cyclones: [] }, [
    suva,
    tonga,
  ]);
  // The cone begins at 181°, but the entry is expected in the signed form, -179°.
  expect(crossing?.entry.lng).toBeCloseTo(-179, 3);
  expect(crossing?.entry.lat).toBeCloseTo(-19.378, 2); // 2.6 of 6.4 degrees on the way
});

/** A position of a cyclone. TAU and FCSTPRD are its hours ahead, which the service often leaves constant. FLDATELBL is its time. */
const point = (properties: object, lat: number) =>
  feature({ STORMNAME: 'ULA', ...properties }, 'Point', [178, lat]);

test('positions are sorted by the time in their label, and 9999 is read as unknown', () => {
  // The later position comes first and both have the same TAU and FCSTPRD, so only the labels can
  // give the right order. The course of 350° must come from the earlier position, as the later one
  // has 9999.
  const { list } = v.parse(Cyclones, {
    features: [
      point(
        { TAU: 0, FCSTPRD: 120, FLDATELBL: '2026-06-04 5:00 PM Thu PDT', MAXWIND: 9999, TCDIR: 9999 },
        -20,
      ),
      point({ TAU: 0, FCSTPRD: 120, FLDATELBL: '2026-06-04 06:00 AM Thu UTC', MAXWIND: 63, TCDIR: 350 }, -18),
    ],
  });
  expect(list).toMatchObject([
    {
      name: 'ULA',
      towardsDeg: 350,
      speedKn: null,
      positions: [
        { lat: -18, windKn: 63, category: 'TS' },
        { lat: -20, windKn: null, category: null, timeMs: Date.UTC(2026, 5, 5) }, // 5 PM in California
      ],
    },
  ]);
});

// 12 AM is hour 0 and 12 PM is hour 12. Date.UTC counts months from 0, so 4 is May. A label that
// can't be read gives null.
test.each([
  ['2026-05-30 12:00 AM Sat UTC', Date.UTC(2026, 4, 30)],
  ['2026-05-30 12:30 PM Sat UTC', Date.UTC(2026, 4, 30, 12, 30)],
  ['Saturday morning', null],
])('the time in the label "%s"', (label, timeMs) => expect(labelledTime(label)).toBe(timeMs));

// The wind decides where it is known: 63 kn is still TS, 64 kn is category 1. Without it the class
// is used, but class 0 alone gives no category.
test.each([
  [33, null, 'TD'],
  [63, 0, 'TS'],
  [64, null, '1'],
  [null, 4, '4'],
  [null, 0, null],
])('the category for a wind of %s kn and the class %s is %s', (windKn, saffirSimpson, category) =>
  expect(cycloneCategory(windKn, saffirSimpson)).toBe(category),
);

test('a cyclone without a cone is listed as not judged, unless it is far from the route', () => {
  const { list: cyclones } = v.parse(Cyclones, { features: [point({}, -20)] });
  expect(cyclonesWithoutCone({ cyclones, cones: [] }, [suva, tonga])).toHaveLength(1);
  expect(cyclonesWithoutCone({ cyclones, cones: [] }, [{ lat: 48, lng: -5 }])).toHaveLength(0);
  expect(
    cyclonesWithoutCone({ cyclones, cones: cones('Polygon', [square(179, 183)]) }, [suva, tonga]),
  ).toEqual([]);
});

/** Moves south across 180° from 15° to 25° S, in the two days from hour 0 on. */
const moving = [
  { lat: -15, lng: 178, hour: 0 },
  { lat: -25, lng: -178, hour: 48 },
];
/** In the middle of its forecast it is at 20° S 180°, and 200 miles around are barred: 3.3 degrees. */
test.each([
  { why: 'meets it', lat: -20, lng: -179.5, hours: [24], positions: moving, nm: 28 },
  { why: 'passes at the edge', lat: -23.2, lng: 180, hours: [24], positions: moving, nm: 192 },
  { why: 'passes beyond it', lat: -23.6, lng: 180, hours: [24], positions: moving, nm: null },
  {
    why: 'passes where it was a day before',
    lat: -15,
    lng: 178,
    hours: [24, 48],
    positions: moving,
    nm: null,
  },
  {
    why: 'passes where it will be in two days',
    lat: -25,
    lng: -178,
    hours: [0],
    positions: moving,
    nm: null,
  },
  { why: 'lies in its way', lat: -20, lng: 180, hours: [0, 48], positions: moving, nm: 0 },
  { why: 'comes after the forecast', lat: -25, lng: -178, hours: [49], positions: moving, nm: null },
  {
    why: 'is there now, without a forecast',
    lat: -16,
    lng: 178,
    hours: [8],
    positions: moving.slice(0, 1),
    nm: 60,
  },
  {
    why: 'comes days later, without a forecast',
    lat: -15,
    lng: 178,
    hours: [60],
    positions: moving.slice(0, 1),
    nm: null,
  },
  { why: 'knows no place of it', lat: -15, lng: 178, hours: [0], positions: [], nm: null },
])('a boat that $why is $nm miles from a cyclone', ({ lat, lng, hours, positions, nm }) => {
  // Times count from hour 0, and now is hour 6. At hour 24 the radius is 100 + 100 × 1 = 200
  // miles, so 3.2 degrees (192 miles) is too near and 3.6 degrees (216 miles) isn't. A lone
  // position at hour 0 is held until hour 24: at hour 8 the radius is 133 miles, which covers the
  // boat 60 miles off.
  const way = hours.map((hour) => ({ lat, lng, time: hour * 60 * MINUTE }));
  const places = positions.map(({ hour, ...place }) => ({ ...place, timeMs: hour * 60 * MINUTE }));
  // The cast is enough because nearPassOn reads only the name and the positions of a cyclone.
  const cyclone = { name: 'ULA', positions: places } as unknown as Cyclone;
  const pass = nearPassOn(way, [cyclone], 6 * 60 * MINUTE);
  expect(pass && Math.round(pass.nm)).toBe(nm);
});

// An empty list is reported to the user as no cyclone in any ocean, so a truncated reply must fail
// to parse instead of passing for one.
test('a truncated list or an error is refused', () => {
  for (const body of [
    { features: [], exceededTransferLimit: true },
    { features: [], properties: { exceededTransferLimit: true } },
    { error: { code: 500 } },
  ])
    expect(v.safeParse(Cyclones, body).success).toBe(false);
});

test.each([
  {
    why: 'all are fresh, but refreshed at different minutes',
    old: [false, false],
    apart: 12,
    isOneRun: true,
  },
  { why: 'one is stale', old: [false, true], apart: 30, isOneRun: false },
  { why: 'all are stale, but fetched together', old: [true, true], apart: 1, isOneRun: true },
])('the lists are from the same update of the service when $why: $isOneRun', ({ old, apart, isOneRun }) => {
  // The second list is fetched the given number of minutes before the first, hence the minus sign.
  expect(areOfOneRun(old.map((isOld, i) => ({ isOld, fetchedAt: -i * apart * MINUTE })))).toBe(isOneRun);
});
