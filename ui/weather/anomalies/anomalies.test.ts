import { expect, test } from 'vitest';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { WEATHER_THRESHOLDS } from '../alertThresholds';
import { forecastForTests } from '../at/forecastForTests';
import { trimmedHourlyWeather } from '../at/weatherAt';
import { anomaliesAt, detectWeatherAnomalies, outlookOf } from './anomalies';

const START = Date.parse('2026-06-12T00:00Z');
const place = { lat: 45, lng: -10 };

type Hour = Parameters<typeof forecastForTests>[2];

function detect(hour: Hour, fromHour = 0, hours = 24) {
  const points = [forecastForTests(place, START, hour, { hours })];
  const weather = trimmedHourlyWeather({ file: null, areas: [], points }, place, START, hours);
  return detectWeatherAnomalies(weather, START + fromHour * HOUR_MS, WEATHER_THRESHOLDS).map(
    ({ id, severity }) => `${severity} ${id}`,
  );
}

/** Hours with these values in turn; all later hours have the last one. */
const series = (values: number[], name: 'hPa' | 'windKn' | 'fromDeg', otherValues: object = {}): Hour => {
  return (i) => ({ ...otherValues, [name]: values[Math.min(i, values.length - 1)] });
};

const day = '2026-06-12';

test.each([
  {
    why: 'a depression',
    hour: series([1012, 1011, 1009, 1005], 'hPa'),
    expected: [
      `danger depression-${day}T03:00`, // 7 hPa less than three hours before
      `danger daily-depression-${day}`, // the largest fall of that day within three hours
      `warning pressure-drop-${day}T05:00`, // 4 hPa less than three hours before
    ],
  },
  { why: 'a deep low', hour: series([989], 'hPa'), expected: [`danger low-pressure-${day}T00:00`] },
  { why: 'a shallow low', hour: series([995], 'hPa'), expected: [`warning low-pressure-${day}T00:00`] },
  {
    why: 'a front',
    hour: (i: number) => ({ hPa: i < 3 ? 1012 : 1010, fromDeg: i < 3 ? 350 : 40 }),
    expected: [`warning front-${day}T03:00`],
  },
  {
    why: 'squalls',
    hour: series([1012, 1012, 1012, 1009.5], 'hPa', { windKn: 18, gustKn: 30 }),
    expected: [`warning squall-${day}T03:00`],
  },
  {
    why: 'a gust that is too weak',
    hour: series([1012, 1012, 1012, 1009.5], 'hPa', { windKn: 12, gustKn: 24 }),
    expected: [],
  },
  {
    why: 'a wind that rises by 25 knots',
    hour: series([5, 5, 5, 5, 5, 5, 30], 'windKn'),
    expected: [`danger wind-escalation-${day}T06:00`],
  },
  {
    why: 'a wind that rises by 25 knots, but stays below the danger limit of 30',
    hour: series([2, 2, 2, 2, 2, 2, 27], 'windKn'),
    expected: [`warning wind-escalation-${day}T06:00`],
  },
  {
    why: 'a wind that rises by 15 knots',
    hour: series([5, 5, 5, 5, 5, 5, 20], 'windKn'),
    expected: [`warning wind-escalation-${day}T06:00`],
  },
])('anomalies reported for $why: $expected', ({ hour, expected }) => expect(detect(hour)).toEqual(expected));

test('past hours are not reported, but later hours are compared with them', () => {
  const fall = series([1020, 1020, 1020, 1020, 1018, 1016, 1014], 'hPa');
  expect(detect(fall, 6)).toEqual([
    `danger depression-${day}T06:00`,
    `danger daily-depression-${day}`,
    `warning pressure-drop-${day}T07:00`,
  ]);
  expect(detect(fall, 10)).toEqual([]);
});

test.each([
  { why: 'a fair week', severity: undefined, windKn: 8 },
  {
    why: 'a slow rise to 29 knots',
    hour: (i: number) => ({ windKn: 8 + i / 8 }),
    severity: 'warning',
    windKn: 28.9,
  },
  { why: 'a high sea', hour: () => ({ wavesM: 4 }), severity: 'danger', windKn: 8 },
  { why: 'an unknown sea', hour: () => ({ wavesM: null }), lacks: ['sea'], windKn: 8 },
  { why: 'unknown gusts', hour: () => ({ gustKn: null }), lacks: ['gusts'], windKn: 8 },
  { why: 'an old forecast', age: DAY_MS + 1, isOld: true, windKn: 8 },
])('without an anomaly the outlook still describes $why', (week) => {
  const { hour, severity, lacks = [], isOld = false, windKn, age = 0 } = week;
  const points = [forecastForTests(place, START, hour, { fetchedAt: START - age })];
  const weather = { file: null, areas: [], points };
  const { anomalies, comingHours, isComplete } = anomaliesAt(weather, place, START, WEATHER_THRESHOLDS);
  const outlook = outlookOf(comingHours, WEATHER_THRESHOLDS, START);
  expect({ anomalies, isComplete }).toEqual({ anomalies: [], isComplete: true });
  expect(outlook).toMatchObject({ lacks, isOld });
  expect(outlook.beyondLimits?.severity).toBe(severity);
  expect(outlook.strongest?.wind?.value.speed).toBeCloseTo(windKn, 1);
});
