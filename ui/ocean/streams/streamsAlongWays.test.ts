/*
 * Checks that `stationsOn` picks stations by their nearness to places along the way, so that a
 * dense cluster adds only a few.
 */
import { expect, test } from 'vitest';
import { placesOn, stationsOn } from './streamsAlongWays';

test('many tidal stream stations around the departure do not crowd out one farther along the way', () => {
  const harbour = Array.from({ length: 100 }, (_, i) => ({
    lat: 40.6 + (i % 10) / 500,
    lng: -74 + i / 5000,
  }));
  const race = { lat: 41.23, lng: -72.06 };
  const beyond = { lat: 41.4, lng: -72.06 }; // too far from the way
  const places = placesOn([
    { lat: 40.55, lng: -74 },
    { lat: 41.2, lng: -72.1 },
    { lat: 41.25, lng: -72 },
  ]);
  const nearStations = stationsOn(places, [...harbour, beyond, race]);
  // The result follows the order of the places, so the station beside the last leg ends it.
  expect(nearStations.at(-1)).toBe(race);
  expect(nearStations.length).toBeLessThan(10);
});
