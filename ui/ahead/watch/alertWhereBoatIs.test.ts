import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { textsIn } from '../../core/i18n/texts';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { forecastForTests, type HourForTest } from '../../weather/at/forecastForTests';
import { hourlyWeather } from '../../weather/at/weatherAt';
import { alertWhereBoatIs } from './alertWhereBoatIs';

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
