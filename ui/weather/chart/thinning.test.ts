import { expect, test } from 'vitest';
import { thinned } from './thinning';

const symbol = { width: 50, height: 50 };
const row = (...lngs: number[]) => lngs.map((lng) => ({ lat: 0, lng }));

test('symbols keep their room, stay when the chart moves, and fill a gap where a place is on land', () => {
  // At zoom 6 half a degree is 23 pixels: there is room for every second place.
  expect(thinned(row(0, 0.5, 1, 1.5, 2, 2.5), 0.5, 6, symbol)).toEqual(row(0, 1, 2));
  expect(thinned(row(0.5, 1, 1.5, 2, 2.5), 0.5, 6, symbol)).toEqual(row(1, 2));
  expect(thinned(row(0, 0.5, 1.5, 2.5), 0.5, 6, symbol)).toEqual(row(0, 1.5, 2.5));
  expect(thinned(row(0, 0.5, 1), 0.5, 8, symbol)).toEqual(row(0, 0.5, 1));
});
