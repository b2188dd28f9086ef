import type { Map as LeafletMap } from 'leaflet';
import type { Box } from '../../../common/sphere';
import { unwrapLongitude } from '../../../common/sphere';
import { uncoveredChart } from '../kit/chartRoom';
import type { FlyToTarget } from './flyToTarget';

const DEFAULT_ZOOM = 9;
/** The largest zoom for an area, however small it is. */
const CLOSEST_ZOOM = 13;
const MARGIN_PX = 40;
/** Left free at both sides of an area, for half of a label at its edge. */
const LABEL_PX = 64;
/** Minimum share of the uncovered chart's width or height that an area must fill. The chart zooms in on a smaller one. */
const MIN_SHARE = 0.25;
/** Width of the strip along the edge of the uncovered chart in which an area counts as hidden. */
const EDGE_PX = 24;

const FLIGHT = { duration: 0.8 };

/** The maps that are moving to a target. */
const flyingMaps = new WeakSet<LeafletMap>();

function markAsFlying(map: LeafletMap) {
  flyingMaps.add(map);
  map.once('moveend', () => {
    flyingMaps.delete(map);
  });
}

/** Moves the chart so that the target is in the part that no panel covers: a place in its middle, an area as a whole. */
export function flyToFreeChart(map: LeafletMap, target: FlyToTarget) {
  const { lat, lng, zoom, area, ifHidden = false } = target;
  if (ifHidden && flyingMaps.has(map)) {
    map.once('moveend', () => flyToFreeChart(map, target));
    return;
  }
  const size = map.getSize();
  const free = uncoveredChart(area !== undefined) ?? { x: 0, y: 0, width: size.x, height: size.y };
  // The shorter way round the world, also across 180°.
  const nearestLng = unwrapLongitude(lng, map.getCenter().lng);
  map.stop();
  if (target.isReturn) {
    markAsFlying(map);
    map.flyTo([lat, nearestLng], zoom, FLIGHT);
    return;
  }
  if (!area) {
    flyToPlace(map, free, { lat, lng: nearestLng, zoom });
    return;
  }
  const shift = nearestLng - lng;
  flyToArea(map, free, { ...area, west: area.west + shift, east: area.east + shift }, ifHidden);
}

/** The part of the chart that no panel covers, in pixels. */
interface FreeChart {
  x: number;
  y: number;
  width: number;
  height: number;
}

function flyToPlace(
  map: LeafletMap,
  free: FreeChart,
  { lat, lng, zoom = DEFAULT_ZOOM }: Pick<FlyToTarget, 'lat' | 'lng' | 'zoom'>,
) {
  const newZoom = Math.max(map.getZoom(), zoom);
  const offset = map
    .getSize()
    .divideBy(2)
    .subtract([free.x + free.width / 2, free.y + free.height / 2]);
  const centre = map.unproject(map.project([lat, lng], newZoom).add(offset), newZoom);
  markAsFlying(map);
  map.flyTo(centre, newZoom, FLIGHT);
}

/** Does nothing if the area can be seen well already, or with `ifHidden` if all of it can be seen. */
function flyToArea(map: LeafletMap, free: FreeChart, area: Box, ifHidden: boolean) {
  const upperLeft = map.latLngToContainerPoint([area.north, area.west]);
  const lowerRight = map.latLngToContainerPoint([area.south, area.east]);
  const { x: width, y: height } = lowerRight.subtract(upperLeft);
  const edge = ifHidden ? EDGE_PX : 0;
  const side = ifHidden ? EDGE_PX : LABEL_PX;
  const isInside =
    upperLeft.x >= free.x + side &&
    upperLeft.y >= free.y + edge &&
    lowerRight.x <= free.x + free.width - side &&
    lowerRight.y <= free.y + free.height - edge;
  const isLarge = Math.max(width / free.width, height / free.height) > MIN_SHARE;
  if (isInside && (isLarge || ifHidden)) return;

  const size = map.getSize();
  // A little more than the edge, or the area would count as hidden again.
  const margin = Math.min(ifHidden ? 1.25 * edge : MARGIN_PX, free.height / 4);
  const sideMargin = Math.min(1.25 * side, free.width / 4);
  markAsFlying(map);
  map.flyToBounds(
    [
      [area.south, area.west],
      [area.north, area.east],
    ],
    {
      ...FLIGHT,
      maxZoom: ifHidden ? map.getZoom() : CLOSEST_ZOOM,
      paddingTopLeft: [free.x + sideMargin, free.y + margin],
      paddingBottomRight: [size.x - free.x - free.width + sideMargin, size.y - free.y - free.height + margin],
    },
  );
}
