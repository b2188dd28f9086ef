/*
 * Checks the order of harbours against the real lists of countries, places, towns, capes and
 * islands, where many names occur more than once. The first table covers names shared by a harbour
 * and a country, cape or island, the second towns of the same name in different regions. Both look
 * only at the first entry.
 */
import { expect, test } from 'vitest';
import { searchByName } from '../../core/searchByName';
import { findCountries } from '../../countries/findCountries';
import { findCapesAndIslands } from '../../harbours/findCapesAndIslands';
import { findPlaces } from '../../harbours/findPlaces';
import { loadTowns } from '../../harbours/findTowns';
import { harboursFirst } from './harboursFirst';

const findTowns = await loadTowns();
const entries = [...findCountries(), ...findPlaces(), ...findTowns(), ...findCapesAndIslands()];
const BARBATE = { lat: 36.18, lng: -5.93 };
const STUDLAND = { lat: 50.6, lng: -2 };

test.each([
  { typed: 'Gibraltar', near: BARBATE, first: 'Gibraltar' }, // also a country
  { typed: 'Monaco', near: BARBATE, first: 'Monaco' },
  { typed: 'Malte', near: BARBATE, first: 'Valletta' }, // a country without a harbour of its name
  { typed: 'Bermuda', near: BARBATE, first: "St George's" },
  { typed: 'Portland', near: STUDLAND, first: 'Portland Harbour' }, // not the cape
  { typed: 'Nantucket', near: { lat: 41.5, lng: -70.5 }, first: 'Nantucket' }, // not the island
])('the next harbour "$typed" is $first, and can be added to the route', ({ typed, near, first }) => {
  // The limit of 24 equals what the search field fetches for a harbour, three times its eight
  // results.
  const [harbour] = harboursFirst(searchByName(entries, typed, 24, near), typed);
  // The function is required too, because an entry of the right name without `addToRoute` couldn't
  // extend the route.
  expect(harbour).toMatchObject({ name: first, addToRoute: expect.any(Function) });
});

test.each([
  { typed: 'Newport', after: 'New York', end: { lat: 40.7, lng: -74 }, where: 'Rhode Island' }, // the town in Delaware is nearer
  { typed: 'Georgetown', after: 'Bridgetown', end: { lat: 13.1, lng: -59.6 }, where: 'Guyana' },
  { typed: 'Kingston', after: 'Seattle', end: { lat: 47.6, lng: -122.4 }, where: 'Washington' }, // not far Jamaica
  { typed: 'Lund', after: 'Nanaimo', end: { lat: 49.2, lng: -123.9 }, where: 'Canada' },
])('after $after the next harbour "$typed" is the one in $where', ({ typed, end, where }) => {
  // Here the search is also told that it is for a route, with `end` as the point to continue from.
  const [harbour] = harboursFirst(searchByName(entries, typed, 24, end, { isForRoute: true }), typed);
  expect(harbour?.about()).toContain(where);
});
