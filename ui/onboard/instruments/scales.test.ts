import { expect, test } from 'vitest';
import { depthColor, pressureTrendSymbol, windColor, withPressure } from './scales';

const RED = '#ef4444';
const ORANGE = '#f97316';

test.each([
  [windColor(4), '#4ade80'],
  [windColor(34), RED],
  [windColor(null), '#94a3b8'],
  [depthColor(1.4, 1.5), RED],
  [depthColor(1.5, 1.5), ORANGE],
  [depthColor(4.5, 1.5), '#22d3ee'],
])('%s is %s', (colour, expected) => expect(colour).toBe(expected));

test('the barometer remembers what changed, and tells from its oldest reading where the pressure goes', () => {
  const readings = [101_300, 101_300.5, 101_302, null, 101_450];
  const history = readings.reduce<readonly number[]>(withPressure, []);
  expect(history).toEqual([101_300, 101_302, 101_450]);
  expect(pressureTrendSymbol(101_450, history).symbol).toBe('▲');
  expect(pressureTrendSymbol(101_250, history).symbol).toBe('●');
  expect(pressureTrendSymbol(101_450, [101_450]).symbol).toBe('');
});
