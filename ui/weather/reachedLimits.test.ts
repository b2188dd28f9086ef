/*
 * Checks `reachedLimits` against the default thresholds, then against thresholds that are changed
 * by hand or passed through `limitsAt`. The cases sit on and just beside the limits, because
 * reaching a limit already counts.
 */
import { expect, test } from 'vitest';
import { limitsAt, WEATHER_THRESHOLDS } from './alertThresholds';
import { reachedLimits } from './reachedLimits';

// Pressure has a single limit, 1005 hPa. From 995 hPa down it is a danger.
test.each([
  { weather: { windKn: 19.9, gustKn: 24.9, wavesM: 2.4, pressureHpa: 1006 }, reached: [] },
  { weather: { windKn: null, gustKn: null, wavesM: null, pressureHpa: null }, reached: [] },
  { weather: { windKn: 20, wavesM: 4 }, reached: ['windKn warn 20', 'wavesM danger 4'] },
  { weather: { windKn: 31, gustKn: 29 }, reached: ['windKn danger 30', 'gustKn warn 25'] },
  { weather: { pressureHpa: 995 }, reached: ['pressureHpa danger 1005'] },
  { weather: { gustKn: 38, pressureHpa: 1005 }, reached: ['gustKn danger 30', 'pressureHpa warn 1005'] },
])('$weather reaches the limits $reached', ({ weather, reached }) => {
  const limits = reachedLimits(weather, WEATHER_THRESHOLDS);
  // Comparing short strings keeps the table readable. The order counts as well: wind, gusts,
  // waves, pressure.
  expect(limits.map(({ quantity, signal, limit }) => `${quantity} ${signal} ${limit}`)).toEqual(reached);
});

// The lower limit, 15, opens the check, and 16 kn is then compared with the danger limit first.
test('a danger limit below the warning limit still counts as danger', () => {
  const limits = { ...WEATHER_THRESHOLDS, windSpeedWarn: 25, windSpeedDanger: 15 };
  expect(reachedLimits({ windKn: 16 }, limits)).toEqual([
    { quantity: 'windKn', signal: 'danger', limit: 15 },
  ]);
});

// 990 hPa is under 995, so once the limit is reached the signal is a danger, not a warning. At 69
// degrees `limitsAt` has to lower 1005 to below 990, but leave 1000 alone.
test.each([
  { why: 'in the tropics', lat: -20, pressureLow: 1005, signals: ['danger'] },
  { why: 'on a winter’s day off Norway', lat: 69, pressureLow: 1005, signals: [] },
  {
    why: 'there, below a limit that the sailor has set himself',
    lat: 69,
    pressureLow: 1000,
    signals: ['danger'],
  },
])('a steady 990 hPa reaches the limits $signals $why', ({ lat, pressureLow, signals }) => {
  const limits = limitsAt({ ...WEATHER_THRESHOLDS, pressureLow }, lat);
  expect(reachedLimits({ pressureHpa: 990 }, limits).map(({ signal }) => signal)).toEqual(signals);
});
