/*
 * Tests `recordedNear` against a simulated OBIS that filters a fixed list of records by taxon,
 * area and size. The cases cover single places, wide zones and longitudes beyond 180°, where the
 * search has to split or fold its area.
 */
import { expect, test, vi } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { recordedNear } from './fishingEnvironment';

const BREST = { lat: 48, lng: -5 };
const AZORES = { lat: 38, lng: -28 };
const TAHITI = { lat: -17.5, lng: -150 };
const FIJI = { lat: -18, lng: 178 };

/** Records of sea bass: many off Brest, one off Fiji. No other species has any. */
const RECORDS = [...Array.from({ length: 300 }, () => BREST), FIJI];

/** Taxon id of the sea bass. */
const SEA_BASS = '126975';

/** Simulates OBIS, the database of marine life: returns the first records in the requested area. */
function respond(address: string) {
  const query = new URL(address, 'http://localhost').searchParams;
  const corners = query.get('geometry')?.match(/-?[\d.]+ -?[\d.]+/g) ?? [];
  // Each corner is longitude, then latitude. The ring must start in the south-west, so that its
  // third corner is the north-east one; from another start the ranges would be empty and no record
  // would match.
  const [[west, south] = [], , [east, north] = []] = corners.map((corner) => corner.split(' ').map(Number));
  const isIn = (value: number, from = 0, to = 0) => value > from && value < to;
  const recordsInArea = RECORDS.filter(({ lat, lng }) => isIn(lat, south, north) && isIn(lng, west, east));
  // Cutting at `size` matters in the wide cases: the 300 records off Brest fill a response of 100,
  // so the Azores stay undecided until they are searched again on their own.
  const returned = query.get('taxonid') === SEA_BASS ? recordsInArea.slice(0, Number(query.get('size'))) : [];
  return Response.json({
    results: returned.map(({ lat, lng }) => ({ decimalLatitude: lat, decimalLongitude: lng })),
  });
}

test.each<{ why: string; places: LatLng[]; seabass: boolean[] }>([
  { why: 'at a place with records', places: [BREST], seabass: [true] },
  { why: 'at a place without any', places: [AZORES], seabass: [false] },
  { why: 'in a wide zone with many records at one end', places: [BREST, AZORES], seabass: [true, false] },
  {
    why: 'in a zone across 180°',
    places: [FIJI, { ...TAHITI, lng: 210 }], // 210° is 150° W
    seabass: [true, false],
  },
  {
    why: 'in an ocean where many records crowd out a single one',
    places: [BREST, AZORES, { ...FIJI, lng: -182 }], // -182° is 178° E
    seabass: [true, false, true],
  },
])('sea bass recorded $why: $seabass', async ({ places, seabass }) => {
  vi.stubGlobal('fetch', async (address: string) => respond(address));
  const recorded = await recordedNear(places, new AbortController().signal);
  expect(recorded.map((near) => near.get('seabass'))).toEqual(seabass);
  // Tuna has no records, so each place must say `false`. An unknown answer would be missing from
  // the map and give undefined.
  expect(recorded.map((near) => near.get('tuna'))).toEqual(places.map(() => false));
});
