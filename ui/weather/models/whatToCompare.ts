import type { Box, LatLng } from '../../../common/sphere';

/** Where the places stand across the view, and down it. */
const PARTS = [1 / 6, 1 / 2, 5 / 6];
/** At zoom 0; half at each closer one. */
const WHOLE_STEP_DEG = 128;
const HIGHEST_LAT = 85;

/** Up to nine places spread evenly over the view, at whole steps, so that a small pan asks for the same ones. */
export function placesToCompare({ south, west, north, east }: Box, zoom: number): LatLng[] {
  const stepDeg = WHOLE_STEP_DEG / 2 ** zoom;
  const spread = (from: number, to: number) => {
    const places = PARTS.map((part) => Math.round((from + part * (to - from)) / stepDeg) * stepDeg);
    return [...new Set(places)];
  };
  const lngs = spread(west, Math.min(east, west + 360));
  return spread(south, north)
    .filter((lat) => Math.abs(lat) < HIGHEST_LAT)
    .flatMap((lat) => lngs.map((lng) => ({ lat, lng })));
}
