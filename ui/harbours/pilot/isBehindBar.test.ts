import { expect, test } from 'vitest';
import { isBehindBar } from './isBehindBar';

test.each([
  { place: 'Empuriabrava', at: { lat: 42.243, lng: 3.133 }, isBehind: true },
  { place: 'Roses, two miles away in the same bay', at: { lat: 42.252, lng: 3.177 }, isBehind: false },
  { place: 'Charleston, up the river from Coos Bay’s bar', at: { lat: 43.344, lng: -124.32 }, isBehind: true },
])('$place: behind a bar is $isBehind', ({ at, isBehind }) => {
  expect(isBehindBar(at)).toBe(isBehind);
}); // biome-ignore format: a table
