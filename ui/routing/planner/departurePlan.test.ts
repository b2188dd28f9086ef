import { expect, test } from 'vitest';
import { HOUR_MS, utcText } from '../../../common/utcTime';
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

test.each([
  // Summer time ends on 25 October.
  { now: '22T05:59', zone: 'Europe/Paris', mornings: '22T06 23T06 24T06 25T07 26T07 27T07' },
  { now: '22T06:00', zone: 'Europe/Paris', mornings: '23T06 24T06 25T07 26T07 27T07 28T07' },
  { now: '22T18:00', zone: 'Pacific/Auckland', mornings: '22T19 23T19 24T19 25T19 26T19 27T19' }, // the 23rd there
  { now: '22T03:00', zone: 'Pacific/Honolulu', mornings: '22T18 23T18 24T18 25T18 26T18 27T18' }, // the 21st there
])('at $now UTC the next six mornings in $zone are $mornings', ({ now, zone, mornings }) => {
  const times = comingMornings(Date.parse(`2026-10-${now}Z`), zone);
  expect(times.map((time) => utcText(time))).toEqual(
    mornings.split(' ').map((morning) => `2026-10-${morning}:00`),
  );
});
