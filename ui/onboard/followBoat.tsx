import type { Map as LeafletMap } from 'leaflet';
import { type LatLng, unwrapLongitude } from '../../common/sphere';

const PAN_S = 0.5;

/** When the last pan of a chart began. */
const panned = new WeakMap<LeafletMap, number>();

/**
 * Brings the boat back to the middle of the chart. Everything on the chart is placed anew after a pan, so there is
 * none for less than a pixel, and none before the last one has ended.
 */
export function keepInSight(map: LeafletMap, { lat, lng }: LatLng): void {
  const now = performance.now();
  if (now - (panned.get(map) ?? Number.NEGATIVE_INFINITY) < PAN_S * 1000) return;
  const at = { lat, lng: unwrapLongitude(lng, map.getCenter().lng) };
  const off = map.latLngToContainerPoint(at).distanceTo(map.getSize().divideBy(2));
  if (off < 1) return;
  panned.set(map, now);
  map.panTo(at, { duration: PAN_S });
}
