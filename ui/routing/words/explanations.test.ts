/*
 * Checks the text that the language model is given, using one small invented routing result that
 * the tests vary by spreading it. The main concern is that gaps in the data are named as such:
 * unknown waves must not read as a calm, and a route that ends at sea must not seem to save time.
 * The last test checks that the system prompt fits the kind of weather data.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { IsochroneDepartureWindow, IsochroneResult, RoutedRoute, RoutePoint } from '../isochroneResult';
import {
  departureWindowsPromptLines,
  directVsOptimizedTable,
  explanationOf,
  routeConditionsSummary,
} from './explanations';

/**
 * Date.UTC counts months from 0, so this is 5 January 2025 at 06:00 UTC. The weekday matters, as
 * the expected labels contain "Sun".
 */
const SUNDAY = Date.UTC(2025, 0, 5, 6);
/**
 * Hourly points from 06:00 to 16:00, with wind that rises from 10 to 20 knots, so that the mean of
 * each part of the route is easy to work out.
 */
const points = Array.from(
  { length: 11 },
  (_, i) =>
    ({ lat: i, time: SUNDAY + i * HOUR_MS, tws: 10 + i, waveHeight: null, comfortScore: null }) as RoutePoint,
);
const route = {
  points,
  totalTimeHours: 10,
  totalDistanceNm: 60,
  avgSpeed: 6,
  maxWind: 20,
  maxWave: 0,
  safetyScore: 90,
  comfortScore: 80,
  seaUnknownHours: 10,
} as RoutedRoute;
/**
 * The direct route is slower but shorter, and its waves are known. The two deltas thus have
 * opposite signs, and the wave row has one known and one unknown figure.
 */
const result = {
  optimizedRoute: route,
  directRoute: { ...route, totalTimeHours: 12, totalDistanceNm: 55, seaUnknownHours: 0, maxWave: 2 },
  paretoFront: [],
  config: { objective: 'fastest' },
} as unknown as IsochroneResult;

test('the comparison for the language model contains the differences, and says that the waves are unknown', () => {
  const table = directVsOptimizedTable(result);
  expect(table).toContain('| Distance | 55 NM | 60 NM | +5 NM |');
  expect(table).toContain('| Duration | 12h | 10h | -2h |');
  expect(table).toContain('| Max Wave | 2.0 m | unknown | — |');
  const lines = routeConditionsSummary(result).split('\n');
  expect(lines).toHaveLength(4); // each for up to three points
  // The first part holds the winds 10, 11 and 12, with a mean of 11.
  expect(lines[0]).toBe('- Sun 06:00 UTC → Sun 08:00 UTC: wind 11 kts, waves unknown, comfort unknown');
});

test('for a route that ends at sea the prompt contains no saved time', () => {
  // Both routes keep their durations here. It is the partial flag alone that must turn the
  // difference into "unknown".
  const partial = { ...result, isPartialRoute: true, isBarred: true, partialShortfallNm: 70 };
  const content = explanationOf('route', partial, 'en')?.messages[0]?.content;
  expect(content).toContain('| Duration | 12h | 10h | unknown |');
  expect(content).toContain('70 NM short of the destination (bad weather bars the way)');
});

test('the language model gets five departures, and no figures for one without a route', () => {
  const window = {
    rank: 1,
    label: 'Sun 5 Jan 06:00 UTC',
    verdict: 'GO',
    score: 70,
    route,
  } as IsochroneDepartureWindow;
  // The copy still has a route. Its score of 0 is what makes the line say that no route was found.
  const withoutRoute = { ...window, rank: 2, verdict: 'WAIT', score: 0, reason: 'failed' } as const;
  const lines = departureWindowsPromptLines([window, ...Array(6).fill(withoutRoute)]).split('\n');
  expect(lines).toHaveLength(7); // a blank line, a heading and five departures
  expect(lines.at(-1)).toBe('- #2 Sun 5 Jan 06:00 UTC: WAIT (Computation failed) — no route found');
  expect(departureWindowsPromptLines([])).toBe('');
});

test.each([
  ['a forecast', undefined, 'WEATHER CRITICAL', 'CLIMATOLOGICAL'],
  ['climate data', [{ text: 'climate' }], 'CLIMATOLOGICAL', 'WEATHER CRITICAL'],
])('the instructions for a run that used %s fit that kind of weather', (_, notices, included, excluded) => {
  // Only the notices differ between the two cases. Looking for the excluded words as well shows
  // that the instructions for the other kind of weather are left out, not merely that the right
  // ones are present.
  const request = explanationOf('route', { ...result, notices } as IsochroneResult, 'en');
  expect(request?.systemPrompt).toContain(included);
  expect(request?.systemPrompt).not.toContain(excluded);
  expect(request?.systemPrompt).toContain('Optimization objective: fastest');
  // The fixture has no route variants, so there is nothing to ask about.
  expect(explanationOf('pareto', result, 'en')).toBeNull();
});
