import { feature } from 'topojson-client';
import type { GeometryCollection, Topology } from 'topojson-specification';
import { longitudeDifference } from '../sphere';

export type LandTopology = Topology<{ land: GeometryCollection }>;

/**
 * A closed shoreline as alternating longitudes and latitudes. Longitudes are unwrapped: they continue beyond 180° where it
 * crosses the date line. Land lies to its left: the shores of islands run counter-clockwise, those of lakes clockwise.
 */
export type Ring = Float32Array;

/** Natural Earth has a square kilometre of land at 0° N 0° E, where there is only a buoy. */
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
  // The shore of Antarctica goes once round the Earth, so it has to be closed over the pole.
  if (Math.abs(east - firstLng) > 180) ring.push(east, -90, firstLng, -90, firstLng, firstLat);
  return new Float32Array(ring);
}

/** All shorelines of Natural Earth's land polygons, including the Caspian Sea as a hole. */
export function landRings(topology: LandTopology): Ring[] {
  return feature(topology, topology.objects.land)
    .features.flatMap(({ geometry }) => {
      if (geometry.type === 'Polygon') return [geometry.coordinates];
      return geometry.type === 'MultiPolygon' ? geometry.coordinates : [];
    })
    .filter((polygon) => !isNullIsland(polygon))
    .flatMap((polygon) => polygon.map(unwrapRing));
}
