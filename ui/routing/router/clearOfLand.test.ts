import { beforeAll, expect, test } from 'vitest';
import type { Ring } from '../../../common/land/landRings';
import { readLandRings } from '../../../common/land/readLand';
import { waysRoundLand } from '../../../common/land/waysRoundLand';
import type { LatLng } from '../../../common/sphere';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { defaultIsochroneConfig } from '../isochroneConfig';
import { routed, START, weatherOf } from './passagesForTests';

// In a file of its own, because it takes as long as all other tests of the router together.

beforeAll(ensureLandLoaded);

const PORTS = {
  Brest: [48.38, -4.49],
  'A Coruña': [43.37, -8.39],
  Falmouth: [50.15, -5.05],
  Palma: [39.55, 2.63],
  Piraeus: [37.93, 23.63],
  Istanbul: [41, 28.97],
  Odesa: [46.49, 30.75],
  Marseille: [43.29, 5.36],
  Palermo: [38.13, 13.37],
  Naples: [40.83, 14.26],
  Catania: [37.49, 15.1],
  Lisbon: [38.69, -9.2],
  'Las Palmas': [28.13, -15.41],
  Bridgetown: [13.08, -59.62],
  'New York': [40.6, -74],
  Bermuda: [32.37, -64.68],
  Reykjavík: [64.16, -21.95],
  Bergen: [60.4, 5.3],
  Stockholm: [59.33, 18.1],
  Kiel: [54.35, 10.15],
  Auckland: [-36.83, 174.78],
  Suva: [-18.13, 178.42],
  "Nuku'alofa": [-21.13, -175.2],
  Hobart: [-42.9, 147.35],
  Sydney: [-33.85, 151.25],
  'Cape Town': [-33.9, 18.42],
  Durban: [-29.87, 31.05],
  Singapore: [1.26, 103.8],
  Phuket: [7.88, 98.4],
  Honolulu: [21.3, -157.87],
  'San Francisco': [37.8, -122.45],
  Papeete: [-17.53, -149.57],
} as const;
type Port = keyof typeof PORTS;

const PASSAGES: readonly [Port, Port][] = [
  ['Brest', 'A Coruña'],
  ['Falmouth', 'Brest'],
  ['Palma', 'Piraeus'],
  ['Piraeus', 'Istanbul'],
  ['Istanbul', 'Odesa'],
  ['Marseille', 'Palermo'],
  ['Naples', 'Catania'],
  ['Lisbon', 'Las Palmas'],
  ['Las Palmas', 'Bridgetown'],
  ['New York', 'Bermuda'],
  ['Reykjavík', 'Bergen'],
  ['Stockholm', 'Kiel'],
  ['Auckland', 'Suva'],
  ['Suva', "Nuku'alofa"],
  ['Hobart', 'Sydney'],
  ['Cape Town', 'Durban'],
  ['Singapore', 'Phuket'],
  ['San Francisco', 'Honolulu'],
  ['Honolulu', 'Papeete'],
  ['Kiel', 'Bergen'],
];

/** The whole degrees of latitude that lie between two latitudes, with those that hold them. */
function degreesBetween(lat: number, otherLat: number): number[] {
  const first = Math.floor(Math.min(lat, otherLat));
  return Array.from({ length: Math.floor(Math.max(lat, otherLat)) - first + 1 }, (_, i) => first + i);
}

/** The segments of all shorelines by degree of latitude, each as four numbers: `px, py, qx, qy`. */
function segmentsByDegree(rings: readonly Ring[]): ReadonlyMap<number, readonly number[]> {
  const segments = new Map<number, number[]>();
  for (const ring of rings)
    for (let i = 2; i < ring.length; i += 2) {
      const [px = 0, py = 0, qx = 0, qy = 0] = ring.subarray(i - 2, i + 2);
      for (const degree of degreesBetween(py, qy)) {
        const inDegree = segments.get(degree);
        if (inDegree) inDegree.push(px, py, qx, qy);
        else segments.set(degree, [px, py, qx, qy]);
      }
    }
  return segments;
}

/** Tests a leg against the segments of every shoreline, independently of the router's own land mask. */
function crossesShore(shores: ReturnType<typeof segmentsByDegree>, a: LatLng, b: LatLng): boolean {
  const width = ((b.lng - a.lng + 540) % 360) - 180;
  const [south, north] = [Math.min(a.lat, b.lat), Math.max(a.lat, b.lat)];
  const segments = degreesBetween(a.lat, b.lat).map((degree) => shores.get(degree) ?? []);
  return [-360, 0, 360].some((turn) => {
    const [x1, x2] = [a.lng + turn, a.lng + turn + width];
    const [west, east] = [Math.min(x1, x2), Math.max(x1, x2)];
    const side = (x: number, y: number) => (x2 - x1) * (y - a.lat) - (b.lat - a.lat) * (x - x1);
    return segments.some((inDegree) => {
      for (let i = 0; i < inDegree.length; i += 4) {
        const [px, py, qx, qy] = [inDegree[i], inDegree[i + 1], inDegree[i + 2], inDegree[i + 3]] as [
          number,
          number,
          number,
          number,
        ];
        if ((px < west && qx < west) || (px > east && qx > east)) continue;
        if ((py < south && qy < south) || (py > north && qy > north)) continue;
        if (side(px, py) > 0 === side(qx, qy) > 0) continue;
        const sideOfShore = (x: number, y: number) => (qx - px) * (y - py) - (qy - py) * (x - px);
        if (sideOfShore(x1, a.lat) > 0 !== sideOfShore(x2, b.lat) > 0) return true;
      }
      return false;
    });
  });
}

test('none of twenty routes in different seas crosses land', { timeout: 480_000 }, async () => {
  const shores = segmentsByDegree(readLandRings());
  const config = { ...defaultIsochroneConfig(START), maxBearingCount: 24 };
  const grid = weatherOf((lat, lng, hours) => ({
    speed: 14 + 8 * Math.sin(lat / 3 + hours / 22),
    direction: (560 + 100 * Math.sin(lng / 5 + hours / 28)) % 360,
  }));
  for (const [from, to] of PASSAGES) {
    const [a, b] = [PORTS[from], PORTS[to]].map(([lat, lng]) => ({ lat, lng })) as [LatLng, LatLng];
    const ways = waysRoundLand(a, b).map(({ points, inlandNm: [start, end] }) =>
      points.slice(start > 0 ? 1 : 0, end > 0 ? -1 : undefined),
    );
    const { optimizedRoute, isPartialRoute } = await routed(ways, grid, { config });
    const { points } = optimizedRoute;
    const ashore = points.slice(1).filter((point, i) => crossesShore(shores, points[i] as LatLng, point));
    expect({ from, to, isPartialRoute, ashore }).toEqual({ from, to, isPartialRoute: undefined, ashore: [] });
  }
});
