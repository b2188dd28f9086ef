import { expect, test } from 'vitest';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { isInOrder, type LimitName, type WeatherLimits, withLimit } from './limits';

const usual: WeatherLimits = { ...WEATHER_THRESHOLDS, maxWindKts: 35, maxWaveM: 4 };

test.each<{ set: LimitName; to: number; gives: Partial<WeatherLimits> }>([
  { set: 'windSpeedWarn', to: 33, gives: { windSpeedWarn: 30 } },
  { set: 'windSpeedDanger', to: 40, gives: { windSpeedDanger: 35 } },
  { set: 'windSpeedDanger', to: 22, gives: { windSpeedDanger: 22, windGustWarn: 22, windSpeedWarn: 20 } },
  {
    set: 'maxWindKts',
    to: 5,
    gives: { maxWindKts: 15, windSpeedDanger: 15, windGustWarn: 15, windSpeedWarn: 15 },
  },
  { set: 'maxWaveM', to: 2, gives: { maxWaveM: 2, waveHeightDanger: 2, waveHeightWarn: 2 } },
  { set: 'maxWindKts', to: 60, gives: { maxWindKts: 50, windSpeedDanger: 30 } },
])(
  '$set set to $to keeps the order: raising stops at the next, lowering takes along',
  ({ set, to, gives }) => {
    const limits = withLimit(usual, set, to);
    expect(limits).toEqual({ ...usual, ...gives });
    expect(isInOrder(limits)).toBe(true);
  },
);

test('limits stored out of order are told, and the next change of one puts them right', () => {
  const stored = { ...usual, windSpeedDanger: 45 };
  expect(isInOrder(stored)).toBe(false);
  expect(withLimit(stored, 'windSpeedDanger', 44)).toEqual({ ...usual, windSpeedDanger: 35 });
});
