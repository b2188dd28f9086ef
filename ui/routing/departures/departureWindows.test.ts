/*
 * Routes a boat once through made-up weather and checks the departures that are compared with that
 * route. Each test gives the wind as a function, `departuresIn` builds the grid from it, and the
 * routed result goes to `computeDepartureWindows` as its first departure. The windows come back
 * sorted by time, so index n is the departure n times six hours after `START`. Land must be loaded
 * before a route is computed.
 */
import { beforeAll, expect, test } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { defaultIsochroneConfig } from '../isochroneConfig';
import type { IsochroneDepartureWindow, IsochroneResult } from '../isochroneResult';
import { BUILTIN_POLARS } from '../polar/builtinPolars';
import type { Polar } from '../polar/polar';
import { computePassage } from '../router/computePassage';
import { START, type WindAt, weatherOf } from '../router/passagesForTests';
import { computeDepartureWindows, searchedDeparture } from './departureWindows';

beforeAll(ensureLandLoaded);

/** Northwards over 120 miles of open sea. */
const ends: [LatLng, LatLng] = [
  { lat: 40, lng: -25 },
  { lat: 42, lng: -25 },
];

const judging = {
  objective: 'balanced',
  isClimate: false,
  isOld: false,
  limits: WEATHER_THRESHOLDS,
} as const;

async function departuresIn(windAt: WindAt, hoursKnown: number) {
  // The grid reaches three degrees beyond the ends to north and south and four to either side,
  // which leaves room to tack.
  const grid = weatherOf(windAt, hoursKnown, { south: 37, west: -29, north: 45, east: -21 });
  const task = {
    legs: [[ends]],
    polar: BUILTIN_POLARS[0] as Polar,
    config: defaultIsochroneConfig(START),
    barriers: [],
    keelDepthM: 1.8,
    fuelLph: 0,
    now: START,
  };
  const base = (await computePassage(task, grid)) as IsochroneResult;
  // The grid is also the `forecast`, by whose identity earlier outcomes are found, so a repeated
  // search has to use this same object.
  const weather = {
    ...{ grid, legs: task.legs, source: 'grib' as const },
    ...{ gribLeftOut: false, fetchedAt: null, forecast: grid },
  };
  const passage = { task, weather, moreWeather: null, stops: ends };
  let windows: IsochroneDepartureWindow[] = [];
  await computeDepartureWindows(passage, base, {
    ...judging,
    signal: new AbortController().signal,
    onWindows: (found) => {
      // Called again after each departure with a longer list, so the last call leaves the complete
      // one.
      windows = found;
    },
  });
  // The list arrives best first, but the tests pick departures by their place in time.
  const inOrder = windows.toSorted((a, b) => a.departureTime.getTime() - b.departureTime.getTime());
  return { base, passage, windows: inOrder };
}

test('in a steady wind right ahead every departure takes the hours of the passage itself', async () => {
  const { base, windows } = await departuresIn(() => ({ speed: 14, direction: 0 }), 240);
  const { totalTimeHours } = base.optimizedRoute;
  // 120 miles in more than 24 hours is less than 5 knots made good.
  expect(totalTimeHours).toBeGreaterThan(24); // a beat
  // Eight is the default number of slots; a ninth would mean that a departure was added because of
  // waiting.
  expect(windows).toHaveLength(8);
  for (const { route, score } of windows) {
    expect(route?.totalTimeHours).toBeCloseTo(totalTimeHours, 6);
    expect(score).toBeCloseTo(windows[0]?.score ?? 0, 6);
  }
});

test('a departure that was searched in this forecast is taken over, for the same boat only', async () => {
  const { base, passage, windows } = await departuresIn(() => ({ speed: 14, direction: 90 }), 240);
  const again = async (place: number, polar = passage.task.polar) => {
    const { signal } = new AbortController();
    const departure = START + place * 6 * HOUR_MS;
    return searchedDeparture({ ...passage, task: { ...passage.task, polar } }, departure, judging, signal);
  };
  // `toBe` compares identity: a new search would build another object, even for an equal route.
  expect((await again(0)).route).toBe(base.optimizedRoute);
  expect((await again(3)).route).toBe(windows[3]?.route);
  expect((await again(3, BUILTIN_POLARS[1])).route).not.toBe(windows[3]?.route);
});

test('who would meet the gale of the third day is told, and who arrives after the forecast is judged by its part', async () => {
  // The grid ends at hour 56, within the gale. The departure at index 5 leaves at hour 30, six
  // hours before the gale begins.
  const gale: WindAt = (_, __, hours) => ({ speed: hours > 36 && hours < 60 ? 33 : 14, direction: 270 });
  const { windows } = await departuresIn(gale, 56);
  expect(windows[0]).toMatchObject({ verdict: 'CAUTION', reason: 'seaUnknown' });
  expect(windows[5]).toMatchObject({ reason: 'rough' });
  expect(windows.at(-1)).toMatchObject({ verdict: 'CAUTION', coveredShare: expect.any(Number) });
});
