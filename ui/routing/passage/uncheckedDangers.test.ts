import { expect, test } from 'vitest';
import { biscayPassage } from './biscayForTests';
import { simulatePassage } from './simulatePassage';
import { uncheckedDangers } from './uncheckedDangers';

test.each([
  {
    way: [
      [67.75, 12.6],
      [67.85, 13.1],
    ],
    why: 'the Moskstraumen has no station',
    unchecked:
      /^Fog, thunderstorms, most reefs, rocks, shoals, breakwaters and bridges, power lines, harbour bars, tidal streams,/,
  },
  {
    way: [
      [47.95, -4.98],
      [48.1, -4.98],
    ],
    why: 'its station is too far off',
    unchecked:
      /^Fog, thunderstorms, most reefs, rocks, shoals, breakwaters and bridges, power lines, harbour bars, tidal streams,/,
  },
  {
    way: [
      [47.9, -4.9],
      [48.1, -4.75],
      [50.5, -2.45],
    ],
    why: 'the Raz de Sein has one, the race off Portland has none',
    unchecked: /^Tidal streams are known only near [^.]*Raz de Sein[^.]*\. Elsewhere they are not checked/,
  },
])('tidal streams are named among the dangers that are not checked: $why', ({ way, unchecked }) => {
  const legs = [way.map(([lat = 0, lng = 0]) => ({ lat, lng }))];
  expect(uncheckedDangers(simulatePassage(biscayPassage(null, { legs })), 'en')).toMatch(unchecked);
});
