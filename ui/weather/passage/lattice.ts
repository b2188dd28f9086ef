import { type Box, boxAround, haversineNm, type LatLng, unwrapLongitude } from '../../../common/sphere';
import type { WeatherGridSummary } from './weatherGrid';

/**
 * Weather is known so many degrees around a passage, and the router stays within. Routed through lows on the Atlantic,
 * passages stray from the box around their ends by up to an eighth of their length.
 */
const MARGIN = { leastDeg: 2, share: 0.15, mostDeg: 4 };

function areaOf(way: readonly LatLng[]): Box {
  const { south, north, west, east } = boxAround(way) ?? { south: 0, north: 0, west: 0, east: 0 };
  const lengthDeg = haversineNm(south, west, north, east) / 60;
  const margin = Math.min(MARGIN.mostDeg, Math.max(MARGIN.leastDeg, MARGIN.share * lengthDeg));
  const shrink = Math.cos((Math.min(70, Math.max(-south, north)) * Math.PI) / 180);
  return {
    south: south - margin,
    north: north + margin,
    west: west - margin / shrink,
    east: east + margin / shrink,
  };
}

export type Lattice = Pick<WeatherGridSummary, 'bounds' | 'latStep' | 'lngStep' | 'rows' | 'columns'>;

/** Even nodes over the area of a passage. */
export function latticeAround(way: readonly LatLng[], stepDeg: number, within?: Box): Lattice {
  const area = areaOf(way);
  const turn = within ? unwrapLongitude(within.west, area.west) - within.west : 0;
  const south = Math.max(area.south, within?.south ?? -80);
  const north = Math.min(area.north, within?.north ?? 80);
  const west = within ? Math.max(area.west, within.west + turn) : area.west;
  const east = within ? Math.min(area.east, within.east + turn) : area.east;
  const first = { lat: Math.floor(south / stepDeg) * stepDeg, lng: Math.floor(west / stepDeg) * stepDeg };
  const rows = Math.ceil((north - first.lat) / stepDeg) + 1;
  const columns = Math.ceil((east - first.lng) / stepDeg) + 1;
  return {
    bounds: {
      south: first.lat,
      west: first.lng,
      north: first.lat + (rows - 1) * stepDeg,
      east: first.lng + (columns - 1) * stepDeg,
    },
    latStep: stepDeg,
    lngStep: stepDeg,
    rows,
    columns,
  };
}

export function nodesOf({ bounds, latStep, lngStep, rows, columns }: Lattice): LatLng[] {
  return Array.from({ length: rows * columns }, (_, node) => ({
    lat: bounds.south + Math.floor(node / columns) * latStep,
    lng: bounds.west + (node % columns) * lngStep,
  }));
}

/** Nothing known yet. */
export const emptySeries = (length: number) => new Float32Array(length).fill(Number.NaN);
