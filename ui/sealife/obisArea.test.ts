/*
 * Checks that an area becomes closed rings of "longitude latitude" within ±180°, whatever
 * longitudes it comes with.
 */
import { expect, test } from 'vitest';
import { obisGeometries } from './obisArea';

// The area from 175 to 190 is cut at 180, and its rest ends at 190 − 360 = −170.
test.each([
  { why: 'Biscay', west: -10, east: -1, rings: ['-10 43,-1 43,-1 48,-10 48,-10 43'] },
  {
    why: 'an area across 180°',
    west: 175,
    east: 190,
    rings: ['175 43,180 43,180 48,175 48,175 43', '-180 43,-170 43,-170 48,-180 48,-180 43'],
  },
  { why: 'the Earth', west: -250, east: 250, rings: ['-180 43,180 43,180 48,-180 48,-180 43'] },
])('the polygons in a request to OBIS, the database of marine species, for $why', ({ west, east, rings }) =>
  expect(obisGeometries({ south: 43, north: 48, west, east })).toEqual(
    rings.map((ring) => `POLYGON((${ring}))`),
  ),
);
