import { type Box, foldLongitude, type LatLng, unwrapLongitude } from '../../../common/sphere';

/**
 * The box of an area that the sailor draws between two opposite corners, in any order, also across 180 degrees. Its west side is
 * between -180 and 180.
 */
export function boxBetween(a: LatLng, b: LatLng): Box {
  const west = Math.min(a.lng, b.lng);
  const shift = foldLongitude(west) - west;
  return {
    south: Math.max(-90, Math.min(a.lat, b.lat)),
    west: west + shift,
    north: Math.min(90, Math.max(a.lat, b.lat)),
    east: Math.min(Math.max(a.lng, b.lng), west + 360) + shift,
  };
}

/** The same box, shifted by whole turns of the world so that it is near the chart's centre. */
export function boxNear(box: Box, centreLng: number): Box {
  const middle = (box.west + box.east) / 2;
  const turn = unwrapLongitude(middle, centreLng) - middle;
  return { ...box, west: box.west + turn, east: box.east + turn };
}

/** The box moved by some degrees. It keeps its size and stops at the poles. */
export function movedBox(box: Box, dLat: number, dLng: number): Box {
  const up = Math.max(-90 - box.south, Math.min(90 - box.north, dLat));
  const west = foldLongitude(box.west + dLng);
  return { south: box.south + up, west, north: box.north + up, east: west + (box.east - box.west) };
}
