import { beforeAll, expect, test } from 'vitest';
import { closedStretches } from '../../../common/land/closedStretches';
import { addOsmDangers } from '../../../common/land/osmDangers';
import { readLand } from '../../../common/land/readLand';
import { waysRoundDangers } from '../../../common/land/waysRoundDangers';
import type { LatLng } from '../../../common/sphere';
import { readOsmDangers } from './readOsmDangers';

beforeAll(readLand);

const AT_SEA = { lat: 46, lon: -5.8 };
const node = (tags: Record<string, string>, place = AT_SEA) => ({ type: 'node', id: 1, ...place, tags });
const line = (tags: Record<string, string>, ...places: [number, number][]) => ({
  type: 'way',
  id: 2,
  geometry: places.map(([lat, lon]) => ({ lat, lon })),
  tags,
});
const islet = (bounds: Record<string, number>) => ({ type: 'way', id: 3, bounds, tags: { place: 'islet' } });
const rock = (tags: Record<string, string>) => node({ 'seamark:type': 'rock', ...tags });
const POLE = node({ 'seamark:type': 'rock' }, { lat: 90, lon: 0 });
const MOLE = line({ man_made: 'breakwater' }, [46, -5.8], [46.003, -5.8]);

test.each([
  { what: 'a rock that dries', elements: [rock({ 'seamark:rock:water_level': 'covers' })], kinds: ['rocks'] },
  { what: 'a rock of unknown depth', elements: [rock({})], kinds: ['rocks'] },
  { what: 'a rock with 2.9 m', elements: [rock({ 'seamark:rock:depth': '2.9' })], kinds: ['rocks'] },
  { what: 'a rock with 3 m', elements: [rock({ 'seamark:rock:depth': '3' })], kinds: [] },
  { what: 'a deep rock', elements: [rock({ 'seamark:rock:water_level': 'submerged' })], kinds: [] },
  { what: 'a wreck of unknown depth', elements: [node({ 'seamark:type': 'wreck' })], kinds: [] },
  {
    what: 'a wreck that shows',
    elements: [node({ 'seamark:type': 'wreck', 'seamark:wreck:category': 'hull_showing' })],
    kinds: ['wreck'],
  },
  { what: 'a lighthouse at sea', elements: [node({ 'seamark:type': 'light_major' })], kinds: ['tower'] },
  {
    what: 'a lighthouse on land',
    elements: [node({ 'seamark:type': 'light_major' }, { lat: 48.5, lon: -4 })],
    kinds: [],
  },
  {
    what: 'a light on a mole',
    elements: [node({ 'seamark:type': 'light_minor' }), MOLE],
    kinds: ['breakwater'],
  },
  {
    what: 'a reef and a larger shoal',
    elements: [
      line({ natural: 'reef' }, [46, -5.8], [46.01, -5.8], [46.01, -5.79], [46, -5.8]),
      line({ natural: 'shoal' }, [46, -5.7], [46.05, -5.7], [46.05, -5.6], [46, -5.7]),
    ],
    kinds: ['sand', 'rocks'],
  },
  {
    what: 'an islet at sea by its bounds, one on land, and one as a point',
    elements: [
      islet({ minlat: 46, minlon: -5.8, maxlat: 46.001, maxlon: -5.798 }),
      islet({ minlat: 48.5, minlon: -4, maxlat: 48.501, maxlon: -3.998 }),
      node({ place: 'islet' }),
    ],
    kinds: ['rocks', 'rocks'],
  },
  {
    what: 'a training wall',
    elements: [line({ 'seamark:type': 'shoreline_construction' }, [46, -5.8], [46.003, -5.8])],
    kinds: ['breakwater'],
  },
  {
    what: 'a rock of a few metres drawn as an area',
    elements: [line({ natural: 'reef' }, [46, -5.8], [46.00001, -5.8], [46, -5.79999], [46, -5.8])],
    kinds: ['rocks'],
  },
  {
    what: 'a breakwater with a point twice, and one that leads back',
    elements: [
      line({ man_made: 'breakwater' }, [46, -5.8], [46, -5.8], [46.003, -5.8]),
      line({ man_made: 'breakwater' }, [46, -5.7], [46.003, -5.7], [46, -5.7], [46, -5.69]),
    ],
    kinds: ['breakwater', 'breakwater'],
  },
  {
    what: 'a place that isn’t on the earth, and one at a pole',
    elements: [
      line({ natural: 'reef' }, [46, -5.8], [1e7, -1e9]),
      rock({}),
      node({}, { lat: 46, lon: 1e7 }),
      POLE,
    ],
    kinds: ['rocks'],
  },
  {
    what: 'more jagged reefs than a search can take, and a rock',
    elements: [
      ...Array.from({ length: 6 }, (_, reef) =>
        line(
          { natural: 'reef' },
          ...Array.from({ length: 2000 }, (_, i): [number, number] => [46 + (i % 2) / 100, reef - i / 1e4]),
        ),
      ),
      rock({}),
    ],
    kinds: Array(6).fill('rocks'),
  },
  {
    what: 'a line longer than OpenStreetMap allows',
    elements: [
      line({ natural: 'reef' }, ...Array.from({ length: 2001 }, (_, i): [number, number] => [46, i / 2001])),
    ],
    kinds: [],
  },
])('dangers that OpenStreetMap gives for $what: $kinds', ({ elements, kinds }) => {
  const dangers = readOsmDangers(JSON.stringify({ elements }));
  expect(dangers.map(({ kind }) => kind)).toEqual(kinds);
  expect(
    dangers
      .flatMap(({ outline }) => outline)
      .every(({ lat, lng }) => Math.abs(lat) < 90 && Math.abs(lng) < 180),
  ).toBe(true);
});

/** A corner at sea that no other row is near, and the corners of a way as degrees from it. */
const at = (lat: number, lng: number, ...corners: [number, number][]) =>
  corners.map(([north, east]): [number, number] => [lat + north, ((lng + east + 540) % 360) - 180]);

// Each leg leads eastwards past the corner, 0.01° north of it.
test.each([
  {
    what: 'a mole drawn as an area 3 m wide',
    lat: 46,
    lng: -8,
    elements: [
      line({ man_made: 'breakwater' }, ...at(46, -8, [0, 0], [0.02, 0], [0.02, 4e-5], [0, 4e-5], [0, 0])),
    ],
  },
  {
    what: 'a rock with a beacon on it',
    lat: 46,
    lng: -10,
    elements: ['rock', 'beacon_isolated_danger'].map((type) =>
      node({ 'seamark:type': type }, { lat: 46.01, lon: -10 }),
    ),
  },
  {
    what: 'a reef across the date line',
    lat: -30,
    lng: 180,
    elements: [
      line({ natural: 'reef' }, ...at(-30, 180, [0, -0.01], [0.02, -0.01], [0.02, 0.01], [0, -0.01])),
    ],
  },
  {
    what: 'a mole across the date line',
    lat: -31,
    lng: 180,
    elements: [line({ man_made: 'breakwater' }, ...at(-31, 180, [0, -0.01], [0.02, 0.01]))],
  },
])('$what is closed, and ways lead round it', ({ lat, lng, elements }) => {
  addOsmDangers(readOsmDangers(JSON.stringify({ elements })));
  const [from, to] = [-0.1, 0.1].map((east) => ({ lat: lat + 0.01, lng: lng + east })) as [LatLng, LatLng];
  expect(closedStretches(from, to)).toHaveLength(1);
  expect(waysRoundDangers(from, to)).toMatchObject([{ points: { length: 3 }, dangers: [] }]);
});
