/*
 * Checks how `legibleLine` adjusts lines by day on a dark and a light chart, and under the night
 * filter. The chart's mode is state shared through `colourScales`, so it has to be switched back
 * after use.
 */
import { afterEach, expect, test } from 'vitest';
import { setHighContrastMap, setRedNight } from '../colourScales';
import { legibleLine } from './legibleLine';

afterEach(() => setRedNight(false));

test.each([
  { why: 'a clear line keeps its opacity', colour: '#f59e0b', opacity: 0.85, legible: 0.85 },
  { why: 'a faint line becomes more opaque', colour: '#f59e0b', opacity: 0.2, legible: 0.6 },
  { why: 'a faint dark line becomes fully opaque', colour: '#1d4ed8', opacity: 0.2, legible: 1 },
  { why: 'a dark casing round a line keeps its opacity', colour: '#0a1628', opacity: 0.5, legible: 0.5 },
])('by day $why', ({ colour, opacity, legible }) => {
  // One decimal tolerates less than 0.05, the step by which the opacity is raised.
  expect(legibleLine(colour, opacity).opacity).toBeCloseTo(legible, 1);
  expect(legibleLine(colour, opacity).colour).toBe(colour);
});

test('on a light chart a faint line becomes more opaque, too', () => {
  setHighContrastMap(true);
  expect(legibleLine('#1d4ed8', 0.2).opacity).toBeGreaterThan(0.6);
  expect(legibleLine('#1d4ed8', 0.9)).toEqual({ colour: '#1d4ed8', opacity: 0.9 });
  setHighContrastMap(false);
});

test('under the red filter of the night mode a blue line is as bright as an amber one', () => {
  setRedNight(true);
  // The blue weighs 97.7, so a white share of 96.3 / 157.3 makes it 179, 207, 252, which weighs
  // 194.15 after rounding.
  const [red = 0, green = 0, blue = 0] = legibleLine('#3b82f6', 1).colour.match(/\d+/g)?.map(Number) ?? [];
  expect(0.7 * red + 0.15 * green + 0.15 * blue).toBeCloseTo(194, 0); // as the filter weights them; amber has 197
  // White already exceeds the minimum, so nothing is mixed in.
  expect(legibleLine('#ffffff', 1).colour).toBe('rgb(255 255 255)');
});
