import 'fake-indexeddb/auto';
import { beforeAll, expect, test } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { textsIn } from '../../core/i18n/texts';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import type { IsochroneDepartureWindow, IsochroneResult, RoutedRoute } from '../isochroneResult';
import { judgingForTests } from '../passage/judgingForTests';
import type { DeparturePlan } from '../planner/departurePlan';
import { BUILTIN_POLARS } from '../polar/builtinPolars';
import { computePassage } from '../router/computePassage';
import { CRUISER_TASK, START, type WindAt, weatherOf } from '../router/passagesForTests';
import { loadDeparturePlan, saveDeparturePlan } from '../storedResults';
import { waitsOf } from '../waits';
import { computeDeparture, computeDepartureWindows } from './computeDepartureWindows';
import { arrivalOf } from './departureTimes';
import { adviceOn, rankedDepartures } from './rankedDepartures';
import { reasonText } from './reasonText';

beforeAll(ensureLandLoaded);

const judging = judgingForTests(START);

/** Departures of a passage northwards over open sea, by default over 120 miles. */
async function departuresIn(windAt: WindAt, hoursKnown: number, toLat = 42) {
  const ends: [LatLng, LatLng] = [
    { lat: 40, lng: -25 },
    { lat: toLat, lng: -25 },
  ];
  const grid = weatherOf(windAt, hoursKnown, { south: 37, west: -29, north: toLat + 3, east: -21 });
  const task = { ...CRUISER_TASK, legs: [[ends]] };
  const base = (await computePassage(task, grid)) as IsochroneResult;
  const weather = {
    grid,
    legs: task.legs,
    source: 'grib' as const,
    fetchedAt: null,
    forecast: grid,
  };
  const passage = { task, weather, moreWeather: null, stops: ends };
  let windows: IsochroneDepartureWindow[] = [];
  await computeDepartureWindows(passage, base, {
    ...judging,
    signal: new AbortController().signal,
    onWindows: (computed) => {
      windows = computed;
    },
  });
  const inOrder = windows.toSorted((a, b) => a.departureTime.getTime() - b.departureTime.getTime());
  return { base, passage, windows: inOrder };
}

test('in a steady headwind every departure takes as long as the routed passage', async () => {
  const { base, windows } = await departuresIn(() => ({ speed: 14, direction: 0 }), 240);
  const { totalTimeHours } = base.optimizedRoute;
  expect(totalTimeHours).toBeGreaterThan(24); // longer than on a direct course, because the boat beats
  expect(windows).toHaveLength(8);
  for (const { route, score } of windows) {
    expect(route?.totalTimeHours).toBeCloseTo(totalTimeHours, 6);
    expect(score).toBeCloseTo(windows[0]?.score ?? 0, 6);
  }
});

test('the route for a departure is computed only once per forecast, unless the boat changes', async () => {
  const { base, passage, windows } = await departuresIn(() => ({ speed: 14, direction: 90 }), 240);
  const again = async (slot: number, polar = passage.task.polar) => {
    const { signal } = new AbortController();
    const departure = START + slot * 6 * HOUR_MS;
    return computeDeparture({ ...passage, task: { ...passage.task, polar } }, departure, judging, signal);
  };
  expect((await again(0)).route).toBe(base.optimizedRoute);
  expect((await again(3)).route).toBe(windows[3]?.route);
  expect((await again(3, BUILTIN_POLARS[1])).route).not.toBe(windows[3]?.route);
});

test('a CAUTION for a wait at sea names its place and time, and a later departure without a wait ranks first', async () => {
  const gale: WindAt = (lat, _, hours) => ({ speed: lat > 41 && hours < 30 ? 50 : 14, direction: 270 });
  const { windows } = await departuresIn(gale, 240);
  const [now] = windows as [IsochroneDepartureWindow];
  expect(now).toMatchObject({ verdict: 'CAUTION', reason: 'galeAhead' }); // she follows close behind it
  expect(reasonText(now, textsIn('en'))).toContain(
    'Waits 21h at 40.93°N 25.00°W for bad weather to pass, from Mon 1 Jun 08:00 UTC to Tue 2 Jun 05:00 UTC',
  );
  const best = windows.find(({ rank }) => rank === 1);
  expect(best?.departureTime.getTime()).toBeGreaterThan(now.departureTime.getTime());
  expect(best?.route && waitsOf(best.route)).toEqual([]);

  const route = now.route as RoutedRoute;
  expect(route.sailingHours + 21).toBeCloseTo(route.totalTimeHours);
  // The waits are also found without the track.
  expect(waitsOf({ ...route, track: undefined })).toEqual(waitsOf(route));
  const plan = { entries: [now], departures: [], stops: [], notices: [] } as unknown as DeparturePlan;
  await saveDeparturePlan('r-1', plan);
  const [stored] = (await loadDeparturePlan('r-1'))?.entries ?? [];
  expect(stored && reasonText(stored, textsIn('en'))).toBe(reasonText(now, textsIn('en')));
});

test('who would leave only to wait at sea is advised to leave later, even if that is after all compared departures', async () => {
  const gale: WindAt = (lat, _, hours) => ({ speed: lat > 41 && hours < 75 ? 50 : 14, direction: 270 });
  const { windows } = await departuresIn(gale, 240);
  expect(windows).toHaveLength(9);
  const [last, later] = windows.slice(-2) as [IsochroneDepartureWindow, IsochroneDepartureWindow];
  expect(last.verdict).toBe('CAUTION');
  expect(later.route && waitsOf(later.route)).toEqual([]);
  expect(arrivalOf(later)).toBeLessThan((arrivalOf(last) ?? 0) + 4 * HOUR_MS);
  // So soon after a gale it is no GO, but milder than the others.
  expect(adviceOn(rankedDepartures(windows), START).mildest?.departureTime).toEqual(later.departureTime);
  expect(adviceOn(rankedDepartures(windows.slice(0, -1)), START)).toEqual({});
});

test.each([
  { miles: 120, hoursKnown: 12, reasons: ['partial', 'rough', 'noWeather'], best: undefined },
  // Who would be there more than a day after the end of the forecast may meet other weather.
  { miles: 360, hoursKnown: 40, reasons: ['rough', 'rough', 'rough', 'weatherEnds'], best: undefined },
])(
  'on $miles miles, a gale that lasts until the forecast ends bars the way of who gets there within a day after that',
  async ({ miles, hoursKnown, reasons, best }) => {
    const toLat = 40 + miles / 60;
    const gale: WindAt = (lat) => ({
      speed: lat > toLat - 0.8 && lat < toLat - 0.1 ? 50 : 14,
      direction: 270,
    });
    const { windows } = await departuresIn(gale, hoursKnown, toLat);
    expect(windows.slice(0, reasons.length).map(({ reason }) => reason)).toEqual(reasons);
    expect(reasonText(windows[1] as IsochroneDepartureWindow, textsIn('en'))).toMatch(
      /^50 kts of wind on the way/,
    );
    const bestMs = adviceOn(rankedDepartures(windows), START).best?.departureTime.getTime();
    expect(bestMs && (bestMs - START) / HOUR_MS).toBe(best);
  },
);

test('a departure into a near gale is judged rough; if the forecast ends before the arrival, the covered part is judged', async () => {
  const nearGale: WindAt = (_, __, hours) => ({ speed: hours > 36 && hours < 60 ? 33 : 14, direction: 270 });
  const { windows } = await departuresIn(nearGale, 56);
  expect(windows[0]).toMatchObject({ verdict: 'CAUTION', reason: 'seaUnknown' });
  expect(windows[5]).toMatchObject({ reason: 'rough' });
  expect(windows.at(-1)).toMatchObject({ verdict: 'CAUTION', coveredShare: expect.any(Number) });
});
