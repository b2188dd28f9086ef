import { OVERHEAD } from '../../../common/encClasses';
import { polygonContains } from '../../../common/polygonContains';
import type { Spot } from '../../../common/withoutOverlaps';
import { type EncFeature, type TileTransform, toScreen } from './decodeEncTile';

const HIT_RADIUS_PX = 20;
/** Hit radius of soundings. It is smaller, because dense soundings would otherwise make everything below them unreachable. */
const SOUNDING_RADIUS_PX = 9;
/** Within this radius, a mark takes precedence over soundings, and objects overhead are found, such as bridges. */
const PRECEDENCE_RADIUS_PX = 12;

/** The result of a hit test. */
export interface EncFeaturesAt {
  /** The nearest mark or sounding with all others at the same position, and objects overhead, such as bridges. */
  objects: EncFeature[];
  /** The areas at that position, the topmost first. Of land and depth areas, only the topmost is included. */
  areas: EncFeature[];
  /** The nearest line, if any. */
  lines: EncFeature[];
}

/** Hit test: returns the features at a position of a tile. */
export function encFeaturesAt(
  features: readonly EncFeature[],
  transform: TileTransform,
  spot: Spot,
): EncFeaturesAt {
  const onScreen = features.map((feature) => ({
    feature,
    parts: feature.geometry.map((part) => part.map((point) => toScreen(transform, point))),
  }));
  const nearest = (type: 1 | 2, distancePx: (part: readonly Spot[]) => number) => {
    const hits = onScreen.flatMap(({ feature, parts }) => {
      if (feature.type !== type) return [];
      const radiusPx = feature.objectClass === 'SOUNDG' ? SOUNDING_RADIUS_PX : HIT_RADIUS_PX;
      const px = Math.min(...parts.map(distancePx));
      return px < radiusPx ? [{ feature, px }] : [];
    });
    const preferred = hits.filter(
      ({ feature, px }) => feature.objectClass !== 'SOUNDG' && px <= PRECEDENCE_RADIUS_PX,
    );
    const candidates = preferred.length > 0 ? preferred : hits;
    const nearestPx = Math.min(...candidates.map(({ px }) => px));
    return candidates.filter(({ px }) => px === nearestPx).map(({ feature }) => feature);
  };
  const distanceToPoints = (points: readonly Spot[]) =>
    Math.min(...points.map(({ x, y }) => Math.hypot(x - spot.x, y - spot.y)));
  const distanceToLine = (line: readonly Spot[]) =>
    Math.min(...line.slice(1).map((to, i) => distanceToSegment(spot, line[i] as Spot, to)));
  const isWithin = (rings: readonly (readonly Spot[])[]) =>
    polygonContains(
      rings.map((ring) => ring.map(({ x, y }) => [x, y])),
      [spot.x, spot.y],
    );

  const areas = onScreen.filter(({ feature, parts }) => feature.type === 3 && isWithin(parts));
  // Objects overhead are listed with the marks: the mast has to pass below them, but other lines are often nearer.
  const overhead = onScreen
    .filter(
      (hit) =>
        OVERHEAD.has(hit.feature.objectClass) &&
        hit.feature.type !== 1 &&
        (areas.includes(hit) || hit.parts.some((line) => distanceToLine(line) <= PRECEDENCE_RADIUS_PX)),
    )
    .map(({ feature }) => feature);
  const marks = nearest(1, distanceToPoints).reverse();
  const hasMark = ({ properties }: EncFeature) => marks.some((mark) => mark.properties === properties);
  const otherAreas = areas
    .map(({ feature }) => feature)
    .filter((area) => !overhead.includes(area) && !hasMark(area))
    .toReversed();
  const topmostLandOrDepth = otherAreas.find(({ style }) => style.water);
  return {
    objects: [...marks, ...overhead],
    areas: otherAreas.filter((area) => !area.style.water || area === topmostLandOrDepth),
    lines: nearest(2, distanceToLine)
      .filter((line) => !overhead.includes(line))
      .slice(0, 1),
  };
}

function distanceToSegment({ x, y }: Spot, from: Spot, to: Spot): number {
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  const squaredLength = dx * dx + dy * dy;
  if (squaredLength === 0) return Number.POSITIVE_INFINITY;
  const share = Math.min(1, Math.max(0, ((x - from.x) * dx + (y - from.y) * dy) / squaredLength));
  return Math.hypot(x - from.x - share * dx, y - from.y - share * dy);
}
