import { RAD } from '../../../common/angles';
import type { LatLng } from '../../../common/sphere';

const TILE_PX = 256;

/** Symbols may touch by this part of their size. */
const ROOM = 0.85;

/**
 * Of places on a regular grid, those whose symbols have room at a zoom. Every so many rows and columns come first,
 * so that most places stay when the chart moves; along coasts others fill the gaps.
 */
export function thinned<T extends LatLng>(
  places: readonly T[],
  stepDeg: number,
  zoom: number,
  symbol: { width: number; height: number },
): T[] {
  const middle = places[Math.floor(places.length / 2)]?.lat ?? 0;
  const lngPx = (TILE_PX * 2 ** zoom) / 360;
  const latPx = lngPx / Math.cos(middle * RAD);
  const [widthDeg, heightDeg] = [(ROOM * symbol.width) / lngPx, (ROOM * symbol.height) / latPx];
  const columns = Math.ceil(widthDeg / stepDeg);
  const rows = Math.ceil(heightDeg / stepDeg);
  if (rows * columns === 1) return [...places];

  const isRegular = ({ lat, lng }: LatLng) =>
    Math.round(lat / stepDeg) % rows === 0 && Math.round(lng / stepDeg) % columns === 0;
  const shown = places.filter(isRegular);
  for (const place of places) {
    const covers = ({ lat, lng }: LatLng) =>
      Math.abs(lat - place.lat) < heightDeg && Math.abs(lng - place.lng) < widthDeg;
    if (!shown.some(covers)) shown.push(place);
  }
  return shown;
}
