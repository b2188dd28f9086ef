/*
 * Checks which AIS target `compareWithAis` gives to each bearing from the camera. Each row places
 * ships around a fixed boat by bearing and distance, so its numbers can be held directly against
 * the limits for direction and range. The results are compared by position in the list, with null
 * for a bearing without a target.
 */
import { expect, test } from 'vitest';
import { destinationPointNm } from '../../../common/sphere';
import { compareWithAis } from './compareWithAis';

const BOAT = { lat: 48, lng: -5 };
const NOW = 1_000_000;

/** A ship at rest that reported its position a minute ago. */
function ship(name: string, bearing: number, distanceNm: number) {
  const [lat, lng] = destinationPointNm(BOAT.lat, BOAT.lng, bearing, distanceNm);
  const movement = { cog: null, sog: 0, heading: null, vesselType: 0, state: null, timestamp: NOW - 60_000 };
  return { mmsi: bearing, name, lat, lng, ...movement };
}

// At 0.2 NM a position error of 0.1 NM adds about 27° to the 8° allowed, so a ship at 70° still
// fits a sighting at 42°. Such a rough match ranks last, which is why A at 44° beats the nearer
// ship at 62°. With sightings at 40° and 44°, the second is closer to 45° and takes A, as a target
// is given out once.
test.each([
  { which: 'the AIS target in its direction', seen: [42], ships: [ship('A', 45, 3)], names: ['A'] },
  { which: 'a target in its direction, across north', seen: [356], ships: [ship('A', 2, 3)], names: ['A'] },
  { which: 'no target in another direction', seen: [42], ships: [ship('A', 60, 3)], names: [null] },
  { which: 'no target beyond 10 NM', seen: [42], ships: [ship('A', 42, 10.5)], names: [null] },
  {
    which: 'a target so near that its bearing is uncertain',
    seen: [42],
    ships: [ship('A', 70, 0.2)],
    names: ['A'],
  },
  {
    which: 'the nearest target',
    seen: [42],
    ships: [ship('Far', 42, 8), ship('Near', 46, 1)],
    names: ['Near'],
  },
  { which: 'the target that is near enough for its size in the image', seen: [42], farthestNm: 0.5, ships: [ship('Far', 42, 8), ship('Near', 46, 0.6)], names: ['Near'] }, // biome-ignore format: a row
  { which: 'no target that is too far off for its size in the image', seen: [42], farthestNm: 0.5, ships: [ship('Far', 42, 8)], names: [null] }, // biome-ignore format: a row
  { which: 'the target in its direction, not a nearer one beside it', seen: [42], ships: [ship('Near', 62, 0.25), ship('A', 44, 1.5)], names: ['A'] }, // biome-ignore format: a row
  {
    which: 'a target only if no other ship in sight matches it better',
    seen: [40, 44],
    ships: [ship('A', 45, 3)],
    names: [null, 'A'],
  },
])('a ship that the camera sees matches $which', ({ seen, farthestNm = null, ships, names }) => {
  const bearings = seen.map((bearing) => ({ bearing, farthestNm }));
  const matches = compareWithAis(bearings, BOAT, ships, NOW);
  expect(matches.map((match) => match?.target.name ?? null)).toEqual(names);
});
