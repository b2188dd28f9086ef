/*
 * Checks the choice of region at two clear places, in one remote delta and at two places where the
 * answer has to stay open.
 */
import { expect, test } from 'vitest';
import { buoyageRegionsAt } from './buoyageRegion';

test.each([
  { where: 'off Brest', lat: 48.3, lng: -4.8, regions: 'A' },
  { where: 'off Miami', lat: 25.8, lng: -80.1, regions: 'B' },
  { where: 'in the Mississippi delta, far from a port of entry', lat: 29, lng: -89.3, regions: 'B' },
  {
    where: 'off Shanghai, whose nearest port of entry is in South Korea',
    lat: 31.2,
    lng: 122,
    regions: 'AB',
  },
  { where: 'off Taiwan, whose region the table lacks', lat: 22.6, lng: 120.2, regions: 'AB' },
])('$where the buoyage region is $regions', ({ lat, lng, regions }) => {
  // An open answer lists A before B, which joins to `AB`.
  expect(buoyageRegionsAt({ lat, lng }).join('')).toBe(regions);
});
