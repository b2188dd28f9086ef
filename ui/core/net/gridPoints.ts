import type { LatLngPair } from '../../../common/sphere';

/** Where the forecast models have nothing useful. */
const HIGHEST_LAT = 80;

const steps = (from: number, to: number, step: number) => {
  const first = Math.ceil(from / step);
  const count = Math.floor(to / step) - first + 1;
  return Array.from({ length: Math.max(0, count) }, (_, i) => (first + i) * step);
};

/** The positions in a box that are whole steps, from south to north and in each row from west to east. */
export function gridPointsInBounds(
  south: number,
  north: number,
  west: number,
  east: number,
  step: number,
): LatLngPair[] {
  return steps(south, north, step)
    .filter((lat) => Math.abs(lat) <= HIGHEST_LAT)
    .flatMap((lat) => steps(west, east, step).map((lng): LatLngPair => [lat, lng]));
}
