import { expect, test } from 'vitest';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { isInOrder, type LimitName, type WeatherLimits, withLimit } from './limits';

/**
 * The default limits, and those for routing. In ascending order, each for warning, danger and routing: wind 20, 30 and 35 kn, waves
 * 2.5, 4 and 4 m. The warning for gusts, 25 kn, comes before the danger limit of the wind.
 */
const usual: WeatherLimits = { ...WEATHER_THRESHOLDS, maxWindKts: 35, maxWaveM: 4 };

test.each<{ set: LimitName; to: number; gives: Partial<WeatherLimits> }>([
  { set: 'windSpeedWarn', to: 33, gives: { windSpeedWarn: 30 } },
  { set: 'windSpeedDanger', to: 40, gives: { windSpeedDanger: 35 } },
  { set: 'windSpeedDanger', to: 22, gives: { windSpeedDanger: 22, windGustWarn: 22, windSpeedWarn: 20 } },
  {
    set: 'maxWindKts',
    to: 5,
    gives: { maxWindKts: 15, windSpeedDanger: 15, windGustWarn: 15, windSpeedWarn: 15 }, // 15 is its minimum
  },
  { set: 'maxWaveM', to: 2, gives: { maxWaveM: 2, waveHeightDanger: 2, waveHeightWarn: 2 } },
  { set: 'maxWindKts', to: 60, gives: { maxWindKts: 50, windSpeedDanger: 30 } }, // 50 is its maximum
])('setting $set to $to gives $gives, so that warning ≤ danger ≤ routing', ({ set, to, gives }) => {
  const limits = withLimit(usual, set, to);
  expect(limits).toEqual({ ...usual, ...gives });
  expect(isInOrder(limits)).toBe(true);
});

test('stored limits in the wrong order are detected, and corrected by the next change', () => {
  const stored = { ...usual, windSpeedDanger: 45 }; // above the routing limit, 35
  expect(isInOrder(stored)).toBe(false);
  expect(withLimit(stored, 'windSpeedDanger', 44)).toEqual({ ...usual, windSpeedDanger: 35 });
});
