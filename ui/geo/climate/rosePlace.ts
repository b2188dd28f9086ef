import { RAD } from '../../../common/angles';
import type { LandTest } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';

const RADIUS_PX = 36;
/** Between the places that are looked at. An island that is smaller on the chart is a dot. */
const STEP_PX = 3;
/** A rose tells of a whole zone, so it may stand a little off its middle, but not on its neighbour. */
const MOST_ASIDE_DEG = 1.8;
/** The share of a rose that may lie on land. */
const MOST_LAND = 0.1;

const STEPS = Array.from({ length: 2 * (RADIUS_PX / STEP_PX) + 1 }, (_, i) => i * STEP_PX - RADIUS_PX);
const DISC = STEPS.flatMap((x) => STEPS.map((y) => ({ x, y }))).filter(
  ({ x, y }) => Math.hypot(x, y) <= RADIUS_PX,
);

const DIRECTIONS = Array.from({ length: 8 }, (_, i) => (i * Math.PI) / 4);
const ASIDES = [
  { x: 0, y: 0 },
  ...[0.5, 1].flatMap((part) => DIRECTIONS.map((a) => ({ x: part * Math.cos(a), y: part * Math.sin(a) }))),
];

/** Where a zone's rose covers least land, the middle if it can be; and whether that is little enough. */
export function rosePlace(
  { lat, lng }: LatLng,
  zoom: number,
  isLand: LandTest,
): LatLng & { isClear: boolean } {
  const lngPerPx = 360 / (256 * 2 ** zoom);
  const latPerPx = lngPerPx * Math.cos(lat * RAD);
  let best = { lat, lng, land: Number.POSITIVE_INFINITY };
  for (const aside of ASIDES) {
    const at = { lat: lat + aside.y * MOST_ASIDE_DEG, lng: lng + aside.x * MOST_ASIDE_DEG };
    const land = DISC.filter(({ x, y }) => isLand(at.lat + y * latPerPx, at.lng + x * lngPerPx)).length;
    if (land < best.land) best = { ...at, land };
    if (land === 0) break;
  }
  return { lat: best.lat, lng: best.lng, isClear: best.land <= MOST_LAND * DISC.length };
}
