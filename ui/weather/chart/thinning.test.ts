import { expect, test } from 'vitest';
import { thinSymbols } from './thinning';

const symbol = { width: 50, height: 50 };
const row = (...lngs: number[]) => lngs.map((lng) => ({ lat: 0, lng }));

test('symbols hardly overlap, keep their places when the chart moves, and fill gaps along a coast', () => {
  // At zoom 6 half a degree is 23 pixels: there is room for every second place.
  expect(thinSymbols(row(0, 0.5, 1, 1.5, 2, 2.5), 0.5, 6, symbol)).toEqual(row(0, 1, 2));
  expect(thinSymbols(row(0.5, 1, 1.5, 2, 2.5), 0.5, 6, symbol)).toEqual(row(1, 2));
  expect(thinSymbols(row(0, 0.5, 1.5, 2.5), 0.5, 6, symbol)).toEqual(row(0, 1.5, 2.5));
  expect(thinSymbols(row(0, 0.5, 1), 0.5, 8, symbol)).toEqual(row(0, 0.5, 1));
});
