import { OVERHEAD } from '../../../common/encClasses';
import { type EncFeature, onScreen, type TilePlace } from './decodeEncTile';

const HIT_RADIUS_PX = 20;

/** Soundings lie so close together that otherwise nothing below them could be reached. */
const SOUNDING_RADIUS_PX = 9;

interface Spot {
  x: number;
  y: number;
}

/** Hit radius of a mark, whatever depth stands beside it. */
const ON_MARK_PX = 12;

export interface EncFeaturesAt {
  /** Marks, all that stand at one place, and what hangs overhead. */
  objects: EncFeature[];
  /** Those on top first. Of the water that lies there only the depth on top counts. */
  areas: EncFeature[];
  lines: EncFeature[];
}

/** What stands at a place of a tile, and what it lies in. */
export function encFeaturesAt(features: readonly EncFeature[], place: TilePlace, at: Spot): EncFeaturesAt {
  const nearest = (type: 1 | 2, distance: (part: readonly Spot[]) => number) => {
    const found = features.flatMap((feature) => {
      if (feature.type !== type) return [];
      const reach = feature.objectClass === 'SOUNDG' ? SOUNDING_RADIUS_PX : HIT_RADIUS_PX;
      const px = Math.min(
        ...feature.geometry.map((part) => distance(part.map((spot) => onScreen(place, spot)))),
      );
      return px < reach ? [{ feature, px }] : [];
    });
    const onMarks = found.filter(({ feature, px }) => feature.objectClass !== 'SOUNDG' && px <= ON_MARK_PX);
    const meant = onMarks.length > 0 ? onMarks : found;
    const least = Math.min(...meant.map(({ px }) => px));
    return meant.filter(({ px }) => px === least).map(({ feature }) => feature);
  };
  const marks = nearest(1, (spots) =>
    Math.min(...spots.map((spot) => Math.hypot(spot.x - at.x, spot.y - at.y))),
  );
  const toLine = (line: readonly Spot[]) =>
    Math.min(...line.slice(1).map((to, i) => distanceToLeg(at, line[i] as Spot, to)));
  const areas = features.filter(({ type, geometry }) => type === 3 && holds(geometry, place, at));
  // Narrow, and full of lines beside and below it; but whether the mast passes decides.
  const overhead = features.filter(
    (feature) =>
      OVERHEAD.has(feature.objectClass) &&
      feature.type !== 1 &&
      (areas.includes(feature) ||
        feature.geometry.some((line) => toLine(line.map((spot) => onScreen(place, spot))) <= ON_MARK_PX)),
  );
  const around = areas.filter((area) => !overhead.includes(area)).toReversed();
  const depth = around.find(({ style }) => style.water);
  return {
    objects: [...marks.reverse(), ...overhead], // what is drawn on top is told first
    areas: around.filter((area) => !area.style.water || area === depth),
    lines: nearest(2, toLine)
      .filter((line) => !overhead.includes(line))
      .slice(0, 1),
  };
}

function distanceToLeg({ x, y }: Spot, from: Spot, to: Spot): number {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const length = dx * dx + dy * dy;
  if (length === 0) return Number.POSITIVE_INFINITY;
  const along = Math.min(1, Math.max(0, ((x - from.x) * dx + (y - from.y) * dy) / length));
  return Math.hypot(x - from.x - along * dx, y - from.y - along * dy);
}

/** Holes are outside: an island in a forbidden area is no part of it. */
function holds(rings: EncFeature['geometry'], place: TilePlace, { x, y }: Spot): boolean {
  let inside = false;
  for (const ring of rings) {
    for (let i = 1; i < ring.length; i++) {
      const a = onScreen(place, ring[i - 1] as Spot);
      const b = onScreen(place, ring[i] as Spot);
      if (a.y > y !== b.y > y && x < a.x + ((y - a.y) / (b.y - a.y)) * (b.x - a.x)) inside = !inside;
    }
  }
  return inside;
}
