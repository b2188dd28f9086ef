import type { Map as LeafletMap } from 'leaflet';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';

const PAN_S = 0.5;
/** Shorter moves aren't animated: they are too small to be seen. */
const STEP_PX = 20;

/** When a chart was last moved. */
const moved = new WeakMap<LeafletMap, number>();

/**
 * Keeps the boat in the middle of the chart. Everything on the chart is placed anew when it moves, so it moves twice
 * a second at most, and not for less than two pixels.
 */
export function keepInSight(map: LeafletMap, { lat, lng }: LatLng): void {
  const now = performance.now();
  if (now - (moved.get(map) ?? Number.NEGATIVE_INFINITY) < PAN_S * 1000) return;
  const at = { lat, lng: unwrapLongitude(lng, map.getCenter().lng) };
  const off = map.latLngToContainerPoint(at).distanceTo(map.getSize().divideBy(2));
  if (off < 2) return;
  moved.set(map, now);
  map.panTo(at, { animate: off > STEP_PX ? undefined : false, duration: PAN_S });
}
