import { beforeAll, expect, test } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { defaultIsochroneConfig } from '../isochroneConfig';
import type { IsochroneDepartureWindow, IsochroneResult } from '../isochroneResult';
import { BUILTIN_POLARS } from '../polar/builtinPolars';
import type { Polar } from '../polar/polar';
import { computePassage } from '../router/computePassage';
import { START, type WindAt, weatherOf } from '../router/passagesForTests';
import { computeDepartureWindows } from './departureWindows';

beforeAll(ensureLandLoaded);

/** Northwards over 120 miles of open sea. */
const ends: [LatLng, LatLng] = [
  { lat: 40, lng: -25 },
  { lat: 42, lng: -25 },
];

async function departuresIn(windAt: WindAt, hoursKnown: number) {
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
  const weather = { grid, legs: task.legs, source: 'grib' as const, gribLeftOut: false, fetchedAt: null };
  let windows: IsochroneDepartureWindow[] = [];
  await computeDepartureWindows({ task, weather, moreWeather: null, stops: ends }, base, {
    objective: 'balanced',
    isClimate: false,
    isOld: false,
    limits: WEATHER_THRESHOLDS,
    signal: new AbortController().signal,
    onWindows: (found) => {
      windows = found;
    },
  });
  const inOrder = windows.toSorted((a, b) => a.departureTime.getTime() - b.departureTime.getTime());
  return { base, windows: inOrder };
}

test('in a steady wind right ahead every departure takes the hours of the passage itself', async () => {
  const { base, windows } = await departuresIn(() => ({ speed: 14, direction: 0 }), 240);
  const { totalTimeHours } = base.optimizedRoute;
  expect(totalTimeHours).toBeGreaterThan(24); // a beat
  expect(windows).toHaveLength(8);
  for (const { route, score } of windows) {
    expect(route?.totalTimeHours).toBeCloseTo(totalTimeHours, 6);
    expect(score).toBeCloseTo(windows[0]?.score ?? 0, 6);
  }
});

test('who would meet the gale of the third day is told, and who arrives after the forecast is judged by its part', async () => {
  const gale: WindAt = (_, __, hours) => ({ speed: hours > 36 && hours < 60 ? 33 : 14, direction: 270 });
  const { windows } = await departuresIn(gale, 56);
  expect(windows[0]).toMatchObject({ verdict: 'CAUTION', reason: 'seaUnknown' });
  expect(windows[5]).toMatchObject({ reason: 'rough' });
  expect(windows.at(-1)).toMatchObject({ verdict: 'CAUTION', coveredShare: expect.any(Number) });
});
