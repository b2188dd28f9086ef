/*
 * Checks where `buildLegWeatherSummary` ends its groups of legs, without weather, for routes with
 * and without named waypoints.
 */
import { expect, test } from 'vitest';
import type { Passage } from '../routing/passage/simulatePassage';
import { buildLegWeatherSummary } from './legWeather';

// With 15 legs and a name at 4, the sections have 4 and 11 legs. Groups of up to 3 give ends at 2
// and 4, then at 7, 10, 13 and 15: six groups, the most allowed.
test.each([
  { why: 'without names', legs: 7, named: [], ends: [2, 4, 6, 7] },
  { why: 'with a harbour on the way', legs: 15, named: [4], ends: [2, 4, 7, 10, 13, 15] },
  { why: 'with three harbours near its start', legs: 20, named: [1, 2, 3], ends: [1, 2, 3, 9, 15, 20] },
  { why: 'with a name for each waypoint', legs: 13, named: [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12], ends: [3, 6, 9, 12, 13] }, // biome-ignore format: a row
  { why: 'of which the boat has sailed two legs', legs: 14, firstLeg: 2, named: [1, 9], ends: [3, 6, 7, 10, 13, 14] }, // biome-ignore format: a row
])(
  'the weather on a route $why is told by groups of legs that end at $ends',
  ({ legs, firstLeg = 0, named, ends }) => {
    const waypoints = Array.from({ length: firstLeg + legs + 1 }, (_, i) => ({
      lat: 47,
      lng: -i,
      ...(named.includes(i) && { name: `Harbour ${i}` }),
    }));
    // Points are numbered from the first leg ahead, `named` from the route's start: with
    // `firstLeg` 2, harbour 9 is end 7.
    const points = waypoints.slice(firstLeg).map((place, i) => ({ ...place, name: `${i}` }));
    const passage = { firstLeg, legs: Array.from({ length: legs }, () => ({ distanceNm: 5 })) };
    const groups = buildLegWeatherSummary(points, waypoints, passage as unknown as Passage, []);
    expect(groups.map(({ to }) => Number(to))).toEqual(ends);
  },
);
