import { RAD } from '../../../common/angles';
import { landTestFor } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';

const RADIUS_PX = 36;
/** Spacing of the points under a wind rose that are tested for land. Smaller islands can be missed. */
const STEP_PX = 3;
/** A wind rose stands for a whole ocean zone, so it can be moved off the zone's centre, but not onto the neighbouring zone. */
const MAX_OFFSET_DEG = 1.8;
/** The largest share of a rose that may cover land. */
const MAX_LAND_SHARE = 0.1;

const STEPS = Array.from({ length: 2 * (RADIUS_PX / STEP_PX) + 1 }, (_, i) => i * STEP_PX - RADIUS_PX);
/** The points under a rose, in pixels from its centre. */
const DISC = STEPS.flatMap((x) => STEPS.map((y) => ({ x, y }))).filter(
  ({ x, y }) => Math.hypot(x, y) <= RADIUS_PX,
);

const DIRECTIONS = Array.from({ length: 8 }, (_, i) => (i * Math.PI) / 4);
/** The positions to try, as shares of the greatest offset: the centre first, then further and further away. */
const OFFSETS = [
  { x: 0, y: 0 },
  ...[0.5, 1].flatMap((part) => DIRECTIONS.map((a) => ({ x: part * Math.cos(a), y: part * Math.sin(a) }))),
];

/** Returns the position near a zone's centre where its rose covers the least land. `isClear` is false if that is still too much. */
export function rosePlace({ lat, lng }: LatLng, zoom: number): LatLng & { isClear: boolean } {
  const lngPerPx = 360 / (256 * 2 ** zoom);
  const isLand = landTestFor(STEP_PX * lngPerPx);
  const latPerPx = lngPerPx * Math.cos(lat * RAD);
  let best = { lat, lng, land: Number.POSITIVE_INFINITY };
  for (const offset of OFFSETS) {
    const centre = { lat: lat + offset.y * MAX_OFFSET_DEG, lng: lng + offset.x * MAX_OFFSET_DEG };
    const land = DISC.filter(({ x, y }) =>
      isLand(centre.lat + y * latPerPx, centre.lng + x * lngPerPx),
    ).length;
    if (land < best.land) best = { ...centre, land };
    if (land === 0) break;
  }
  return { lat: best.lat, lng: best.lng, isClear: best.land <= MAX_LAND_SHARE * DISC.length };
}
