import { expect, test } from 'vitest';
import { depthColor, type PressureSample, pressureTrendSymbol, windColor, withPressure } from './scales';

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

test.each([
  { why: 'falls before a gale', hpaAnHour: -2, soon: [20, ''], later: [180, '▼'] },
  { why: 'rises', hpaAnHour: 2, soon: [45, '▲'], later: [180, '▲'] },
  { why: 'stands still', hpaAnHour: 0, soon: [59, ''], later: [61, '●'] },
])('a barometer that trembles and $why tells so', ({ hpaAnHour, soon, later }) => {
  let history: readonly PressureSample[] = [];
  const trends = new Map<unknown, string>();
  for (let second = 0; second <= 5 * 3600; second++) {
    const pascal = 101_300 + (hpaAnHour * 100 * second) / 3600 + (second % 2 ? 8 : -8);
    const now = second * 1000;
    history = withPressure(history, pascal, now);
    trends.set(second / 60, pressureTrendSymbol(pascal, history, now).symbol);
  }
  expect([soon[0], trends.get(soon[0])]).toEqual(soon);
  expect([later[0], trends.get(later[0])]).toEqual(later);
  expect(history.length).toBeLessThanOrEqual(31);
});
