import { expect, test, vi } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import * as notifications from '../../core/alarm/notify';
import { textsIn } from '../../core/i18n/texts';
import { stubStorage } from '../../core/store/storageForTests';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { forecastForTests, type HourForTest } from '../../weather/at/forecastForTests';
import { hourlyWeather, type WeatherHour } from '../../weather/at/weatherAt';
import type { RouteFindings } from '../danger/useRouteWatch';
import { alertWhereBoatIs } from './alertWhereBoatIs';
import { notifyOfFindings } from './notifyOfFindings';
import { detectAnchorageExposure, type PredictiveAlert } from './predictiveAlerts';

const START = Date.parse('2026-06-12T00:00Z');
const boat = { lat: 46, lng: -7 };

const inTenHours = (hour: HourForTest) => (i: number) => (i === 10 ? hour : {});
const inFiveHours = (windKn: number) => (i: number) => (i >= 5 ? { windKn } : {});

test.each([
  { why: 'fair weather', hourAt: () => ({}), expected: null },
  {
    why: 'a gale in ten hours',
    hourAt: inTenHours({ windKn: 45 }),
    expected: 'danger 10 Where you are: Wind 45 kts · Gusts 45 kts',
  },
  {
    why: 'a gale that grows to a storm after a day',
    hourAt: (i: number) => (i >= 20 ? { windKn: Math.min(60, 14 + i) } : {}),
    expected: 'danger 20 Where you are: Wind 60 kts · Gusts 60 kts',
  },
  {
    why: 'an hour without waves',
    hourAt: inTenHours({ wavesM: null }),
    expected: 'warning 0 Weather unknown where you are (Waves)',
  },
  {
    why: 'no forecast',
    hourAt: null,
    expected: 'warning 0 Weather unknown where you are (Wind, Waves, Pressure)',
  },
])('a boat out at sea with $why is told: $expected', ({ hourAt, expected }) => {
  const points = hourAt ? [forecastForTests(boat, START, hourAt)] : [];
  const hours = hourlyWeather({ file: null, areas: [], points }, boat, START, 72);
  const alert = alertWhereBoatIs(hours, boat, WEATHER_THRESHOLDS, START);
  const text = alert && textsIn('en')(alert.message, alert.values).replace(/ \(>.*?\)/g, '');
  expect(alert && `${alert.severity} ${(alert.timeMs - START) / HOUR_MS} ${text}`).toBe(expected);
});

test('off a harbour of her route she is told of a gale that comes within eight hours, and a mere breeze rings no alarm', () => {
  const alertFor = (hourAt: (i: number) => HourForTest) => {
    const onHand = { file: null, areas: [], points: [forecastForTests(boat, START, hourAt)] };
    const hours = hourlyWeather(onHand, boat, START, 72);
    return alertWhereBoatIs(hours, { ...boat, isOffHarbour: true }, WEATHER_THRESHOLDS, START);
  };
  expect(alertFor(inFiveHours(33))).toMatchObject({ severity: 'danger', isQuiet: false });
  expect(alertFor(inFiveHours(22))).toMatchObject({ severity: 'warning', isQuiet: true });
  expect(alertFor(inTenHours({ windKn: 45 }))).toBeNull();
});

const lying = (hours: readonly WeatherHour[]) => detectAnchorageExposure(hours, boat, WEATHER_THRESHOLDS);
const sailing = (hours: readonly WeatherHour[], nowMs: number) =>
  [alertWhereBoatIs(hours, boat, WEATHER_THRESHOLDS, nowMs)].filter((alert) => alert !== null);

/** How often the sailor has been notified after each of the hourly checks, each with another forecast. Null is none. */
function notifiedAfter(
  forecasts: readonly (((hour: number) => HourForTest) | null)[],
  alertsOf: (hours: readonly WeatherHour[], nowMs: number) => PredictiveAlert[],
): number[] {
  stubStorage();
  vi.spyOn(notifications, 'mayNotify').mockReturnValue(true);
  const notify = vi.spyOn(notifications, 'notify').mockReturnValue();
  notify.mockClear();
  return forecasts.map((hourAt, i) => {
    const nowMs = START + i * HOUR_MS;
    const points = hourAt ? [forecastForTests(boat, START, hourAt)] : [];
    const predictiveAlerts = alertsOf(
      hourlyWeather({ file: null, areas: [], points }, boat, nowMs, 24),
      nowMs,
    );
    notifyOfFindings({
      alerts: [],
      gales: [],
      changes: [],
      predictiveAlerts,
      windows: { weatherWindows: [] },
      passage: { isUnderWay: false },
      checkedAt: nowMs,
    } as unknown as RouteFindings);
    return notify.mock.calls.length;
  });
}

test.each([
  ['at anchor', lying],
  ['while she sails elsewhere', sailing],
])('a gale rings again %s when it is much stronger, not when it falls and grows again', (_, alertsOf) => {
  const gales = [33, 33, 38, 31, 12, 33, 44, 35, 47, 58];
  const forecasts = gales.map((windKn) => (hour: number) => (hour >= 15 ? { windKn } : {}));
  expect(notifiedAfter(forecasts, alertsOf)).toEqual([1, 1, 1, 1, 1, 1, 2, 2, 2, 3]);
});

test('unknown waves, as in a bay, ring no alarm, but an unknown wind does, and so does the strong one after it', () => {
  const forecasts = [() => ({ wavesM: null }), null, null, () => ({ windKn: 26 })];
  expect(notifiedAfter(forecasts, sailing)).toEqual([0, 1, 1, 2]);
});
