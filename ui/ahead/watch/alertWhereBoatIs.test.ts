import { expect, test, vi } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import * as notifications from '../../core/alarm/notify';
import { textsIn } from '../../core/i18n/texts';
import { stubStorage } from '../../core/store/storageForTests';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { forecastForTests, type HourForTest } from '../../weather/at/forecastForTests';
import { hourlyWeather } from '../../weather/at/weatherAt';
import type { RouteFindings } from '../danger/useRouteWatch';
import { alertWhereBoatIs } from './alertWhereBoatIs';
import { notifyOfFindings } from './notifyOfFindings';

const START = Date.parse('2026-06-12T00:00Z');
const boat = { lat: 46, lng: -7 };

const inTenHours = (hour: HourForTest) => (i: number) => (i === 10 ? hour : {});

test.each([
  { why: 'fair weather', hourAt: () => ({}), expected: null },
  {
    why: 'a gale in ten hours',
    hourAt: inTenHours({ windKn: 45 }),
    expected: 'danger 10 Where you are: Wind 45 kts · Gusts 45 kts',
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

test('unknown waves, as in a bay, ring no alarm, but an unknown wind does, and so does the strong one after it', () => {
  stubStorage();
  vi.spyOn(notifications, 'mayNotify').mockReturnValue(true);
  const notify = vi.spyOn(notifications, 'notify').mockReturnValue();
  const notified = [() => ({ wavesM: null }), null, null, () => ({ windKn: 26 })].map((hourAt, i) => {
    const nowMs = START + i * HOUR_MS;
    const points = hourAt ? [forecastForTests(boat, START, hourAt)] : [];
    const hours = hourlyWeather({ file: null, areas: [], points }, boat, nowMs, 24);
    const predictiveAlerts = [alertWhereBoatIs(hours, boat, WEATHER_THRESHOLDS, nowMs)];
    const windows = { weatherWindows: [] };
    notifyOfFindings({
      alerts: [],
      changes: [],
      predictiveAlerts,
      windows,
      checkedAt: nowMs,
    } as unknown as RouteFindings);
    return notify.mock.calls.length;
  });
  expect(notified).toEqual([0, 1, 1, 2]);
});
