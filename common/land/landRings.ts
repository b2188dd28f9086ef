import { feature } from 'topojson-client';
import type { GeometryCollection, Topology } from 'topojson-specification';
import { longitudeDifference } from '../sphere';

export type LandTopology = Topology<{ land: GeometryCollection }>;

/**
 * One closed shore line as longitude, latitude, longitude, latitude, and so on. It runs on without a jump
 * where it crosses 180°, so its longitudes may leave [-180, 180].
 */
export type Ring = Float32Array;

/** Natural Earth marks 0° N 0° E with a square kilometre of land; there is only a buoy. */
function isNullIsland([shore = []]: number[][][]): boolean {
  return shore.every(([lng = 0, lat = 0]) => Math.abs(lng) < 0.01 && Math.abs(lat) < 0.01);
}

function unwrapRing(positions: number[][]): Ring {
  const [[firstLng = 0, firstLat = 0] = []] = positions;
  const ring: number[] = [];
  let east = firstLng;
  for (const [lng = 0, lat = 0] of positions) {
    east += longitudeDifference(east, lng);
    ring.push(east, lat);
  }
  // The shore of Antarctica ends a full turn away from where it began: it is closed over the pole.
  if (Math.abs(east - firstLng) > 180) ring.push(east, -90, firstLng, -90, firstLng, firstLat);
  return new Float32Array(ring);
}

/** Every shore of the world's islands and continents, and that of the one sea inside a continent, the Caspian. */
export function landRings(topology: LandTopology): Ring[] {
  return feature(topology, topology.objects.land)
    .features.flatMap(({ geometry }) => {
      if (geometry.type === 'Polygon') return [geometry.coordinates];
      return geometry.type === 'MultiPolygon' ? geometry.coordinates : [];
    })
    .filter((polygon) => !isNullIsland(polygon))
    .flatMap((polygon) => polygon.map(unwrapRing));
}
