/*
 * Checks the figures and lines derived from a recorded crossing: route matching, course, running
 * statistics, speed towards a waypoint, speed samples and the corridor beside a route. Two small
 * builders supply the positions, and the tests set just the values they need, so the defaults of
 * logEntry decide the rest.
 */
import { expect, test } from 'vitest';
import { formatReplayDuration } from '../../core/i18n/durations';
import type { UserRoute } from '../../planning/routes/userRoute';
import type { LogEntry } from '../automatic/logbook';
import { logEntry } from '../automatic/logEntryForTests';
import {
  computeReplayStats,
  courseSailed,
  matchReplayToSavedRoute,
  offsetPolyline,
  sampleReplaySpeeds,
  vmgToWaypoint,
} from './replayMeasures';

/**
 * The expected nulls below depend on logEntry leaving speed, wind and heading null unless they are
 * set here.
 */
const entry = (lat: number, lng: number, changes: Partial<LogEntry> = {}) =>
  logEntry({ lat, lng, ...changes });
/**
 * The cast is needed because only the id and the waypoints are filled in, which is all that the
 * matching reads.
 */
const route = (id: string, ...places: [lat: number, lng: number][]) =>
  ({ id, waypoints: places.map(([lat, lng], i) => ({ id: String(i), lat, lng })) }) as UserRoute;

test('a crossing is matched with the route whose ends are nearest, never with the reverse route', () => {
  const crossing = [entry(48, -5), entry(43, -9)];
  const near = route('near', [48.02, -5], [43, -9]);
  // The start of 'far' is 4.8 miles off, so it is a candidate too, but 'near' wins with 1.2 miles.
  // 'back' fails at both ends.
  const routes = [route('back', [43, -9], [48, -5]), route('far', [48.08, -5], [43, -9]), near];
  expect(matchReplayToSavedRoute(crossing, routes)).toBe(near);
  expect(matchReplayToSavedRoute(crossing, [route('off', [48.09, -5], [43, -9])])).toBeNull(); // 5.4 miles
  expect(matchReplayToSavedRoute(crossing.slice(1), routes)).toBeNull();
});

test('the course is that to the next position, for the last entry that of the last leg, and unknown while the boat lies still', () => {
  const crossing = [
    entry(0, 179.9),
    entry(0, -179.9),
    entry(-1, -179.9),
    entry(-1, -179.9),
    entry(0, -179.9),
  ];
  // The first leg runs east across 180 degrees. Entries 2 and 3 share a position, hence the null,
  // and the last index repeats the leg before it.
  expect(crossing.map((_, i) => courseSailed(crossing, i))).toEqual([90, 180, null, 0, 0]);
  expect(courseSailed(crossing.slice(0, 1), 0)).toBeNull();
});

test('the figures of an entry include all entries up to it, and unknown speeds don’t count as zero', () => {
  const stats = computeReplayStats([
    entry(0, 0),
    entry(1, 0, { speedKts: 4, windSpeed: 10, timestamp: '2026-06-12T20:00:00.000Z' }),
    entry(2, 0, { speedKts: 8, timestamp: '2026-06-13T12:00:00.000Z' }),
  ]);
  expect(stats[0]).toMatchObject({ avgSpeedKts: null, maxWindKts: null, elapsedMs: 0 });
  // The mean speed is (4 + 8) / 2; counting the first entry's null as zero would give 4.
  expect(stats[2]).toMatchObject({ avgSpeedKts: 6, maxSpeedKts: 8, avgWindKts: 10, remainingMs: 0 });
  expect(stats[1]?.distanceTraveledNm).toBeCloseTo(60, 0);
  expect(formatReplayDuration(stats[2]?.elapsedMs ?? 0)).toBe('1d 02:00');
  expect(formatReplayDuration(3_599_000)).toBe('00:59');
});

test('VMG equals the speed on a course to the waypoint, and is negative on a course away from it', () => {
  const goal = { lat: 10, lng: 0 };
  expect(vmgToWaypoint(entry(0, 0, { heading: 0, speedKts: 6 }), goal)).toBe(6);
  expect(vmgToWaypoint(entry(0, 0, { heading: 180, speedKts: 6 }), goal)).toBe(-6);
  expect(vmgToWaypoint(entry(0, 0, { speedKts: 6 }), goal)).toBeNull();
});

test('the speeds of a long crossing are thinned out, and unknown ones stay null', () => {
  expect(sampleReplaySpeeds([entry(0, 0, { speedKts: 5 }), entry(0, 0)])).toEqual([5, null]);
  // The step is floor(200 / 80) = 2, so every second entry stays.
  expect(sampleReplaySpeeds(Array.from({ length: 200 }, () => entry(0, 0)))).toHaveLength(100);
});

test('the corridor drawn along a route keeps its width in high latitudes and across 180 degrees', () => {
  const corridorSide = offsetPolyline(
    [
      { lat: 60, lng: 179 },
      { lat: 60, lng: -179 },
    ],
    2,
    -1,
  );
  // Two miles to the left of an eastward route: 2′ farther north.
  expect(corridorSide.map(({ lat }) => lat)).toEqual([expect.closeTo(60.033, 2), expect.closeTo(60.033, 2)]);
  // The longitude runs on from 179 to 181 instead of jumping to -179, which would draw the line
  // around the globe.
  expect(corridorSide[1]?.lng).toBeCloseTo(181, 1);
});
