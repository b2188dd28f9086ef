import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { RoutedRoute } from '../isochroneResult';
import { comparedDepartures, type DepartureSearch, type ShownDeparture } from './comparedDepartures';

/** A departure at an hour. The shorter the passage, the higher its score. */
const departure = (hour: number, durationHours: number, judged: Partial<ShownDeparture> = {}) =>
  ({
    departureTime: new Date(hour * HOUR_MS),
    route: {
      totalTimeHours: durationHours,
      safetyScore: 90,
      comfortScore: 90,
      points: [],
    } as unknown as RoutedRoute,
    score: 100 - durationHours / 2,
    verdict: 'GO',
    color: 'red',
    ...judged,
  }) as ShownDeparture & { color: string };

/** Departures of a routing run, or of the departure planner: the "plan". */
const search = (computedAt: number, ...windows: ReturnType<typeof departure>[]) =>
  ({ windows, computedAt, objective: 'fastest', recommends: true }) satisfies DepartureSearch;

const hourOf = (window: ShownDeparture | undefined) => window && window.departureTime.getTime() / HOUR_MS;

test('two searches are merged into one list, with the newer verdicts and one best departure', () => {
  const run = search(1, departure(0, 40), departure(6, 30), departure(12, 50));
  const caution = { verdict: 'CAUTION', reason: 'rough' } as const;
  const { ofRun, ofPlan, best } = comparedDepartures(
    run,
    search(2, departure(24, 35), departure(6, 30, caution)),
    0,
  );
  expect(ofRun.map(hourOf)).toEqual([24, 0, 12, 6]); // the CAUTION comes last, although its passage is the shortest
  expect(ofPlan.map((window) => [hourOf(window), window.rank])).toEqual([
    [24, 1],
    [6, 4],
  ]);
  expect(hourOf(best)).toBe(24);
});

test.each([
  { difference: 'the plan has another objective', plan: { objective: 'safest' as const }, best: 24 },
  { difference: 'the plan was made for another boat', plan: { recommends: false }, best: 6 },
  {
    difference: 'the plan is older and has another objective',
    plan: { objective: 'safest' as const, computedAt: 0 },
    best: 6,
  },
])('the searches are not merged if $difference', ({ plan, best }) => {
  const run = search(1, departure(0, 40), departure(6, 30));
  const compared = comparedDepartures(
    run,
    { ...search(2, departure(24, 90), departure(6, 120)), ...plan },
    0,
  );
  expect(compared.ofRun.map(hourOf)).toEqual([6, 0]);
  expect(hourOf(compared.best)).toBe(best);
});

test('a GO from yesterday’s forecast becomes CAUTION after a search with today’s forecast', () => {
  const run = search(1, departure(0, 40), departure(6, 30));
  const plan = { ...search(2, departure(24, 90)), forecastAt: 20 * HOUR_MS };
  const { ofRun, best } = comparedDepartures(run, plan, 0);
  expect(hourOf(best)).toBe(24);
  expect(ofRun[1]).toMatchObject({ verdict: 'CAUTION', reason: 'changed' });
});

test('a departure that has passed is never the best', () => {
  const run = search(1, departure(0, 10), departure(6, 30));
  expect(hourOf(comparedDepartures(run, null, HOUR_MS).best)).toBe(6);
});
