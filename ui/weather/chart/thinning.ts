import { RAD } from '../../../common/angles';
import type { LatLng } from '../../../common/sphere';

const TILE_PX = 256;

/** Minimum distance between the centres of two symbols, as a fraction of their size: they may overlap a little. */
const MIN_DISTANCE = 0.85;

/**
 * Thins places on a regular grid to those whose symbols have room at a zoom. Every n-th row and column is kept first, so that
 * most places stay the same when the chart moves; then others fill the gaps along coasts.
 */
export function thinSymbols<T extends LatLng>(
  places: readonly T[],
  stepDeg: number,
  zoom: number,
  symbol: { width: number; height: number },
): T[] {
  const middle = places[Math.floor(places.length / 2)]?.lat ?? 0;
  const lngPx = (TILE_PX * 2 ** zoom) / 360;
  const latPx = lngPx / Math.cos(middle * RAD);
  const widthDeg = (MIN_DISTANCE * symbol.width) / lngPx;
  const heightDeg = (MIN_DISTANCE * symbol.height) / latPx;
  const columns = Math.ceil(widthDeg / stepDeg);
  const rows = Math.ceil(heightDeg / stepDeg);
  if (rows * columns === 1) return [...places];

  const isRegular = ({ lat, lng }: LatLng) =>
    Math.round(lat / stepDeg) % rows === 0 && Math.round(lng / stepDeg) % columns === 0;
  const thinnedPlaces = places.filter(isRegular);
  for (const place of places) {
    const covers = ({ lat, lng }: LatLng) =>
      Math.abs(lat - place.lat) < heightDeg && Math.abs(lng - place.lng) < widthDeg;
    if (!thinnedPlaces.some(covers)) thinnedPlaces.push(place);
  }
  return thinnedPlaces;
}
