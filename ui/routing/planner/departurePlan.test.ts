import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import type { DepartureVerdict } from '../verdicts';
import { arriveBySlots, comingMornings, type DeparturePlanEntry } from './departurePlan';

/** A departure at an hour. With `durationHours` null it has no route. */
const entry = (hour: number, durationHours: number | null, verdict: DepartureVerdict = 'GO') =>
  ({
    departureTime: new Date(hour * HOUR_MS),
    route: durationHours && { totalTimeHours: durationHours, points: [] },
    score: durationHours ? 50 : 0,
    verdict,
  }) as DeparturePlanEntry;

// `latest` is interpolated between the recommended departure and the next one, if that arrives too late. It is null if there is
// no such departure, if that is a WAIT, or if the weather could change too much between the two.
test.each([
  { situation: 'all arrive in time', entries: [entry(6, 30), entry(18, 30)], leave: 18, latest: null },
  {
    situation: 'the later departure arrives too late',
    entries: [entry(18, 50), entry(6, 50)],
    leave: 6,
    latest: 10,
  },
  {
    situation: 'the later departure is rough',
    entries: [entry(6, 30), entry(18, 30, 'CAUTION')],
    leave: 6,
    latest: null,
  },
  {
    situation: 'a gale threatens the next departure',
    entries: [entry(6, 50), entry(18, 50, 'WAIT')],
    leave: 6,
    latest: null,
  },
  {
    situation: 'the later departure is four days later',
    entries: [entry(6, 30), entry(102, 30)],
    leave: 6,
    latest: null,
  },
  {
    situation: 'the only departure in time has the verdict WAIT',
    entries: [entry(6, 30, 'WAIT')],
    leave: null,
    latest: null,
  },
  { situation: 'no route was found', entries: [entry(6, null), entry(18, null)], leave: null, latest: null },
  {
    situation: 'the only departure in time has passed',
    entries: [entry(-12, 60), entry(12, 60)],
    leave: null,
    latest: null,
  },
])(
  'to arrive by hour 60, if $situation: recommended departure at hour $leave, latest possible one at hour $latest',
  ({ entries, leave, latest }) => {
    const plan = arriveBySlots(entries, 60 * HOUR_MS, 0);
    const hours = (time: number | null) => time && time / HOUR_MS;
    expect([hours(plan.recommendedDeparture), hours(plan.latestDeparture)]).toEqual([leave, latest]);
  },
);

test('the departures that are filled in are the next six mornings', () => {
  const at = (day: number, hour: number) => new Date(2026, 9, day, hour).getTime();
  const mornings = (from: number) => Array.from({ length: 6 }, (_, i) => at(from + i, 8));
  expect(comingMornings(at(22, 7))).toEqual(mornings(22)); // summer time may end within these days
  expect(comingMornings(at(22, 8))).toEqual(mornings(23));
});
