import { expect, test } from 'vitest';
import { KNOTS_PER_MPS } from '../../../common/units';
import { HOUR_MS } from '../../../common/utcTime';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import type { GribFile } from '../grib/decode/gribFile';
import {
  buildRouteWeatherTimeline,
  comfortClass,
  compareDepartureTimes,
  timelineAlerts,
  weatherFrom,
} from './routeWeather';

const RUN = Date.parse('2026-06-12T00:00Z');

/** Wind from the north that grows by 6 knots in 6 hours, and waves of 1 m, over 0 to 2 N and 0 to 2 E. */
const file: GribFile = {
  filename: 'test.grb2',
  parameters: [],
  timeSteps: [0, 6, 12].map((forecastHour) => ({
    referenceTime: RUN,
    forecastHour,
    grid: { rows: 3, columns: 3, firstLat: 0, firstLng: 0, latStep: 1, lngStep: 1 },
    fields: {
      windU: new Float32Array(9),
      windV: new Float32Array(9).fill(-(10 + forecastHour) / KNOTS_PER_MPS),
      waveHeight: new Float32Array(9).fill(1),
    },
  })),
};
const noForecast = () => undefined;

/** 60 miles apart. */
const route = [
  { lat: 0, lng: 0 },
  { lat: 60 / 60.04, lng: 0 },
];

test('a waypoint has the weather of the hour in which it is reached', () => {
  const [start, end] = buildRouteWeatherTimeline(route, weatherFrom(file, noForecast), 6, RUN);
  expect(start).toMatchObject({ etaHours: 0, windKn: 10, wavesM: 1, comfort: 'good' });
  expect(end?.etaHours).toBeCloseTo(10, 2);
  expect(end?.windKn).toBeCloseTo(20, 1);
  expect(end?.comfort).toBe('moderate');
});

test('beyond the file the forecast stands in, and says so; without it nothing is known', () => {
  const atEnd = RUN + 12 * HOUR_MS;
  const unknown = buildRouteWeatherTimeline(route, weatherFrom(file, noForecast), 6, atEnd)[1];
  expect(unknown).toMatchObject({ windKn: null, wavesM: null, comfort: null, alerts: [], isFilledUp: false });

  const hour = { time: '2026-06-12T22:00', windSpeed: 30, windDir: 90, pressure: 998 };
  const forecast = {
    hours: [hour],
    marine: [{ date: '2026-06-12', waveHeight: 3 }],
  } as unknown as ForecastPoint;
  const filled = buildRouteWeatherTimeline(
    route,
    weatherFrom(file, () => forecast),
    5.5,
    atEnd,
  )[1];
  expect(filled).toMatchObject({ windKn: 30, wavesM: 3, comfort: 'rough', isFilledUp: true });
  expect(filled?.alerts).toEqual(['alertGale', 'alertRoughSeas', 'alertLowPressure']);
});

test('departures are compared from now on, and not where the file ends', () => {
  const scores = compareDepartureTimes(route, weatherFrom(file, noForecast), 30, RUN + 2 * HOUR_MS);
  expect(scores.map(({ offsetHours }) => offsetHours)).toEqual([0, 6, 12, 18, 24, 30, 36, 42]);
  expect(scores[0]?.result).toEqual({ score: 73, maxWindKn: 14, maxWavesM: 1, worst: 'good' });
  expect(scores[2]?.result).toBeNull();
});

test.each([
  { windKn: 26, wavesM: 1, comfort: 'rough', alerts: ['alertGale'] },
  { windKn: 34, wavesM: 1, comfort: 'rough', alerts: ['alertStorm'] },
  { windKn: 10, wavesM: 4.1, comfort: 'dangerous', alerts: ['alertHighSeas'] },
])('$windKn kn and $wavesM m are $comfort', ({ windKn, wavesM, comfort, alerts }) => {
  expect(comfortClass(windKn, wavesM)).toBe(comfort);
  const weather = { windKn, wavesM, windFromDeg: 0, pressureHpa: null, isFilledUp: false };
  expect(timelineAlerts(weather)).toEqual(alerts);
});
