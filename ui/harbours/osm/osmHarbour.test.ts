/*
 * Checks how raw OpenStreetMap elements become harbours, how a harbour is named for a reader, and
 * which one-degree squares and query a view leads to. Elements go through the real `OsmHarbours`
 * schema, so validation and conversion are tested together. No request is sent.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { harboursQuery, squaresIn } from './harbourSquares';
import { harbourName, OsmHarbours, otherTags } from './osmHarbour';

const read = (...elements: object[]) => v.parse(OsmHarbours, { elements });

// Feet are rounded down to a tenth of a metre: 6'6" is 6.5 × 0.3048 = 1.98, which gives 1.9. In
// "2,5-4 m" the comma is a decimal sign and the smaller end counts, whereas "1,200" berths has a
// thousands separator.
test.each([
  [{ 'seamark:type': 'harbour', leisure: 'marina' }, { kind: 'marina' }],
  [{ 'seamark:type': 'anchorage', harbour: 'yes' }, { kind: 'anchorage' }],
  [{ harbour: 'yes' }, { kind: 'harbour' }],
  [{ name: 'Quay' }, { kind: 'other', name: 'Quay', depth: null, vhf: null, services: [] }],
  [{ depth: '3.5 m', maxdepth: '9' }, { depth: 3.5 }],
  [{ depth: 'deep' }, { depth: null }],
  [{ depth: "6'" }, { depth: 1.8 }],
  [{ depth: '10 ft' }, { depth: 3 }],
  [{ depth: '6\'6"' }, { depth: 1.9 }],
  [{ depth: '2 fathoms' }, { depth: null }],
  [{ depth: '2,5-4 m' }, { depth: 2.5 }],
  [{ maxdepth: '-1.5' }, { depth: null }],
  [{ capacity: '1,200' }, { capacity: 1200 }],
  [
    { capacity: '120 berths', 'contact:vhf': '9' },
    { capacity: 120, vhf: '9' },
  ],
  [
    { fuel: 'yes', crane: 'no', boat_lift: 'yes', wifi: 'yes', internet_access: 'yes' },
    { services: ['fuel', 'crane', 'wifi'] }, // a boat lift counts as a crane, internet access as wifi
  ],
])('the tags %j are read as %j', (tags, harbour) => {
  // Only the listed fields are compared, but arrays must match in full: exactly one harbour, and
  // services in the order of `SERVICE_TAGS`.
  expect(read({ type: 'node', id: 1, lat: 48, lon: -4, tags })).toMatchObject([harbour]);
});

// Port Vauban keeps its local name in French because it is already in Latin letters. Батуми isn't,
// so its English name is used.
test.each([
  [
    { name: 'Πειραιάς', 'name:en': 'Piraeus', 'name:fr': 'Le Pirée' },
    'fr',
    'Le Pirée',
    'Le Pirée (Πειραιάς)',
  ],
  [{ name: '横浜港', int_name: 'Yokohama' }, 'fr', 'Yokohama', 'Yokohama (横浜港)'],
  [{ name: 'Батуми', 'name:en': 'Batumi' }, 'fr', 'Batumi', 'Batumi (Батуми)'],
  [{ name: 'Port Vauban', 'name:en': 'Vauban Harbour' }, 'fr', 'Port Vauban', 'Port Vauban'],
  [{ name: 'Göteborg', int_name: 'Gothenburg' }, 'en', 'Gothenburg', 'Gothenburg (Göteborg)'],
  [{ name: 'Сочи' }, 'en', 'Сочи', 'Сочи'],
  [{}, 'en', '', ''],
] as const)(
  'from the tags %j, in the language %s, a harbour is named %j, and in full %j',
  (tags, language, readable, full) => {
    const [harbour] = read({ type: 'node', id: 1, lat: 48, lon: -4, tags });
    expect(harbour && harbourName(harbour, language)).toEqual({ readable, full });
  },
);

test('an area is placed at its centre, and an element without a position is dropped', () => {
  const [marina, ...others] = read(
    { type: 'way', id: 1, center: { lat: 48.1, lon: -4.2 }, tags: { leisure: 'marina', wheelchair: 'yes' } },
    { type: 'relation', id: 1 },
  );
  expect(marina).toMatchObject({ id: 'way/1', lat: 48.1, lng: -4.2 });
  expect(marina && otherTags(marina)).toEqual([['wheelchair', 'yes']]);
  // The relation has neither coordinates nor a centre, so no harbour is made from it.
  expect(others).toEqual([]);
});

// The north and east edges are exclusive: a view that ends at 48 doesn't fetch square 48.
// Longitude 180 is folded to -180. The last view covers 110 × 200 = 22,000 square degrees.
test.each([
  [{ south: 48.2, west: -4.9, north: 48.4, east: -4.3 }, ['48,-5']],
  [{ south: 47.9, west: -5.1, north: 48, east: -4.9 }, ['47,-6', '47,-5']],
  [{ south: -0.5, west: 179.5, north: -0.1, east: 180.5 }, ['-1,179', '-1,-180']],
  [{ south: -60, west: -20, north: 50, east: 180 }, []], // too large
])('for the view %j the squares %j are fetched', (view, squares) => {
  expect(squaresIn(view)).toEqual(squares);
});

test('the query covers a whole square, so that every view of a bay sends the same query', () => {
  // The corners are in Overpass order: south, west, north, east.
  expect(decodeURIComponent(harboursQuery('48,-5'))).toContain(
    'nwr["leisure"="marina"](48.00,-5.00,49.00,-4.00);',
  );
});
