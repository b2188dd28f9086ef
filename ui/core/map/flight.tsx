import type { Map as LeafletMap } from 'leaflet';
import { unwrapLongitude } from '../../../common/sphere';
import { uncoveredChart } from '../kit/chartRoom';
import type { FlyToTarget } from './flyToTarget';

const DEFAULT_ZOOM = 9;
/** A short way needn't be looked at closer. */
const CLOSEST_ZOOM = 13;
const MARGIN_PX = 40;
/** Half the width of the words above or below a way's end. */
const WORDS_PX = 64;
/** What fills less of the free chart than this is too small to be seen well. */
const LEAST_SHARE = 0.25;
/** What has to stay in sight doesn't lie nearer to the edge. */
const EDGE_PX = 24;

const FLIGHT = { duration: 0.8 };

/** The chart is on its way. */
let isFlying = false;

function takeOff(map: LeafletMap) {
  isFlying = true;
  map.once('moveend', () => {
    isFlying = false;
  });
}

/** Flies so that the wished place comes to the middle of what no panel covers, or all of an area into it. */
export function flyToFreeChart(map: LeafletMap, target: FlyToTarget) {
  const { lat, lng, zoom, area, ifHidden } = target;
  if (ifHidden && isFlying) {
    map.once('moveend', () => flyToFreeChart(map, target));
    return;
  }
  const size = map.getSize();
  const free = uncoveredChart(area !== undefined) ?? { x: 0, y: 0, width: size.x, height: size.y };
  // The short way, also over 180 degrees.
  const near = unwrapLongitude(lng, map.getCenter().lng);
  map.stop();
  if (!area) {
    const to = Math.max(map.getZoom(), zoom ?? DEFAULT_ZOOM);
    const aside = size.divideBy(2).subtract([free.x + free.width / 2, free.y + free.height / 2]);
    takeOff(map);
    map.flyTo(map.unproject(map.project([lat, near], to).add(aside), to), to, FLIGHT);
    return;
  }
  const [west, east] = [area.west + near - lng, area.east + near - lng];
  const upperLeft = map.latLngToContainerPoint([area.north, west]);
  const lowerRight = map.latLngToContainerPoint([area.south, east]);
  const { x: width, y: height } = lowerRight.subtract(upperLeft);
  const edge = ifHidden ? EDGE_PX : 0;
  const side = ifHidden ? EDGE_PX : WORDS_PX;
  const isInside =
    upperLeft.x >= free.x + side &&
    upperLeft.y >= free.y + edge &&
    lowerRight.x <= free.x + free.width - side &&
    lowerRight.y <= free.y + free.height - edge;
  const isLarge = Math.max(width / free.width, height / free.height) > LEAST_SHARE;
  if (isInside && (isLarge || ifHidden)) return;
  const margin = Math.min(ifHidden ? 1.25 * edge : MARGIN_PX, free.height / 4);
  const sideMargin = Math.min(1.25 * side, free.width / 4);
  takeOff(map);
  map.flyToBounds(
    [
      [area.south, west],
      [area.north, east],
    ],
    {
      ...FLIGHT,
      maxZoom: ifHidden ? map.getZoom() : CLOSEST_ZOOM,
      paddingTopLeft: [free.x + sideMargin, free.y + margin],
      paddingBottomRight: [size.x - free.x - free.width + sideMargin, size.y - free.y - free.height + margin],
    },
  );
}
