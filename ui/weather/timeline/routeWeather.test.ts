import { expect, test } from 'vitest';
import { KNOTS_PER_MPS } from '../../../common/units';
import { HOUR_MS } from '../../../common/utcTime';
import { type WeatherHere, weatherAt } from '../at/weatherAt';
import type { GribFile } from '../grib/decode/gribFile';
import {
  buildRouteWeatherTimeline,
  comfortClass,
  compareDepartureTimes,
  timelineAlerts,
  type WeatherAt,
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
const inFile: WeatherAt = (at, timeMs) =>
  weatherAt({ file, areas: [], points: [], climatology: null }, at, timeMs);

const known = <T>(value: T) => ({ value, source: 'file', fetchedAt: RUN }) as const;
const weather = (windKn: number, wavesM: number, hPa = 1013) =>
  ({
    wind: known({ speed: windKn, direction: 0, gust: null }),
    sea: known({ height: wavesM }),
    pressure: known(hPa),
    current: null,
    seaLevel: null,
    rain: null,
  }) satisfies WeatherHere;

/** 60 miles apart. */
const route = [
  { lat: 0, lng: 0 },
  { lat: 60 / 60.04, lng: 0 },
];

test('a waypoint has the weather of the hour in which it is reached', () => {
  const [start, end] = buildRouteWeatherTimeline(route, inFile, 6, RUN);
  expect(start).toMatchObject({ etaHours: 0, comfort: 'good' });
  expect(start?.weather.wind?.value.speed).toBe(10);
  expect(end?.etaHours).toBeCloseTo(10, 2);
  expect(end?.weather.wind?.value.speed).toBeCloseTo(20, 1);
  expect(end?.comfort).toBe('moderate');
});

test('beyond the file nothing is known, nor called good', () => {
  const unknown = buildRouteWeatherTimeline(route, inFile, 6, RUN + 12 * HOUR_MS)[1];
  expect(unknown).toMatchObject({ weather: { wind: null, sea: null }, comfort: null, alerts: [] });
});

test('departures are compared from now on, and not where the file ends', () => {
  const scores = compareDepartureTimes(route, inFile, 30, RUN + 2 * HOUR_MS);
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
  expect(timelineAlerts(weather(windKn, wavesM))).toEqual(alerts);
});
