import { RAD } from '../../common/angles';
import type { Ring } from '../../common/land/landRings';
import { isLand, segmentCrossesLand } from '../../common/land/landTest';
import { readLandRings } from '../../common/land/readLand';
import { waysRoundLand } from '../../common/land/waysRoundLand';
import { haversineNm } from '../../common/sphere';
import { ensureLandLoaded } from '../../ui/geo/land/loadLand';
import type { Figure } from '../bench';

// Benchmarks: whether a position or a leg touches land, and the way round land.

const COUNT = 1_000_000;

/** Pseudo-random numbers from 0 to 1, the same in every run. */
function randomNumbers(): () => number {
  let seed = 1;
  return () => {
    seed = (Math.imul(seed, 1_103_515_245) + 12_345) & 0x7fffffff;
    return seed / 0x7fffffff;
  };
}

/** Random legs of up to 60 miles that begin within some six miles of a coast. */
async function legsNearCoasts(): Promise<Float64Array> {
  await ensureLandLoaded();
  const rings = readLandRings();
  const random = randomNumbers();
  const legs = new Float64Array(COUNT * 4);
  for (let i = 0; i < legs.length; ) {
    const ring = rings[Math.floor(random() * rings.length)] as Ring;
    const corner = Math.floor((random() * ring.length) / 2) * 2;
    const lng = (ring[corner] as number) + (random() - 0.5) * 0.2;
    const lat = (ring[corner + 1] as number) + (random() - 0.5) * 0.2;
    const lat2 = lat + (random() - 0.5) * 2;
    const lng2 = lng + ((random() - 0.5) * 2) / Math.cos(lat * RAD);
    if (haversineNm(lat, lng, lat2, lng2) > 60) continue;
    legs.set([lat, lng, lat2, lng2], i);
    i += 4;
  }
  return legs;
}

/** Microseconds for each leg: in the first run, and in the best of four more. */
function microseconds(legs: Float64Array, work: (...leg: [number, number, number, number]) => unknown) {
  const [first, ...more] = Array.from({ length: 5 }, () => {
    const start = performance.now();
    for (let i = 0; i < legs.length; i += 4)
      work(legs[i] as number, legs[i + 1] as number, legs[i + 2] as number, legs[i + 3] as number);
    return ((performance.now() - start) * 1000) / COUNT;
  });
  return { first: first as number, best: Math.min(...more) };
}

/** Time to check whether a point lies on land, and whether a leg crosses land. */
export async function landTest(): Promise<Figure[]> {
  const legs = await legsNearCoasts();
  const [point, leg] = [microseconds(legs, isLand), microseconds(legs, segmentCrossesLand)];
  return [
    // Each block of the coast is indexed at the first look at it. The first run does that for all coasts of the world.
    { label: 'indexing all coasts', measured: point.first - point.best, unit: 's' },
    { label: 'a point near a coast', measured: point.best, atMost: 0.3, unit: 'µs' },
    { label: 'a leg of up to 60 NM', measured: leg.best, atMost: 1, unit: 'µs' },
  ];
}

/** Passages along difficult coasts, from fjords to half a continent. */
const PASSAGES = {
  'St-Malo to La Rochelle': [48.65, -2.03, 46.15, -1.16],
  'Athens to Odessa': [37.94, 23.63, 46.48, 30.75],
  'Southampton to Barcelona': [50.9, -1.4, 41.37, 2.19],
  'Bergen to Tromsø': [60.39, 5.3, 69.65, 18.96],
  'Lisbon to Cape Town': [38.68, -9.2, -33.917, 18.417],
} as const;

/** Time to find the way round land for each of these passages, the first time. Only the coasts are indexed if `landTest` has run before. */
export async function wayRoundLand(): Promise<Figure[]> {
  await ensureLandLoaded();
  return Object.entries(PASSAGES).map(([label, [lat1, lng1, lat2, lng2]]) => {
    const start = performance.now();
    waysRoundLand({ lat: lat1, lng: lng1 }, { lat: lat2, lng: lng2 });
    return { label, measured: performance.now() - start, atMost: 3000, unit: 'ms' };
  });
}
