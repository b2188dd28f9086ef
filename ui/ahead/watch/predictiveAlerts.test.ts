import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { forecastForTests } from '../../weather/at/forecastForTests';
import { hourlyWeather, type LoadedWeather } from '../../weather/at/weatherAt';
import { forecastConfidence } from './forecastConfidence';
import { alertsOnTheWay, detectAnchorageExposure } from './predictiveAlerts';

const START = Date.parse('2026-06-12T00:00Z');
const place = { lat: 46, lng: -7 };

/** Returns the weather of an hour, counted from the start of the forecast. */
type HourAt = NonNullable<Parameters<typeof forecastForTests>[2]>;

const loadedWeather = (hourAt: HourAt, fetchedAt = START): LoadedWeather => ({
  file: null,
  areas: [],
  points: [forecastForTests(place, START, hourAt, { fetchedAt })],
});
const hoursOf = (hourAt: HourAt) =>
  hourlyWeather(loadedWeather(hourAt), place, START, 72).map((hour) => ({ ...hour, ...place }));

const limits = { windSpeedDanger: 30 };

/** A value that changes evenly over the six hours before `endHour`. */
const ramp = (endHour: number, startValue: number, change: number) => (hour: number) =>
  startValue + change * Math.max(0, Math.min(1, (hour - endHour + 6) / 6));

test.each([
  {
    why: 'a wind that rises by 11 kts',
    hourAt: (i: number) => ({ windKn: ramp(30, 8, 11)(i) }),
    expected: [],
  },
  {
    why: 'a wind that rises by 12 kts',
    hourAt: (i: number) => ({ windKn: ramp(30, 8, 12)(i) }),
    expected: ['weather_degradation warning 30'],
  },
  {
    why: 'a wind that rises by 21 kts, but not to the danger limit',
    hourAt: (i: number) => ({ windKn: ramp(30, 8, 21)(i) }),
    expected: ['weather_degradation warning 30'],
  },
  {
    why: 'a wind that rises by 22 kts to the danger limit',
    hourAt: (i: number) => ({ windKn: ramp(30, 8, 22)(i) }),
    expected: ['weather_degradation danger 30'],
  },
  {
    why: 'a pressure that falls by 5 hPa',
    hourAt: (i: number) => ({ hPa: ramp(30, 1020, -5)(i) }),
    expected: ['pressure_anomaly warning 30'],
  },
  {
    why: 'a rise of the wind in the past',
    hourAt: (i: number) => ({ windKn: ramp(3, 8, 22)(i) }),
    expected: [],
  },
])('alerts for $why, each with its hour: $expected', ({ hourAt, expected }) => {
  const alerts = alertsOnTheWay(hoursOf(hourAt), START + 10 * HOUR_MS, limits);
  expect(alerts.map((a) => `${a.type} ${a.severity} ${(a.timeMs - START) / HOUR_MS}`)).toEqual(expected);
});

test('a wind of 15 kts or more that turns by 90 degrees through north exposes the anchorage from the hour of the turn on', () => {
  const turning = (windKn: number) =>
    hoursOf((i) => ({ fromDeg: i < 20 ? 350 : 80, windKn: i < 20 ? 10 : Math.min(windKn, i - 5) }));
  expect(detectAnchorageExposure(turning(14.9), place, limits)).toEqual([]);
  expect(detectAnchorageExposure(turning(26), place, limits)).toMatchObject([
    {
      severity: 'danger',
      timeMs: START + 20 * HOUR_MS,
      values: { shift: 90, speed: 26, from: { text: ['E', 'E'] } },
    },
  ]);
});

test('a steady, stronger wind in a file neither hides a turn nor makes one', () => {
  const beside = (fromDeg: number, hourAt: HourAt) =>
    hoursOf(hourAt).map((hour) => {
      const inFile = {
        value: { speed: 28, direction: fromDeg, gust: null },
        source: 'file',
        fetchedAt: START,
      } as const;
      return { ...hour, wind: hour.wind && { ...inFile, said: [inFile, hour.wind] } };
    });
  const turning = beside(270, (i) => ({ fromDeg: i < 20 ? 270 : 90, windKn: 26 }));
  expect(detectAnchorageExposure(turning, place, limits)).toMatchObject([
    {
      values: { shift: 180, speed: 26 },
    },
  ]);
  const steady = beside(90, (i) => ({ fromDeg: 270, windKn: i < 20 ? 26 : 29 }));
  expect(detectAnchorageExposure(steady, place, limits)).toEqual([]);
});

test('wind beyond the sailor’s limit exposes the anchorage from any direction, wind below the limit doesn’t', () => {
  const blowing = (windKn: number) => hoursOf((i) => ({ windKn: i >= 10 && i < 16 ? windKn : 8 }));
  expect(detectAnchorageExposure(blowing(29), place, limits)).toEqual([]);
  expect(detectAnchorageExposure(blowing(40), place, limits)).toMatchObject([
    {
      severity: 'danger',
      timeMs: START + 10 * HOUR_MS,
      values: { speed: 40, from: { text: ['W', 'O'] } }, // west, from where the wind of `forecastForTests` blows
    },
  ]);
});

test('of a gale the hours are told, without those of the turned wind around it', () => {
  const turned = hoursOf((i) => ({ fromDeg: i < 5 ? 270 : 90, windKn: i < 20 || i > 30 ? 18 : 40 }));
  const gale = { timeMs: START + 20 * HOUR_MS, untilMs: START + 30 * HOUR_MS };
  expect(detectAnchorageExposure(turned, place, limits)).toMatchObject([
    { timeMs: START + 5 * HOUR_MS, gale },
  ]);
});

test.each([
  { why: 'is in its last hour', windAt: (i: number) => (i === 0 ? 35 : 8), hour: 0, speed: 35 },
  { why: 'grows to a storm after a lull', windAt: (i: number) => (i < 10 || i === 13 ? 8 : 25 + i), hour: 10, speed: 60 }, // biome-ignore format: a row
  {
    why: 'grows to a storm after two days',
    windAt: (i: number) => (i < 40 ? 8 : i - 5),
    hour: 40,
    speed: 60,
  },
])('at anchor, a gale that $why is told with $speed kts', ({ windAt, hour, speed }) => {
  const alerts = detectAnchorageExposure(
    hoursOf((i) => ({ windKn: Math.min(60, windAt(i)) })),
    place,
    limits,
  );
  expect(alerts).toMatchObject([{ timeMs: START + hour * HOUR_MS, values: { speed } }]);
});

test('at anchor, the storm that follows a gale or a breeze is told with it', () => {
  const alertsAfter = (windKn: number) =>
    detectAnchorageExposure(
      hoursOf((i) => ({ fromDeg: i < 10 ? 270 : 90, windKn: i === 10 ? windKn : i < 30 ? 8 : 60 })),
      place,
      limits,
    ).map(({ timeMs, values }) => [(timeMs - START) / HOUR_MS, values.speed]);
  expect(alertsAfter(35)).toEqual([[10, 35], [30, 60]]); // biome-ignore format: hour and knots
  expect(alertsAfter(16)).toEqual([[10, 16], [30, 60]]); // biome-ignore format: hour and knots
});

test('confidence compares two runs of the forecast, and is null for the same run', () => {
  const steady = (windKn: number, fetchedAt: number) => loadedWeather(() => ({ windKn }), fetchedAt);
  const compare = (windKn: number, fetchedAt = START + 6 * HOUR_MS) =>
    forecastConfidence(steady(10, START), steady(windKn, fetchedAt), place, START);
  expect(compare(12)).toEqual({ score: 100, trend: 'converging', pressureSpread: 0, windSpread: 0 });
  expect(compare(15)?.trend).toBe('stable');
  expect(compare(19)).toMatchObject({ score: 80, trend: 'diverging' }); // runs that diverge cost 20 points
  expect(compare(10)).toBeNull();
  expect(compare(19, START)).toBeNull();
});
