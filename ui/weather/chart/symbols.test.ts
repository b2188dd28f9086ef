import { expect, test } from 'vitest';
import type { DailyMarine } from '../../core/net/forecastPoint';
import { windFromArrow } from '../wind';
import { swellDecompositionIcon, waveArrowIcon, windArrowIcon } from './symbols';

test('the arrows of a south-westerly and its waves fly towards the north-east', () => {
  const sea = { waveHeight: 2, waveDirection: 225, swellHeight: 2, swellDirection: 225 } as DailyMarine;
  const symbols = [windArrowIcon(20, 225, 32), waveArrowIcon(sea, 64), swellDecompositionIcon(sea)];
  const towards = symbols.map((symbol) => Number(/rotate\((\d+)/.exec(symbol?.html ?? '')?.[1]) % 360);
  expect(towards).toEqual([45, 45, 45]); // all are drawn with their head up
  expect(windFromArrow(225)).toBe('↗');
});
