/*
 * Checks that ways and drawn legs deal with OpenStreetMap's dangers on real land data. The setup
 * loads the land and adds a handful of made-up walls and rocks, which all cases then share. Each
 * table case finds its way twice, round land alone and round the dangers too, and compares the
 * lengths and the names of dangers left on the way. The last test checks single legs directly,
 * without searching for a way.
 */
import { beforeAll, expect, test } from 'vitest';
import type { LatLng } from '../sphere';
import { closedStretches } from './closedStretches';
import { addOsmDangers } from './osmDangers';
import { squareAround, wallAlong } from './outlines';
import { readLand } from './readLand';
import { waysRoundDangers } from './waysRoundDangers';
import { waysRoundLand } from './waysRoundLand';

type Place = [lat: number, lng: number];
const positionOf = ([lat, lng]: Place): LatLng => ({ lat, lng });
const breakwater = (name: string, ...line: Place[]) => ({
  name,
  kind: 'breakwater' as const,
  outline: wallAlong(line.map(positionOf)),
});

beforeAll(() => {
  readLand();
  addOsmDangers([
    breakwater('in the Channel', [50.2, -1.7], [50.2, -1.4]),
    { name: 'off Biscay', kind: 'rocks', outline: squareAround({ lat: 46, lng: -5.8 }, 0.027) },
    breakwater('across the Strait', [35.9, -5.48], [36.02, -5.61]),
    breakwater('off Málaga', [36.6, -4.5], [36.6, -4.35]),
    { name: 'off the Azores', kind: 'rocks', outline: squareAround({ lat: 46.3, lng: -20.5 }, 0.027) },
    // So near to the wall across the Strait that a way round both is first searched for at once.
    { name: 'off Estepona', kind: 'rocks', outline: squareAround({ lat: 36.268, lng: -5.02 }, 0.1) },
    breakwater('of 54 miles', [44.55, -12], [45.45, -12]),
  ]);
});

// `longerNm` is the allowance over the way round land alone. The wall of 54 miles spans 0.9° of
// latitude and is met in its middle, so going round adds about 40 miles, more than the 25 that a
// detour may add. The old way therefore stays, hardly longer, and the wall is named.
test.each([
  {
    way: 'Cowes to Cherbourg',
    ends: [
      [50.7667, -1.3],
      [49.6461, -1.6206],
    ],
    longerNm: 2,
    named: [],
  },
  {
    way: 'a leg over the rock',
    ends: [
      [46.5, -5.8],
      [45.5, -5.8],
    ],
    longerNm: 0.2,
    named: [],
  },
  {
    way: 'a leg over a rock in the open ocean, which begins at the edge of a square degree',
    ends: [
      [47, -20.5],
      [45.6, -20.5],
    ],
    longerNm: 0.2,
    named: [],
  },
  {
    way: 'Cádiz to Málaga',
    ends: [
      [36.53, -6.29],
      [36.71, -4.41],
    ],
    longerNm: 7,
    named: ['across the Strait'],
  },
  {
    way: 'a leg over a breakwater that takes over 25 miles to go round',
    ends: [
      [45, -12.2],
      [45, -11.8],
    ],
    longerNm: 0.1,
    named: ['of 54 miles'],
  },
] satisfies { way: string; ends: [Place, Place]; longerNm: number; named: string[] }[])(
  '$way leads round OpenStreetMap’s dangers, and names those that bar the only way: $named',
  ({ ends, longerNm, named }) => {
    const [from, to] = ends.map(positionOf) as [LatLng, LatLng];
    const [direct] = waysRoundLand(from, to);
    const [way] = waysRoundDangers(from, to);
    // An empty list means that the way touches no danger outside its harbours. A missing way gives
    // undefined and fails here too.
    expect(way?.dangers.map(({ name }) => name)).toEqual(named);
    expect(way?.distanceNm).toBeLessThan((direct?.distanceNm ?? 0) + longerNm);
  },
);

test('a leg that was drawn over a danger of OpenStreetMap names it, but not the breakwater of the harbour at its end', () => {
  const [north, south, atWall] = (
    [
      [50.4, -1.5],
      [50, -1.5],
      [50.201, -1.5],
    ] satisfies Place[]
  ).map(positionOf) as [LatLng, LatLng, LatLng];
  // The array must match in length, so exactly one stretch is expected.
  expect(closedStretches(north, south)).toMatchObject([
    { danger: { name: 'in the Channel', kind: 'breakwater' } },
  ]);
  // This leg starts 0.001° north of the wall, about 0.06 miles, and still crosses it.
  expect(closedStretches(atWall, south)).toEqual([]);
});
