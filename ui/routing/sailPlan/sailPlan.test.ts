/*
 * Tests the choice of sails, the division of a track into legs, the boat's place among them and
 * the names of sails. Most tests build their track with `sailed`, where wind and time between
 * points decide which changes last long enough to start a leg. Legs are mostly identified by the
 * index of their first point.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { textsIn } from '../../core/i18n/texts';
import type { RoutePoint } from '../isochroneResult';
import {
  activeSailSegmentIndex,
  computeSailPlan,
  courseText,
  recommendSail,
  type SailSegment,
  sailsText,
} from './sailPlan';

// The labels are French: "GV" is the mainsail, "Ris 1" its first reef, "Tourmentin" the storm jib.
test.each([
  [20, -160, 'Génois + Ris 1', 'running'],
  [5.9, 40, 'Motor', 'motoring'],
  [6, 40, 'Solent + GV', 'close_hauled'],
  [12, 90, 'Génois + GV', 'beam_reach'],
  [12, 45, 'Génois + GV', 'close_reach'],
  [12, 125, 'Gennaker + GV', 'broad_reach'],
  [45, 125, 'Tourmentin + Ris 3', 'broad_reach'],
])('in %s kn at %s° the sails are %s', (tws, twa, label, pointOfSail) => {
  // The rows at 5.9 and 6 kn lie on either side of the motoring limit. 45 kn is above the last
  // band end, so the lookup falls through to the strongest sails.
  expect(recommendSail(tws, twa, false)).toMatchObject({ label, pointOfSail });
});

/** A track northwards, with a point every mile. */
const sailed = (minutes: number, winds: readonly (number | null)[], twa = 90) =>
  winds.map((tws, i) => ({ lat: i / 60, lng: 0, time: i * minutes * 60_000, tws, twa }) as RoutePoint);

test.each([
  {
    rule: 'stronger wind for ten minutes doesn’t change the sails',
    minutes: 10,
    winds: [16, 16, 20, 20, 16],
    legs: [0],
  },
  {
    rule: 'stronger wind for an hour changes the sails',
    minutes: 30,
    winds: [16, 16, 20, 20, 20, 16, 16],
    legs: [0, 2, 5],
  },
  {
    rule: 'the last change of sails is listed, however short the time until the arrival',
    minutes: 10,
    winds: [16, 16, 16, 16, 20],
    legs: [0, 4],
  },
  {
    rule: 'in unknown wind the sails stay the same',
    minutes: 60,
    winds: [20, 20, null, null, 20],
    legs: [0],
  },
])('$rule', ({ minutes, winds, legs }) => {
  // The track has one more point before these winds, so its indices are higher by 1, and five more after them.
  const points = sailed(minutes, [...winds.slice(0, 1), ...winds, ...Array(5).fill(winds.at(-1))]);
  // Even five winds make 11 points here, more than `SHORT_POINTS`; otherwise each change would be
  // listed, however brief.
  const plan = computeSailPlan(points);
  expect(plan.map(({ startIndex }) => startIndex)).toEqual(legs.map((i) => (i === 0 ? 0 : i + 1)));
  const hours = plan.reduce((sum, { durationHours }) => sum + durationHours, 0);
  expect(hours).toBeCloseTo(((points.at(-1)?.time ?? 0) - (points[0]?.time ?? 0)) / HOUR_MS);
  // Each leg ends where the next begins, so the sums must cover the whole track. The tolerance is
  // looser here because a minute of latitude is only about a mile.
  expect(plan.reduce((sum, { distanceNm }) => sum + distanceNm, 0)).toBeCloseTo(points.length - 1, 1);
});

test('one hour of stronger wind adds reefs, but one hour of lighter wind shakes none out', () => {
  // The 24 kn at index 5 hold for no time before 14 kn follow, so they start no leg. The leg from
  // index 4 averages 28.5 kn, which alone would mean two reefs, but it keeps the three it began
  // with.
  const plan = computeSailPlan(sailed(60, [14, 14, 14, 24, 33, 24, 14, 14, 14, 14, 5, 14, 14, 14]));
  expect(plan.map(({ startIndex, sail }) => [startIndex, sail.reef])).toEqual([
    [0, 0],
    [3, 1],
    [4, 3],
    [6, 0],
  ]);
});

test('a short passage lists each change, and a single point has no plan', () => {
  expect(computeSailPlan(sailed(10, [16, 20, 16, 16]))).toHaveLength(3);
  expect(computeSailPlan(sailed(10, [16]))).toEqual([]);
});

test('a boat that motors into the wind has no sails set', () => {
  const points = sailed(60, [8, 8, 8, 8, 8], 6).map((point, i) => ({ ...point, motoring: i > 1 }));
  expect(computeSailPlan(points).map(({ sail }) => sail.label)).toEqual(['Solent + GV', 'Motor']);
});

test('a wait is a leg of its own, without sails and with its position instead of a wind angle', () => {
  const points = sailed(60, Array(12).fill(16));
  // Point 5 is in both halves, 18 hours apart, and this standstill is the wait.
  const [before, after] = [
    points.slice(0, 6),
    points.slice(5).map((p) => ({ ...p, time: p.time + 18 * HOUR_MS })),
  ];
  const track = [...before, ...after];
  const plan = computeSailPlan(track);
  expect(plan.map(({ sail, durationHours }) => [sail.pointOfSail, durationHours])).toEqual([
    ['beam_reach', 5],
    ['waiting', 18],
    ['beam_reach', 6],
  ]);
  expect(courseText(plan[1] as SailSegment, track, textsIn('en'))).toBe('0.08°N 0.00°E');
});

test('the boat is on the leg of the nearest track point, and on no leg if the track is over 20 NM away', () => {
  const points = sailed(60, [16, 16, 16, 20, 20, 20, 20]);
  const legs = computeSailPlan(points);
  expect(activeSailSegmentIndex({ lat: 1.9 / 60, lng: 0.1 }, points, legs)).toBe(0);
  // The nearest point is the last one, which belongs to the final leg although it is that leg's
  // `endIndex`.
  expect(activeSailSegmentIndex({ lat: 6.3 / 60, lng: 0.1 }, points, legs)).toBe(1);
  expect(activeSailSegmentIndex({ lat: 0, lng: 0.4 }, points, legs)).toBe(null);
});

test('sails are named in both languages', () => {
  expect(['Génois + Ris 1', 'Trinq. + Ris 2', 'Motor'].map(sailsText)).toEqual([
    ['Genoa + reef 1', 'Génois + Ris 1'],
    ['Staysail + reef 2', 'Trinq. + Ris 2'],
    ['Motor', 'Moteur'],
  ]);
});
