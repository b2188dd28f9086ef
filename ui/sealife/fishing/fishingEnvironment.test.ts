import { expect, test, vi } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { recordedNear } from './fishingEnvironment';

const BREST = { lat: 48, lng: -5 };
const AZORES = { lat: 38, lng: -28 };
const TAHITI = { lat: -17.5, lng: -150 };
const FIJI = { lat: -18, lng: 178 };

/** Sea bass were seen off Brest by many, once off Fiji, and no other species anywhere. */
const SEEN = [...Array.from({ length: 300 }, () => BREST), FIJI];

function answer(address: string) {
  const asked = new URL(address, 'http://localhost').searchParams;
  const corners = asked.get('geometry')?.match(/-?[\d.]+ -?[\d.]+/g) ?? [];
  const [[west, south] = [], , [east, north] = []] = corners.map((corner) => corner.split(' ').map(Number));
  const isIn = (value: number, from = 0, to = 0) => value > from && value < to;
  const seen = SEEN.filter(({ lat, lng }) => isIn(lat, south, north) && isIn(lng, west, east));
  const told = asked.get('taxonid') === '126975' ? seen.slice(0, Number(asked.get('size'))) : [];
  return Response.json({
    results: told.map(({ lat, lng }) => ({ decimalLatitude: lat, decimalLongitude: lng })),
  });
}

test.each<{ why: string; places: LatLng[]; seabass: boolean[] }>([
  { why: 'where it was seen', places: [BREST], seabass: [true] },
  { why: 'where it wasn’t', places: [AZORES], seabass: [false] },
  { why: 'a wide zone with many records at one end', places: [BREST, AZORES], seabass: [true, false] },
  {
    why: 'a zone across 180°',
    places: [FIJI, { ...TAHITI, lng: 210 }],
    seabass: [true, false],
  },
  {
    why: 'an ocean where many records hide a single one',
    places: [BREST, AZORES, { ...FIJI, lng: -182 }],
    seabass: [true, false, true],
  },
])('$why: sea bass recorded: $seabass', async ({ places, seabass }) => {
  vi.stubGlobal('fetch', async (address: string) => answer(address));
  const recorded = await recordedNear(places, new AbortController().signal);
  expect(recorded.map((near) => near.get('seabass'))).toEqual(seabass);
  expect(recorded.map((near) => near.get('tuna'))).toEqual(places.map(() => false));
});
