import { expect, test } from 'vitest';
import { obisGeometries } from './obisArea';

test.each([
  { why: 'Biscay', west: -10, east: -1, all: ['-10 43,-1 43,-1 48,-10 48,-10 43'] },
  {
    why: 'across 180°',
    west: 175,
    east: 190,
    all: ['175 43,180 43,180 48,175 48,175 43', '-180 43,-170 43,-170 48,-180 48,-180 43'],
  },
  { why: 'the Earth', west: -250, east: 250, all: ['-180 43,180 43,180 48,-180 48,-180 43'] },
])('$why', ({ west, east, all }) =>
  expect(obisGeometries({ south: 43, north: 48, west, east })).toEqual(
    all.map((ring) => `POLYGON((${ring}))`),
  ),
);
