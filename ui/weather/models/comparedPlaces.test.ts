/*
 * Checks that sample views give nine distinct places strictly inside them, although rounding to
 * the grid could merge places or push them outside.
 */
import { expect, test } from 'vitest';
import { comparedPlaces } from './comparedPlaces';

// At zoom 5 the step is 4 degrees, so latitudes 35, 45 and 55 become 36, 44 and 56.
test.each([
  { why: 'over an ocean', view: { south: 30, north: 60, west: -40, east: -10 }, zoom: 5 },
  { why: 'beyond 180 degrees', view: { south: -50, north: -30, west: 170, east: 200 }, zoom: 5 },
  { why: 'of a small area', view: { south: 47, north: 47.6, west: -4, east: -3 }, zoom: 10 },
])('a view $why has nine different places', ({ view, zoom }) => {
  const places = comparedPlaces(view, zoom);
  expect(new Set(places.map(({ lat, lng }) => `${lat} ${lng}`)).size).toBe(9);
  for (const { lat, lng } of places) {
    expect(lat > view.south && lat < view.north).toBe(true);
    expect(lng > view.west && lng < view.east).toBe(true);
  }
});
