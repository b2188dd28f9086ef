import { expect, test } from 'vitest';
import { depthColor, type PressureSample, pressureTrendSymbol, windColor, withPressure } from './scales';

const RED = '#ef4444';
const ORANGE = '#f97316';

test.each([
  ['4 kn of wind', windColor(4), '#4ade80'],
  ['34 kn of wind', windColor(34), RED],
  ['unknown wind', windColor(null), '#94a3b8'],
  ['a depth just below the draft', depthColor(1.4, 1.5), RED],
  ['a depth equal to the draft', depthColor(1.5, 1.5), ORANGE],
  ['a depth of three times the draft', depthColor(4.5, 1.5), '#22d3ee'],
])('the colour for %s', (_, colour, expected) => expect(colour).toBe(expected));

// `early` and `later` are a minute and the symbol that is shown then: an arrow after a change of 1 hPa, else "●" after an hour.
test.each([
  { which: 'falling', hpaPerHour: -2, early: [20, ''], later: [180, '▼'] },
  { which: 'rising', hpaPerHour: 2, early: [45, '▲'], later: [180, '▲'] },
  { which: 'steady', hpaPerHour: 0, early: [59, ''], later: [61, '●'] },
])('the trend of a $which but noisy barometer becomes $later.1', ({ hpaPerHour, early, later }) => {
  let history: readonly PressureSample[] = [];
  const trends = new Map<unknown, string>();
  for (let second = 0; second <= 5 * 3600; second++) {
    const pascal = 101_300 + (hpaPerHour * 100 * second) / 3600 + (second % 2 ? 8 : -8);
    const now = second * 1000;
    history = withPressure(history, pascal, now);
    trends.set(second / 60, pressureTrendSymbol(pascal, history, now).symbol);
  }
  expect([early[0], trends.get(early[0])]).toEqual(early);
  expect([later[0], trends.get(later[0])]).toEqual(later);
  expect(history.length).toBeLessThanOrEqual(31); // one every six minutes for three hours
});
