import type { Box, LatLng } from '../../../common/sphere';

/** Positions of the places as fractions of the view's width and height. */
const FRACTIONS = [1 / 6, 1 / 2, 5 / 6];
/** Spacing at zoom 0 of the grid to which places are rounded. It is halved at each further zoom level. */
const WHOLE_STEP_DEG = 128;
const HIGHEST_LAT = 85;

/**
 * Up to nine places, spread over the view, for which the forecasts of several models are compared. They are rounded to steps, so
 * that a small pan needs no new request.
 */
export function comparedPlaces({ south, west, north, east }: Box, zoom: number): LatLng[] {
  const stepDeg = WHOLE_STEP_DEG / 2 ** zoom;
  const spread = (from: number, to: number) => {
    const places = FRACTIONS.map((part) => Math.round((from + part * (to - from)) / stepDeg) * stepDeg);
    return [...new Set(places)];
  };
  const lngs = spread(west, Math.min(east, west + 360));
  return spread(south, north)
    .filter((lat) => Math.abs(lat) < HIGHEST_LAT)
    .flatMap((lat) => lngs.map((lng) => ({ lat, lng })));
}
