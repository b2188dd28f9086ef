/*
 * Checks how drift, mark uncertainty and search patterns fit together, against figures worked out
 * by hand and against geometry. `computeDriftDatum` turns a mark, a time in the water and the wind
 * and current into a datum with an ellipse around it; `uncertaintyOf` supplies the metres and
 * seconds that widen this ellipse. The patterns are then laid from a datum, and the last test
 * measures whether their legs pass close enough to the edge of such an ellipse. Distances are in
 * metres, speeds in knots and directions in degrees.
 */
import { expect, test } from 'vitest';
import { haversineMeters, METRES_PER_NM, offLegNm } from '../../../common/sphere';
import { computeDriftDatum, type DriftInputs, ellipsePolygon, windOf, withWind } from './drift';
import { type MobEvent, uncertaintyOf } from './mobEvent';
import { type SearchPatternType, searchPatternWaypoints } from './searchPatterns';

/**
 * `fromDeg` is where the wind comes from and `toDeg` where the current sets, so this wind pushes
 * due east and the expected heading is 90. At 15 kn, or 7.717 m/s, the drift is 1.17 × 7.717 + 1.2
 * = 10.23 cm/s, which makes 61.37 m in 600 s.
 */
const west = (speedKn: number): DriftInputs => ({
  category: 'piwUnknown',
  wind: { speedKn, fromDeg: 270 },
  current: { speedKn: 0, toDeg: 0 },
});

// By the wind, a person drifts at 1.17 × wind + 1.2 and an empty raft at 4.9 × wind + 4.6, in cm/s for a wind in m/s.
test.each([
  { when: 'at once', at: [43, 7], s: 0, inputs: west(15), distance: 0, heading: 0, axes: [150, 100] },
  { when: 'after ten minutes', at: [43, 7], s: 600, inputs: west(15), distance: 61.371, heading: 90, axes: [150, 135.433] }, // biome-ignore format: a row
  { when: 'after an hour', at: [43, 7], s: 3600, inputs: west(10), distance: 259.884, heading: 90, axes: [267.965, 250.044] }, // biome-ignore format: a row
  {
    when: 'after an hour, if it is an empty raft in a current across the wind',
    at: [43, 7],
    s: 3600,
    inputs: {
      category: 'liferaftEmpty',
      wind: { speedKn: 20, fromDeg: 0 },
      current: { speedKn: 1, toDeg: 90 },
    } as const,
    distance: 2711.551,
    heading: 136.921,
    axes: [1075.465, 1086.924],
  },
])(
  'what fell overboard has drifted $distance m $when',
  ({ at: [lat = 0, lng = 0], s, inputs, ...expected }) => {
    const drift = computeDriftDatum({ lat, lng }, s, inputs);
    expect(drift.driftDistanceM).toBeCloseTo(expected.distance, 2);
    // In the raft row, wind drift of 1981 m south and current of 1852 m east add up as vectors:
    // 2711.6 m towards 136.9°.
    expect(drift.driftHeadingDeg).toBeCloseTo(expected.heading, 2);
    expect(drift.semiMajorM).toBeCloseTo(expected.axes[0] ?? 0, 2);
    expect(drift.semiMinorM).toBeCloseTo(expected.axes[1] ?? 0, 2);
  },
);

test('while the wind is unknown, the search area is a circle that covers the drift in a gale from any direction', () => {
  const unknown = computeDriftDatum({ lat: 60, lng: 0 }, 3600, { ...west(0), wind: null });
  expect(unknown).toMatchObject({ datumLat: 60, datumLng: 0, isWindKnown: false });
  expect(unknown.semiMinorM).toBe(unknown.semiMajorM);
  const gale = computeDriftDatum({ lat: 60, lng: 0 }, 3600, west(34));
  // The left side must reach the far end of the gale's ellipse, which is its drift plus its
  // semi-major axis, because the circle stays centred on the mark.
  expect(unknown.semiMajorM).toBeGreaterThanOrEqual(gale.driftDistanceM + gale.semiMajorM);
});

test.each([
  { where: 'offshore', upToKn: 1 },
  { where: 'near land', upToKn: 3 },
])(
  'while the current is unknown, the search area $where covers $upToKn kn in any direction',
  ({ upToKn }) => {
    const mark = { lat: 60, lng: 0 };
    // With only `upToKn` given, the datum moves by the wind alone, and the possible current goes
    // into the size of the area.
    const { datumLat, datumLng, ...area } = computeDriftDatum(mark, 3600, {
      ...west(10),
      current: { upToKn },
    });
    expect(area.unknownCurrentKn).toBe(upToKn);
    for (const toDeg of [0, 90, 180, 270]) {
      const person = computeDriftDatum(mark, 3600, { ...west(10), current: { speedKn: upToKn, toDeg } });
      const awayM = haversineMeters(datumLat, datumLng, person.datumLat, person.datumLng);
      // Both positions include the same wind drift, so what separates them is one hour of current:
      // 1852 m for each knot, just above the bound of 1800.
      expect(awayM).toBeGreaterThan(1800 * upToKn);
      // Comparing with the shorter semi-axis puts the person inside the ellipse whichever way it
      // is turned.
      expect(awayM).toBeLessThan(Math.min(area.semiMajorM, area.semiMinorM));
    }
  },
);

/**
 * A baseline without any doubt: mark and alarm coincide, and there is no check-in. Each row below
 * overrides only the fields that it tests.
 */
const event: MobEvent = {
  latitude: 43,
  longitude: 7,
  accuracyM: null,
  triggeredAt: '2026-06-13T12:00:00Z',
  markedAt: '2026-06-13T12:00:00Z',
  fixAt: null,
  clockSetMs: 0,
  sarCategory: 'piwUnknown',
  wind: null,
  checkIn: null,
};

// Between check-in, alarm and mark, the boat may have sailed at up to 5 m/s.
test.each<[string, number, number, Partial<MobEvent>]>([
  ['comes from a GPS receiver', 0, 0, { accuracyM: 8 }],
  ['comes from a computer without a GPS receiver', 2000, 0, { accuracyM: 2000 }],
  ['was made a minute after the alarm', 300, 0, { markedAt: '2026-06-13T12:01:00Z' }],
  ['lies 11 km from the watchkeeper’s last check-in', 11_119.5, 3000, { checkIn: { latitude: 43.1, longitude: 7, at: '2026-06-13T11:10:00Z' } }], // biome-ignore format: a row
  ['follows a check-in at an unknown position', 15_000, 3000, { checkIn: { latitude: null, longitude: null, at: '2026-06-13T11:10:00Z' } }], // biome-ignore format: a row
])('an MOB mark that %s adds %d m and %d s of drift to the search area', (_, metres, seconds, changes) => {
  const uncertainty = uncertaintyOf({ ...event, ...changes });
  // The metres may differ by less than half a metre, but the seconds must match exactly. From
  // 11:10 to 12:00 is 3000 s, in which 5 m/s gives 15,000 m.
  expect(uncertainty).toEqual({ metres: expect.closeTo(metres, 0), seconds });
  const sure = computeDriftDatum({ lat: 43, lng: 7 }, 600, west(15));
  const unsure = computeDriftDatum({ lat: 43, lng: 7 }, 600, west(15), uncertainty);
  // Drift grows evenly with time, so the 61.37 m of 600 s become 306.9 m for 3000 s of doubt. This
  // comes on top of the metres, on both axes.
  const added = uncertainty.metres + (sure.driftDistanceM * seconds) / 600;
  expect(unsure.semiMajorM - sure.semiMajorM).toBeCloseTo(added, 3);
  expect(unsure.semiMinorM - sure.semiMinorM).toBeCloseTo(added, 3);
});

test('the mean wind is weighted by how long each wind has blown', () => {
  const anHour = withWind(null, { speedKn: 10, fromDeg: 270 }, 3599);
  // The single second from the south adds 40 / 3600 = 0.011 kn northwards to almost 10 kn
  // eastwards. Without weights the mean would be above 20 kn.
  const wind = windOf(withWind(anHour, { speedKn: 40, fromDeg: 180 }, 1));
  expect(wind?.speedKn).toBeCloseTo(9.997, 3);
  expect(wind?.fromDeg).toBeCloseTo(269.94, 2);
});

test('search area and pattern keep their size at 60° N, across the date line', () => {
  const datum = { lat: 60, lng: 179.999 };
  const [ahead] = ellipsePolygon(datum, 1000, 500, 90, 4);
  expect(ahead?.lng).toBeCloseTo(-179.983, 3); // 1000 m are 0.01799° there
  // With four points, even indexes lie on the major axis and odd ones on the minor axis.
  for (const [k, point] of ellipsePolygon(datum, 1000, 500, 90, 4).entries())
    expect(haversineMeters(datum.lat, datum.lng, point.lat, point.lng)).toBeCloseTo(k % 2 ? 500 : 1000, 3);
  const square = searchPatternWaypoints(datum, {
    type: 'expandingSquare',
    trackSpacingM: 200,
    initialHeadingDeg: 90,
    legs: 4,
  });
  expect(square[0]?.lng).toBeCloseTo(-179.9974, 4);
  // The fourth heading is 90 + 270 = 360, which has to come out as 0.
  expect(square.map(({ headingDeg }) => headingDeg)).toEqual([90, 180, 270, 0]);
});

// With a spacing of 200 m, a sector's sides have 600 m and parallel tracks 2000 m. Every second leg of the square is 200 m longer.
// Parallel tracks begin at a corner: for 12 of them 1000 m astern of the datum and 1100 m to port.
test.each<[SearchPatternType, number, object]>([
  ['expandingSquare', 12, { points: 12, metres: 8400, headings: [90, 180, 270] }],
  ['sectorSearch', 12, { points: 9, metres: 5400, headings: [90, 330, 210] }], // three triangles at most
  ['sectorSearch', 4, { points: 4, metres: 2400, headings: [90, 330, 210] }],
  ['parallelTrack', 12, { points: 25, metres: 27_887, headings: [318, 90, 180] }],
  ['parallelTrack', 1e6, { points: 121, metres: 137_984, headings: [350, 90, 180] }], // 60 tracks at most
])('points, length and headings of the pattern %s when %d legs are chosen', (type, legs, expected) => {
  const config = { type, legs, trackSpacingM: 200, initialHeadingDeg: 90 };
  const points = searchPatternWaypoints({ lat: 43, lng: 7 }, config);
  const headings = points.slice(0, 3).map(({ headingDeg }) => Math.round(headingDeg));
  // The last point's running total is the length of the whole pattern. For 12 parallel tracks it
  // is 1487 m to the corner plus 12 × 2200 m.
  const metres = Math.round(points.at(-1)?.cumulativeM ?? 0);
  expect({ points: points.length, metres, headings }).toEqual(expected);
});

test.each<[SearchPatternType, number]>([
  ['expandingSquare', 12],
  ['parallelTrack', 12],
  ['parallelTrack', 5],
])(
  'the pattern %s with %d legs covers the search area after an hour, on all sides of the datum',
  (type, legs) => {
    const drift = computeDriftDatum({ lat: 43, lng: 7 }, 3600, west(10)); // 268 × 250 m
    const datum = { lat: drift.datumLat, lng: drift.datumLng };
    const points = searchPatternWaypoints(datum, { type, legs, trackSpacingM: 200, initialHeadingDeg: 90 });
    // The datum is put in front because the waypoints leave it out, and the first leg would
    // otherwise have no start.
    const track = [datum, ...points];
    for (const person of ellipsePolygon(
      datum,
      drift.semiMajorM,
      drift.semiMinorM,
      drift.driftHeadingDeg,
      12,
    )) {
      // `slice(1)` shifts the indexes by one, so `track[i]` is the start of the leg that finishes
      // at `end`.
      const legsNm = track.slice(1).map((end, i) => offLegNm(person, track[i] ?? end, end));
      // Between two legs 200 m apart nobody is more than 100 m from the nearer one; the other 5 m
      // are tolerance.
      expect(Math.min(...legsNm) * METRES_PER_NM).toBeLessThan(105); // half the spacing
    }
  },
);
