import { afterEach, expect, test } from 'vitest';
import { setHighContrastMap, setRedNight } from '../colourScales';
import { legibleLine } from './legibleLine';

afterEach(() => setRedNight(false));

test.each([
  { why: 'a clear one stays', colour: '#f59e0b', opacity: 0.85, seen: 0.85 },
  { why: 'a faint one becomes denser', colour: '#f59e0b', opacity: 0.2, seen: 0.6 },
  { why: 'one that is dark itself is drawn in full', colour: '#1d4ed8', opacity: 0.2, seen: 1 },
  { why: 'a casing stays below its line', colour: '#0a1628', opacity: 0.5, seen: 0.5 },
])('by day $why', ({ colour, opacity, seen }) => {
  expect(legibleLine(colour, opacity).opacity).toBeCloseTo(seen, 1);
  expect(legibleLine(colour, opacity).colour).toBe(colour);
});

test('on a light chart a faint line becomes denser, too', () => {
  setHighContrastMap(true);
  expect(legibleLine('#1d4ed8', 0.2).opacity).toBeGreaterThan(0.6);
  expect(legibleLine('#1d4ed8', 0.9)).toEqual({ colour: '#1d4ed8', opacity: 0.9 });
  setHighContrastMap(false);
});

test('in the red night a blue line is as bright as an amber one', () => {
  setRedNight(true);
  const [red = 0, green = 0, blue = 0] = legibleLine('#3b82f6', 1).colour.match(/\d+/g)?.map(Number) ?? [];
  expect(0.7 * red + 0.15 * green + 0.15 * blue).toBeCloseTo(194, 0);
  expect(legibleLine('#ffffff', 1).colour).toBe('rgb(255 255 255)');
});
