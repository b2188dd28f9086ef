import { type Map as LeafletMap, type Point, point } from 'leaflet';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { uncoveredChart, useChartRoom } from '../../core/kit/chartRoom';

const PAN_S = 0.5;
/** Shorter moves aren't animated. */
const MIN_ANIMATED_PX = 20;
/** Half the size of the boat's mark, with a margin. */
const BOAT_PX = 24;

/** The middle of the chart, or of its uncovered part when a panel covers the middle. */
function visibleMiddle(map: LeafletMap): Point {
  const size = map.getSize();
  const middle = size.divideBy(2);
  const isOnlyChart = size.x === useChartRoom.getState().room?.clientWidth; // a second chart can be shown beside it
  const free = isOnlyChart && uncoveredChart();
  if (!free) return middle;
  const x = middle.x - free.x;
  const y = middle.y - free.y;
  const isFree = Math.min(x, free.width - x, y, free.height - y) > BOAT_PX;
  return isFree ? middle : point(free.x + free.width / 2, free.y + free.height / 2);
}

/** Time of the last move of each chart. */
const lastMoves = new WeakMap<LeafletMap, number>();

/**
 * Moves the chart so that the boat is in the middle of its visible part. That redraws everything on the chart, so it is done
 * twice a second at most, and not for less than two pixels.
 */
export function keepInSight(map: LeafletMap, { lat, lng }: LatLng): void {
  const now = performance.now();
  if (now - (lastMoves.get(map) ?? Number.NEGATIVE_INFINITY) < PAN_S * 1000) return;
  const boat = { lat, lng: unwrapLongitude(lng, map.getCenter().lng) };
  const offset = map.latLngToContainerPoint(boat).subtract(visibleMiddle(map));
  const offsetPx = offset.distanceTo([0, 0]);
  if (offsetPx < 2) return;
  lastMoves.set(map, now);
  map.panBy(offset, { animate: offsetPx > MIN_ANIMATED_PX ? undefined : false, duration: PAN_S });
}
