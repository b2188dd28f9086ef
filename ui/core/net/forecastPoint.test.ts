import * as v from 'valibot';
import { expect, test } from 'vitest';
import { utcText } from '../../../common/utcTime';
import { dailySeas, dailyWinds, type ForecastPoint, fromToday, hourAt, hourlyPoints } from './forecastPoint';
import { forPlacesIn, type Hourly, HourlyResponse } from './hourlyResponse';

const hours = (count: number) =>
  Array.from({ length: count }, (_, hour) => `2026-12-20T${String(hour).padStart(2, '0')}:00`);

const weather: Hourly = {
  time: [...hours(5), '2026-12-21T00:00'],
  windspeed_10m: [10, 20, null, 12, 14.26, 30],
  winddirection_10m: [355, 15, 90, 355, 15, 180],
  windgusts_10m: [15, null, 40, 18, 19, 39],
  pressure_msl: [1002, 1001, 900, 997.75, null, 990],
  cloudcover: [50, 50, 50, 50, 50, 100],
  precipitation: [0, 0.4, 9, 0, null, 1],
};

test('a day is summarised from the hours that have a wind value, and other missing values are skipped', () => {
  expect(dailyWinds(weather)).toEqual([
    {
      date: '2026-12-20',
      avgWindSpeed: 14.1, // (10 + 20 + 12 + 14.26) / 4
      maxWindDir: 15,
      maxWindSpeed: 20,
      maxWindGust: 20, // the hour without a gust had 20 kn of wind
      avgPressure: 1000.3,
      minPressure: 997.8,
      maxPressureDrop3h: -4.2, // 1002 to 997.75 is -4.25, and halves are rounded upwards
      maxPressureRise3h: 0,
      avgCloudCover: 50,
      totalPrecip: 0.4,
    },
    expect.objectContaining({ date: '2026-12-21', maxWindDir: 180, maxPressureDrop3h: 0 }),
  ]);
});

test('hours without a wind value are left out, and the pressure tendency is null without a pressure three hours before', () => {
  const points = hourlyPoints(weather);
  expect(points.map(({ time }) => time.slice(11, 13))).toEqual(['00', '01', '03', '04', '00']);
  // 90 is 990 - 900: the value three entries before counts, because a real series has every hour.
  expect(points.map(({ pressureTendency3h }) => pressureTendency3h)).toEqual([null, null, -4.2, null, 90]);
  expect(hourAt(points, Date.UTC(2026, 11, 20, 3, 59))?.windSpeed).toBe(12);
  expect(hourAt(points, Date.UTC(2026, 11, 20, 2))).toBeNull();
});

test('a day of sea has the circular mean of directions, currents in knots, and null for missing data', () => {
  const response = {
    hourly_units: { ocean_current_velocity: 'km/h', wave_height: 'm', swell_wave_height: 'ft' },
    hourly: {
      time: [...hours(2), '2026-12-21T00:00'],
      wave_height: [1.2, 2.04, -9999], // as some services write “none”
      wave_direction: [355, 15, null],
      ocean_current_velocity: [3.704, 3.704, 999],
      ocean_current_direction: [350, 350, null],
      swell_wave_height: [3, 3, 3],
    },
  };
  const [day, next] = dailySeas(v.parse(HourlyResponse, response));
  expect(day).toMatchObject({
    waveHeight: 1.6,
    waveHeightMax: 2,
    waveDirection: 5,
    oceanCurrentVelocity: 2,
    oceanCurrentDirection: 350,
    seaSurfaceTemp: null,
    swellHeight: null, // in an unexpected unit
  });
  expect(next).toMatchObject({
    date: '2026-12-21',
    waveHeight: null,
    waveHeightMax: null,
    oceanCurrentVelocity: null,
  });
});

test('days that have passed are removed from a forecast, and it is null when none is left', () => {
  const days = dailyWinds(weather);
  const forecast: ForecastPoint = {
    lat: 0,
    lng: 0,
    days,
    marine: [],
    hours: hourlyPoints(weather),
    fetchedAt: 1,
  };
  const later = fromToday(forecast, Date.UTC(2026, 11, 21, 5));
  expect(later).toMatchObject({ fetchedAt: 1, days: [{ date: '2026-12-21' }], hours: [{ windSpeed: 30 }] });
  expect(fromToday(forecast, Date.UTC(2026, 11, 22))).toBeNull();
});

test('the weather of another part of the world is unknown, and no answer if there is no other', () => {
  const response = { latitude: 0, longitude: 179.9, hourly: { time: hours(2), wind_speed_10m: [5, 6] } };
  expect(forPlacesIn('/v1/forecast?latitude=0.2&longitude=-179.9', response)).toBe(response);
  expect(forPlacesIn('/v1/forecast?latitude=0.2,48.5&longitude=-179.9,-5.5', [response, response])).toEqual([
    response,
    { ...response, hourly: { time: hours(2) } },
  ]);
  expect(() => forPlacesIn('/v1/forecast?latitude=48.5&longitude=-5.5', response)).toThrow();
  for (const place of [{ latitude: undefined }, { longitude: '179.9' }])
    expect(() =>
      forPlacesIn('/v1/forecast?latitude=0.2&longitude=-179.9', { ...response, ...place }),
    ).toThrow();
});

test('a response with a value for each minute of a week is refused', () => {
  const everyMinutes = (step: number) => {
    const time = Array.from({ length: (7 * 24 * 60) / step }, (_, i) => utcText(i * step * 60_000));
    return v.is(HourlyResponse, { hourly: { time, wind_speed_10m: time.map(() => 5) } });
  };
  expect([60, 1].map(everyMinutes)).toEqual([true, false]);
});
