import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { forecastForTests } from '../../weather/at/forecastForTests';
import { hourlyWeather } from '../../weather/at/weatherAt';
import {
  circularMeanDeg,
  findCalmDepartureWindows,
  findWeatherWindows,
  knownUntilMs,
  scoreWeatherWindow,
  type WeatherWindow,
} from './findWeatherWindows';
import { windowsToNotify } from './notifiedWindows';

const START = Date.parse('2026-06-12T00:00Z');
const place = { lat: 46, lng: -7 };

/** Returns the forecast of an hour, counted from `START`. */
type HourAt = NonNullable<Parameters<typeof forecastForTests>[2]>;

/** The hours of a two-day forecast. */
function twoDays(hourAt: HourAt, fetchedAt = START) {
  const points = [forecastForTests(place, START, hourAt, { fetchedAt })];
  return hourlyWeather({ file: null, areas: [], points }, place, START, 48);
}

/** A storm, interrupted by some hours of fair weather from hour 10 on. */
const fairFor =
  (hours: number, fair: ReturnType<HourAt> = {}): HourAt =>
  (hour) =>
    hour >= 10 && hour < 10 + hours ? { windKn: 14, gustKn: 18, ...fair } : { windKn: 40 };

test.each([
  { why: 'five fair hours, fewer than the minimum', hourAt: fairFor(5), hours: [] },
  { why: 'six fair hours', hourAt: fairFor(6), hours: [6] },
  { why: 'hours just at the limits', hourAt: fairFor(6, { windKn: 20, gustKn: 25 }), hours: [6] },
  { why: 'too little wind', hourAt: fairFor(12, { windKn: 7.9 }), hours: [] },
  { why: 'five metres of swell', hourAt: fairFor(12, { wavesM: 5 }), hours: [] },
  { why: 'an unknown sea', hourAt: fairFor(12, { wavesM: null }), hours: [] },
  { why: 'unknown gusts', hourAt: fairFor(12, { gustKn: null }), hours: [] },
  { why: 'an old forecast', hourAt: fairFor(12), fetchedAt: START - 25 * HOUR_MS, hours: [] },
])('lengths of the weather windows with $why, in hours: $hours', ({ hourAt, fetchedAt, hours }) => {
  const windows = findWeatherWindows(twoDays(hourAt, fetchedAt), WEATHER_THRESHOLDS, START);
  expect(windows.map(({ durationHours }) => durationHours)).toEqual(hours);
});

test('a departure window needs no wind, and an hour of swell beyond the limit splits it in two', () => {
  const hours = twoDays((hour) => ({ windKn: 2, gustKn: 3, wavesM: hour === 20 ? 2.5 : 1 }));
  expect(findCalmDepartureWindows(hours, WEATHER_THRESHOLDS, START)).toMatchObject([
    { startMs: START, durationHours: 20 },
    { startMs: START + 21 * HOUR_MS, durationHours: 27 },
  ]);
});

test('the weather is known up to the hour before the first one without gusts', () => {
  expect(
    knownUntilMs(
      twoDays(() => ({})),
      START,
    ),
  ).toBe(START + 47 * HOUR_MS);
  const knownUntilWithGusts = (fromHour: number, toHour: number) =>
    knownUntilMs(
      twoDays((hour) => (hour >= fromHour && hour < toHour ? {} : { gustKn: null })),
      START,
    );
  expect(knownUntilWithGusts(0, 9)).toBe(START + 8 * HOUR_MS);
  expect(knownUntilWithGusts(1, 48)).toBeNull();
});

test('the score adds up duration, breeze, steadiness, gusts and sea; a short window is never excellent', () => {
  const spell = { avgWindSpeed: 14, maxWindSpeed: 14, maxWindGust: 18, maxWaveHeight: 0.8 };
  expect(scoreWeatherWindow({ ...spell, durationHours: 24 })).toEqual({ score: 90, quality: 'excellent' });
  expect(scoreWeatherWindow({ ...spell, durationHours: 12 })).toEqual({ score: 82, quality: 'good' });
});

test('the mean of the directions 350° and 30° is 10°', () => {
  expect(circularMeanDeg([350, 30])).toBeCloseTo(10);
});

test('a window is notified once, even if later forecasts shift it', () => {
  const good = (hour: number, durationHours: number, quality = 'good') => {
    const startMs = START + hour * HOUR_MS;
    const endMs = startMs + (durationHours - 1) * HOUR_MS;
    return { startMs, endMs, durationHours, avgWindSpeed: 13.4, quality } as WeatherWindow;
  };
  const first = windowsToNotify([good(6, 12), good(60, 9, 'moderate')], []);
  // A key has the start, the length in hours and the mean wind.
  expect(first).toEqual({ news: [good(6, 12)], keys: ['2026-06-12T06:00-12-13.4'] });
  const later = windowsToNotify([good(17, 12), good(40, 8)], first.keys);
  expect(later.news).toEqual([good(40, 8)]);
  const last = windowsToNotify([good(28, 6), good(41, 7)], later.keys);
  expect(last.news).toEqual([]);
  expect(last.keys).toHaveLength(4); // also those of shifted windows, but `good(41, 7)` lies within `good(40, 8)`
});
