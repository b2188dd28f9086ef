/*
 * Checks the spherical geometry against worked positions, with emphasis on legs across 180° and on
 * legs of zero length. Great-circle functions are tested apart from those for legs linear in
 * latitude and longitude, since the two differ on long passages. Some tests chain functions: a
 * point placed with `destinationPointNm` is measured back with `offLegNm`, and an unwrapped path
 * is compared with its box.
 */
import { describe, expect, test } from 'vitest';
import { RAD } from './angles';
import * as sphere from './sphere';

// Longitudes need no folding here, as sine and cosine repeat after 360°: from 179 to -179 the
// difference of -358° acts as 2° east. Between opposite points any bearing would do; 90 results
// from the tiny positive remainder of `Math.sin(Math.PI)`.
test.each<{ leg: [number, number, number, number]; nm: number; bearing: number }>([
  { leg: [0, 0, 0, 1], nm: 60.04, bearing: 90 }, // not 60: the sphere has the Earth's mean radius
  { leg: [0, 179, 0, -179], nm: 120.08, bearing: 90 },
  { leg: [10, 20, 10, 20], nm: 0, bearing: 0 },
  { leg: [0, 0, 0, 180], nm: 10807.28, bearing: 90 },
  { leg: [0, 5, 0, 4], nm: 60.04, bearing: 270 },
  { leg: [48.4583, -5.0956, 49.9599, -5.2065], nm: 90.28, bearing: 357.3 }, // Ushant to the Lizard
])('a leg $leg is $nm NM on $bearing°', ({ leg, nm, bearing }) => {
  expect(sphere.haversineNm(...leg)).toBeCloseTo(nm, 1);
  expect(sphere.initialBearingDeg(...leg)).toBeCloseTo(bearing, 0);
});

test('a destination beyond 180° has a western longitude', () => {
  // 60 NM are 0.9993° on this sphere, so the longitude reaches 180.4993 and folds to -179.5007.
  const [lat, lng] = sphere.destinationPointNm(0, 179.5, 90, 60);
  expect(lat).toBeCloseTo(0, 6);
  expect(lng).toBeCloseTo(-179.5, 2);
});

test('great-circle points include both ends, also for a leg of zero length', () => {
  const points = sphere.greatCirclePoints(50, -5, 40, -70, 4);
  expect(points).toHaveLength(5);
  expect(points[0]?.[1]).toBeCloseTo(-5, 9);
  expect(points[4]?.[0]).toBeCloseTo(40, 9);
  // Equal ends make the central angle 0, which would be a divisor; the start is repeated instead,
  // so exact equality holds.
  expect(sphere.greatCirclePoints(1, 2, 1, 2, 2)).toEqual([[1, 2], [1, 2], [1, 2]]); // biome-ignore format: a row of points
});

describe('longitudes', () => {
  test.each([
    [190, -170],
    [-190, 170],
    [180, -180],
    [540, -180],
    [12, 12],
  ])('%d° folds to %d°', (lng, folded) => expect(sphere.foldLongitude(lng)).toBe(folded));

  test('a route across the date line is drawn without a jump and has a narrow box', () => {
    const suvaToApia = [
      { lat: -18.1, lng: 178.4 },
      { lat: -13.8, lng: -171.8 },
    ];
    expect(sphere.unwrapPath(suvaToApia)[1]?.lng).toBeCloseTo(188.2, 9);
    const box = sphere.boxAround(suvaToApia, 1);
    expect(box).toMatchObject({ west: 177.4, south: -19.1 });
    expect(box?.east).toBeCloseTo(189.2, 9);
    expect(box && sphere.boxContains(box, -15, -175)).toBe(true);
    // 170 stays 170 when unwrapped towards the box's centre at 183.3, and so lies west of 177.4;
    // -175 becomes 185, which is inside.
    expect(box && sphere.boxContains(box, -15, 170)).toBe(false);
  });
});

test.each([
  { view: [-60, 60], part: [-50, -50], shifts: [0] },
  { view: [150, 230], part: [-170, -130], shifts: [360] },
  { view: [-200, 200], part: [170, 170], shifts: [-360, 0] },
  { view: [-60, 60], part: [100, 120], shifts: [] },
])(
  'shifts at which the longitudes $part appear on a chart that shows $view: $shifts',
  ({ view, part, shifts }) => {
    const [west = 0, east = 0] = view;
    // A view from -200 to 200 shows longitude 170 twice, at -190 and at 170, hence the shifts -360
    // and 0.
    expect(sphere.shiftsIntoView({ west, east }, part[0] ?? 0, part[1])).toEqual(shifts);
  },
);

test('a chart line has intermediate points that are linear in latitude and longitude', () => {
  const line = sphere.chartLine([
    { lat: 10, lng: 178 },
    { lat: 14, lng: -178 },
  ]);
  // 4° of latitude in steps of 0.5° give 8 parts, plus the starting point.
  expect(line).toHaveLength(9);
  expect(line[4]).toEqual({ lat: 12, lng: 180 });
  expect(line[8]).toEqual({ lat: 14, lng: 182 });
});

// At 80° N the cosine of the hour angle comes to about -2.55, which no angle has, so the result is
// null.
test.each([
  { place: 'the equator at the equinox', lat: 0, declination: 0, hourAngle: 90.833 },
  { place: '80° N in midsummer', lat: 80, declination: 23.44, hourAngle: null },
])('hour angle of sunrise at $place', ({ lat, declination, hourAngle }) => {
  const angle = sphere.sunriseHourAngle(lat * RAD, declination * RAD, 90.833);
  if (hourAngle === null) expect(angle).toBeNull();
  else expect(angle).toBeCloseTo(hourAngle, 3);
});

test.each([
  { why: 'at 60° N', from: [60, 10], to: [61, 12], course: 44.6 },
  { why: 'across 180°', from: [-1, 179], to: [1, -179], course: 45 },
])(
  'cross-track distance from a leg $why: positive to port; beyond an end of the leg, the distance to that end',
  ({ from, to, course }) => {
    const [a, b] = [from, to].map(([lat = 0, lng = 0]) => ({ lat, lng })) as [sphere.LatLng, sphere.LatLng];
    const middle = sphere.placeOnLeg(a, b, 0.5);
    for (const [side, off] of [
      [-90, 5],
      [90, -5],
    ] as const) {
      const [lat, lng] = sphere.destinationPointNm(middle.lat, middle.lng, course + side, 5);
      expect(sphere.offLegNm({ lat, lng }, a, b)).toBeCloseTo(off, 1);
    }
    const [lat, lng] = sphere.destinationPointNm(b.lat, b.lng, course, 7);
    // The point lies almost exactly on the leg's extension, where rounding decides the sign, so
    // only the size is compared.
    expect(Math.abs(sphere.offLegNm({ lat, lng }, a, b))).toBeCloseTo(7, 1);
  },
);

test.each([
  { leg: 'Cape Town to Hobart', from: [-33.9, 18.4], to: [-42.9, 147.3], nm: 6083, course: 95 }, // by great circle 5404 NM on 141°
  { leg: 'New York to the Scillies', from: [40.5, -73.8], to: [49.9, -6.3], nm: 2908, course: 80 },
  { leg: 'Ushant to the Lizard', from: [48.4583, -5.0956], to: [49.9599, -5.2065], nm: 90, course: 357 },
])(
  '$leg is $nm NM along the line on the chart',
  ({ from: [lat = 0, lng = 0], to: [toLat = 0, toLng = 0], nm, course }) => {
    const leg = [
      { lat, lng },
      { lat: toLat, lng: toLng },
    ] as const;
    // The leg to the Lizard is below 100 NM and takes the great-circle distance; the two ocean
    // legs are integrated along the line.
    expect(sphere.pathLengthNm(leg)).toBeCloseTo(nm, 0);
    expect(sphere.legCourseDeg(...leg)).toBeCloseTo(course, 0);
  },
);
