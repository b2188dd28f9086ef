import { expect, test, vi } from 'vitest';
import type { LatLng } from '../../../common/sphere';
import { recordedNear } from './fishingEnvironment';

const BREST = { lat: 48, lng: -5 };
const AZORES = { lat: 38, lng: -28 };
const TAHITI = { lat: -17.5, lng: -150 };
const FIJI = { lat: -18, lng: 178 };

/** Sea bass were seen off Brest, and no other species anywhere. */
function answer(address: string) {
  const asked = new URL(address, 'http://localhost').searchParams;
  const corners = asked.get('geometry')?.match(/-?[\d.]+ -?[\d.]+/g) ?? [];
  const [[west, south] = [], , [east, north] = []] = corners.map((corner) => corner.split(' ').map(Number));
  const isIn = (value: number, from = 0, to = 0) => value > from && value < to;
  const isSeen =
    asked.get('taxonid') === '126975' && isIn(BREST.lat, south, north) && isIn(BREST.lng, west, east);
  return Response.json({ results: isSeen ? [{}] : [] });
}

test.each<{ why: string; places: LatLng[]; seabass: boolean | undefined }>([
  { why: 'where it was seen', places: [BREST], seabass: true },
  { why: 'where it wasn’t', places: [AZORES], seabass: false },
  { why: 'a wide zone with a record at its edge', places: [BREST, AZORES], seabass: undefined },
  { why: 'a wide zone without any', places: [FIJI, { ...TAHITI, lng: 210 }], seabass: false },
])('$why: sea bass recorded: $seabass', async ({ places, seabass }) => {
  vi.stubGlobal('fetch', async (address: string) => answer(address));
  const recorded = await recordedNear(places, new AbortController().signal);
  expect([recorded.get('seabass'), recorded.get('tuna')]).toEqual([seabass, false]);
});
