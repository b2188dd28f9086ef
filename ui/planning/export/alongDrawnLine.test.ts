import { expect, test } from 'vitest';
import { alongDrawnLine, withNumbers } from './alongDrawnLine';

const FALMOUTH = { lat: 50.13, lng: -5.02, name: 'Falmouth' };
const HORTA = { lat: 38.53, lng: -28.62, name: 'Horta' };

test.each([
  // It parts from its great circle by 59 miles, each of twelve parts by about 59 / 12² = 0.4.
  { leg: 'Falmouth to Horta', route: [FALMOUTH, HORTA], between: 11 },
  {
    leg: 'a leg along the equator',
    route: [
      { lat: 0, lng: -30 },
      { lat: 0, lng: 10 },
    ],
    between: 0,
  },
  { leg: 'a day trip', route: [FALMOUTH, { lat: 50.35, lng: -4.15 }], between: 0 },
])('$leg leaves the program with $between points between', ({ route, between }) => {
  const exported = alongDrawnLine(route);
  expect([exported[0], exported.at(-1)]).toEqual([route[0], route.at(-1)]);
  expect(exported).toHaveLength(between + 2);
});

test('points between also lie on the drawn line across 180 degrees', () => {
  const [, ...rest] = alongDrawnLine([
    { lat: -35, lng: 174 },
    { lat: -17, lng: -150 },
  ]);
  for (const { lat, lng } of rest) expect((lng + 360 - 174) % 360).toBeCloseTo(((lat + 35) / 18) * 36, 5);
});

test('points between are numbered after the mark before them, and marks as on the chart', () => {
  const [start, ...rest] = [FALMOUTH, HORTA, FALMOUTH].map((mark, i) => ({ ...mark, number: String(i + 1) }));
  const numbers = withNumbers(alongDrawnLine([start ?? FALMOUTH, ...rest])).map(({ number }) => number);
  expect(numbers.slice(0, 3)).toEqual(['1', '1.1', '1.2']);
  expect(numbers.slice(11, 14)).toEqual(['1.11', '2', '2.1']);
  expect(numbers.at(-1)).toBe('3');
});
