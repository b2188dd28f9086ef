/*
 * Builds indexes from made-up places and asks each for what is in a view at a given zoom and
 * limit. The tests cover which places stay out of clusters, which remain when there are too many,
 * how views across 180° are matched, and how overlapping areas are ordered.
 */
import { expect, test } from 'vitest';
import type { Place } from './place';
import { indexPlaces } from './placeIndex';

const placeAt = (lat: number, lng: number, more: Partial<Place> = {}): Place => ({
  id: `${lat} ${lng}`,
  name: '',
  kind: 'port',
  lat,
  lng,
  ...more,
});

const BISCAY = { south: 40, west: -10, north: 50, east: 0 };

test('a danger and the sailor’s own places are never part of a cluster', () => {
  // The 50 places span 0.049° of latitude, some 3 pixels at zoom 6 and far below the 44 of a
  // cluster, so they merge into one.
  const crowd = Array.from({ length: 50 }, (_, i) => placeAt(45 + i / 1000, -5));
  const rock = placeAt(45, -5, { id: 'rock', isDanger: true });
  const ownPlace = placeAt(45, -5, { id: 'mine', isOwn: true });
  const { places, clusters } = indexPlaces([...crowd, rock, ownPlace], true).inView(BISCAY, 6, 100);
  // The sailor's own place weighs 2e6 and the danger 1e6, so this order doesn't depend on the one
  // they were given in.
  expect(places).toEqual([ownPlace, rock]);
  expect(clusters.map(({ count }) => count)).toEqual([50]);
});

test('too many places are thinned out evenly over the view, but important ones and the sailor’s own stay', () => {
  const grid = Array.from({ length: 900 }, (_, i) =>
    placeAt(40 + Math.floor(i / 30) / 3, -10 + (i % 30) / 3),
  );
  const lights = [placeAt(49, -1, { rank: 2 }), placeAt(41, -9, { rank: 2 })];
  const ownPlaces = Array.from({ length: 5 }, (_, i) => placeAt(45, -5 + i / 10, { isOwn: true }));
  const index = indexPlaces([...grid, ...lights, ...ownPlaces], false);
  const { places, leftOut } = index.inView(BISCAY, 6, 100);
  expect([places.length, leftOut]).toEqual([100, 807]); // of 907 places
  expect(places).toEqual(expect.arrayContaining([...lights, ...ownPlaces]));
  // 14 of the grid's 30 rows lie north of 45°, so an even choice leaves about 44 places there, one
  // light included.
  const inNorth = places.filter(({ lat }) => lat > 45).length;
  expect(inNorth).toBeGreaterThan(35);
  expect(inNorth).toBeLessThan(65);
  expect(index.inView(BISCAY, 6, 3).places).toHaveLength(5); // all of the sailor's own, although they exceed the limit
});

const overDateLine: Place['area'] = [
  [
    [-1, 179],
    [-1, -179],
    [-5, -179],
    [-5, 179],
  ],
];

test.each([
  { where: 'west of 180°', view: { south: -2, west: 178, north: 0, east: 179.5 }, ids: ['area'] },
  { where: 'beyond 180°', view: { south: -2, west: 180, north: 2, east: 182 }, ids: ['area', 'port'] },
  { where: 'beyond -180°', view: { south: -2, west: -181.5, north: 0, east: -180.5 }, ids: ['area'] },
  { where: 'round the world', view: { south: -80, west: -400, north: 80, east: 400 }, ids: ['area', 'port'] },
  { where: 'elsewhere', view: { south: -2, west: 0, north: 2, east: 10 }, ids: [] },
])('a view $where has the places and areas that overlap it', ({ view, ids }) => {
  // Its position at 4.9° S is outside the views that begin at 2° S, so there only its box, from
  // 179° to 181°, can bring it in.
  const area = placeAt(-4.9, 179.1, { id: 'area', area: overDateLine });
  const port = placeAt(1, -178.5, { id: 'port' });
  const { places } = indexPlaces([port, area], true).inView(view, 8, 100);
  expect(places.map(({ id }) => id).sort()).toEqual(ids);
});

test('an area comes before the larger one around it, and is found by each of its parts', () => {
  const square = (lat: number, lng: number, side: number): [number, number][] => [
    [lat, lng],
    [lat + side, lng],
    [lat + side, lng + side],
    [lat, lng + side],
  ];
  const wide = placeAt(41, -9, { id: 'wide', area: [square(41, -9, 8)] });
  // The box spans both parts, 15.1° by 0.1°, so its size is about 1.5 against 64 for `wide`, and
  // `inner` comes first.
  const inner = placeAt(45, -5, { id: 'inner', area: [square(45, -5, 0.1), square(60, -5, 0.1)] });
  const index = indexPlaces([wide, inner], false);
  expect(index.inView(BISCAY, 8, 100).places.map(({ id }) => id)).toEqual(['inner', 'wide']);
  expect(index.inView({ ...BISCAY, south: 59, north: 61 }, 8, 100).places).toEqual([inner]);
});
