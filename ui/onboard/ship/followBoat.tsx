import { type Map as LeafletMap, type Point, point } from 'leaflet';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { uncoveredChart, useChartRoom } from '../../core/kit/chartRoom';

const PAN_S = 0.5;
/** Shorter moves aren't animated: they are too small to be seen. */
const STEP_PX = 20;

/** With what is nearest around it. */
const BOAT_PX = 24;

/** The middle of the chart; where that is covered, the middle of what is free. */
function middleInSight(map: LeafletMap): Point {
  const size = map.getSize();
  const middle = size.divideBy(2);
  const isWhole = size.x === useChartRoom.getState().room?.clientWidth; // no second chart beside it
  const free = isWhole && uncoveredChart();
  if (!free) return middle;
  const [x, y] = [middle.x - free.x, middle.y - free.y];
  const isFree = Math.min(x, free.width - x, y, free.height - y) > BOAT_PX;
  return isFree ? middle : point(free.x + free.width / 2, free.y + free.height / 2);
}

/** Time of the last move. */
const moved = new WeakMap<LeafletMap, number>();

/**
 * Keeps the boat in the middle of the visible chart. Everything on the chart is repositioned when it moves, so it
 * moves twice a second at most, and not for less than two pixels.
 */
export function keepInSight(map: LeafletMap, { lat, lng }: LatLng): void {
  const now = performance.now();
  if (now - (moved.get(map) ?? Number.NEGATIVE_INFINITY) < PAN_S * 1000) return;
  const at = { lat, lng: unwrapLongitude(lng, map.getCenter().lng) };
  const way = map.latLngToContainerPoint(at).subtract(middleInSight(map));
  const off = way.distanceTo([0, 0]);
  if (off < 2) return;
  moved.set(map, now);
  map.panBy(way, { animate: off > STEP_PX ? undefined : false, duration: PAN_S });
}
