import { expect, test } from 'vitest';
import { destinationPointNm } from '../../../common/sphere';
import { compareWithAis } from './compareWithAis';

const BOAT = { lat: 48, lng: -5 };
const NOW = 1_000_000;

/** A ship at rest that told its place a minute ago. */
function ship(name: string, bearing: number, distanceNm: number) {
  const [lat, lng] = destinationPointNm(BOAT.lat, BOAT.lng, bearing, distanceNm);
  const movement = { cog: null, sog: 0, heading: null, vesselType: 0, state: null, timestamp: NOW - 60_000 };
  return { mmsi: bearing, name, lat, lng, ...movement };
}

test.each([
  { why: 'in its direction', seen: [42], ships: [ship('A', 45, 3)], names: ['A'] },
  { why: 'across north', seen: [356], ships: [ship('A', 2, 3)], names: ['A'] },
  { why: 'elsewhere', seen: [42], ships: [ship('A', 60, 3)], names: [null] },
  { why: 'too far off', seen: [42], ships: [ship('A', 42, 10.5)], names: [null] },
  { why: 'so near that its place is rough', seen: [42], ships: [ship('A', 70, 0.2)], names: ['A'] },
  { why: 'nearer', seen: [42], ships: [ship('Far', 42, 8), ship('Near', 46, 1)], names: ['Near'] },
  { why: 'not so far that it would look smaller', seen: [42], farthestNm: 0.5, ships: [ship('Far', 42, 8), ship('Near', 46, 0.6)], names: ['Near'] }, // biome-ignore format: a row
  { why: 'missing where only a far one tells of itself', seen: [42], farthestNm: 0.5, ships: [ship('Far', 42, 8)], names: [null] }, // biome-ignore format: a row
  { why: 'just there, not a nearer one beside it', seen: [42], ships: [ship('Near', 62, 0.25), ship('A', 44, 1.5)], names: ['A'] }, // biome-ignore format: a row
  { why: 'only once', seen: [40, 44], ships: [ship('A', 45, 3)], names: [null, 'A'] },
])(
  'a ship that the camera sees is the one with a transponder $why',
  ({ seen, farthestNm = null, ships, names }) => {
    const turned = seen.map((bearing) => ({ bearing, farthestNm }));
    const matches = compareWithAis(turned, BOAT, ships, NOW);
    expect(matches.map((match) => match?.target.name ?? null)).toEqual(names);
  },
);
