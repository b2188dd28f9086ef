import { expect, test } from 'vitest';
import { distanceToSegmentNm, nearbySeaSeekPOIs, nearbySeaSeekPOIsOfTypes } from './nearbyPois';
import { currentPoiId, SEASEEK_POIS } from './seaSeekPois';

test('places off Brest are sorted by distance, and can be filtered by type', () => {
  const near = nearbySeaSeekPOIs(48.28, -4.59, 12, 10).map(({ poi }) => poi.name);
  expect(near.slice(0, 2)).toEqual(['Camaret', 'Morgat']);
  expect(near).toContain('Brest');
  const [port] = nearbySeaSeekPOIsOfTypes(48.28, -4.59, 12, ['port'], 10);
  expect(port).toMatchObject({ poi: { name: 'Brest' }, distanceNm: 7.2 });
});

test.each([
  ['ile-maurice-mauritius-mahe', 'Port Victoria'],
  ['antilles-west-indies-aruba', 'Oranjestad'],
  ['us-east-coast-freeport-grand-bahama', 'Freeport'],
  ['iroise-brest', 'Brest'],
])('the harbour that a saved route knows as %s is %s', (id, name) =>
  expect(SEASEEK_POIS.find((poi) => poi.id === currentPoiId(id))?.name).toBe(name),
);

test('far north, a port due east is found', () => {
  // Tromsø lies at 69.65° N, where a degree of longitude has 21 miles.
  expect(nearbySeaSeekPOIs(69.65, 16.2, 60, 50).map(({ poi }) => poi.name)).toContain('Tromsø');
});

test.each([
  ['a place north of a leg that runs east', [60, 5], [59, 0], [59, 10], 60],
  ['a place beyond the end', [50, -3], [50, -5], [50, -4], 38.6],
  ['a leg without length', [0, 1], [0, 0], [0, 0], 60],
  ['a leg across 180°', [-17, 180], [-18, 179], [-18, -179], 60],
  // If a degree of longitude counted as much as one of latitude, the nearest point would lie 13 miles farther along the leg.
  ['a slanting leg in the north', [60, 1], [60, 0], [61, 2], 21.2],
] as const)('the distance to a leg: %s', (_, position, from, to, nm) => {
  const latLng = ([lat, lng]: readonly [number, number]) => ({ lat, lng });
  expect(distanceToSegmentNm(latLng(position), latLng(from), latLng(to))).toBeCloseTo(nm, 0);
});
