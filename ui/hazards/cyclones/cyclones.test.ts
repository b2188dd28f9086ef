/*
 * Tests how cyclone data is read and how a route is judged against it. Raw features go through the
 * real schemas first, so a case on cones also covers the reading of polygons. The helpers build
 * these features with one shared basin and number, which is how a cone and a cyclone in different
 * lists come to belong together.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { crossingsOf, unjudgedOn } from './conesOnRoute';
import { areOfOneRun, Cones, Cyclones, cycloneCategory, labelledTime } from './cyclone';

/**
 * The id becomes "SP3" unless a test overrides the basin or number.
 */
const feature = (properties: object, type: string, coordinates: unknown) => ({
  properties: { BASIN: 'SP', STORMNUM: 3, ...properties },
  geometry: { type, coordinates },
});
const cones = (type: string, coordinates: unknown, properties = {}) =>
  v.parse(Cones, { features: [feature(properties, type, coordinates)] }).list;

/**
 * A closed ring around 20° south, longitude first. With the default half it reaches from 22° to
 * 18° south; east may be above 180 or below west, to try the ways of writing an area across the
 * date line.
 */
const square = (west: number, east: number, half = 2) => [
  [west, -20 - half],
  [east, -20 - half],
  [east, -20 + half],
  [west, -20 + half],
  [west, -20 - half],
];

/**
 * From here to Tonga the short way leads across 180°, over 6.4 degrees of longitude.
 */
const suva = { lat: -18.2, lng: 178.4 };
const tonga = { lat: -21.1, lng: -175.2 };
const north = { lat: -10, lng: -178 };

// The first three shapes are nearly the same area written differently. In the case of the hole,
// both marks lie within 175° to 187° and 24° to 16° south, so the leg never touches the ring of
// the cone itself.
test.each([
  {
    why: 'counts on beyond 180°',
    type: 'Polygon',
    shape: [square(179, 183)],
    way: [suva, tonga],
    meets: true,
  },
  { why: 'jumps at 180°', type: 'Polygon', shape: [square(179, -177)], way: [suva, tonga], meets: true },
  {
    why: 'is cut at 180°',
    type: 'MultiPolygon',
    shape: [[square(179, 180)], [square(-180, -177)]],
    way: [tonga, suva],
    meets: true,
  },
  {
    why: 'is sailed round',
    type: 'Polygon',
    shape: [square(179, 183)],
    way: [suva, north, tonga],
    meets: false,
  },
  {
    why: 'has a hole with all of the route in it',
    type: 'Polygon',
    shape: [square(170, 190, 9), square(175, 187, 4)],
    way: [suva, tonga],
    meets: false,
  },
  {
    why: 'lies round a route of one mark',
    type: 'Polygon',
    shape: [square(170, 190, 9)],
    way: [suva],
    meets: true,
  },
])('a cone that $why: $meets', ({ type, shape, way, meets }) => {
  const crossings = crossingsOf({ cones: cones(type, shape), cyclones: [] }, way);
  expect(crossings).toHaveLength(meets ? 1 : 0);
});

test('a route is warned where it enters the cone', () => {
  const [crossing] = crossingsOf({ cones: cones('Polygon', [square(181, 183)]), cyclones: [] }, [
    suva,
    tonga,
  ]);
  // The western edge at 181° is -179° once it is brought back into range.
  expect(crossing?.at.lng).toBeCloseTo(-179, 3);
  // The leg falls by 2.9 degrees of latitude in all: 2.9 × 2.6 / 6.4 is 1.178, taken from -18.2.
  expect(crossing?.at.lat).toBeCloseTo(-19.378, 2); // 2.6 of 6.4 degrees on the way
});

const point = (properties: object, lat: number) =>
  feature({ STORMNAME: 'ULA', ...properties }, 'Point', [178, lat]);

// TAU and FCSTPRD are the same at both points, so only the labels can give the order. 5 PM PDT is
// midnight UTC of 5 June, later than 6 AM UTC on the 4th, so the second feature comes first and
// its direction counts.
test('the present position is the earliest by its label, and 9999 is no value', () => {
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
        { lat: -20, windKn: null, category: null, timeMs: Date.UTC(2026, 5, 5) },
      ],
    },
  ]);
});

// Twelve o'clock is the edge case: 12 AM must become hour 0 and 12 PM hour 12.
test.each([
  ['2026-05-30 12:00 AM Sat UTC', Date.UTC(2026, 4, 30)],
  ['2026-05-30 12:30 PM Sat UTC', Date.UTC(2026, 4, 30, 12, 30)],
  ['Saturday morning', null],
])('the label "%s"', (label, timeMs) => expect(labelledTime(label)).toBe(timeMs));

// A class of 1 to 5 wins over the wind. Class 0 is no category, so the wind decides, and without
// wind the result is null.
test.each([
  [33, null, 'TD'],
  [63, 0, 'TS'],
  [64, null, '1'],
  [null, 4, '4'],
  [null, 0, null],
])('%s kn and class %s are %s', (windKn, saffirSimpson, category) =>
  expect(cycloneCategory(windKn, saffirSimpson)).toBe(category),
);

test('without a cone a route is not judged, unless the cyclone is in another ocean', () => {
  const { list: cyclones } = v.parse(Cyclones, { features: [point({}, -20)] });
  expect(unjudgedOn({ cyclones, cones: [] }, [suva, tonga])).toHaveLength(1);
  expect(unjudgedOn({ cyclones, cones: [] }, [{ lat: 48, lng: -5 }])).toHaveLength(0);
  // This cone has the cyclone's id, which is enough to take the cyclone off the list, whether or
  // not the route meets it.
  expect(unjudgedOn({ cyclones, cones: cones('Polygon', [square(179, 183)]) }, [suva, tonga])).toEqual([]);
});

// The flag is refused both at the top and inside the properties; the error body fails because it
// has no features.
test('a list that was cut short or holds an error is no list', () => {
  for (const body of [
    { features: [], exceededTransferLimit: true },
    { features: [], properties: { exceededTransferLimit: true } },
    { error: { code: 500 } },
  ])
    expect(v.safeParse(Cyclones, body).success).toBe(false);
});

const MINUTE = 60_000;
// The limit of 10 minutes holds only when a list is old: fresh ones 12 minutes apart pass, while
// 30 minutes with one old list don't.
test.each([
  {
    why: 'after an outage of one list they are renewed at other minutes',
    old: [false, false],
    apart: 12,
    whole: true,
  },
  { why: 'one list is missing in the new run', old: [false, true], apart: 30, whole: false },
  { why: 'all are of yesterday', old: [true, true], apart: 1, whole: true },
])('$why: a whole run is $whole', ({ old, apart, whole }) => {
  expect(areOfOneRun(old.map((isOld, i) => ({ isOld, fetchedAt: -i * apart * MINUTE })))).toBe(whole);
});
