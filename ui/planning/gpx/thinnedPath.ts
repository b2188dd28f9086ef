import { RAD } from '../../../common/angles';
import { type LatLng, unwrapPath } from '../../../common/sphere';

/** The part of the path between two kept points, by their indices. */
interface Section {
  from: number;
  to: number;
  /** The point that lies farthest from the straight line between them, and its distance. */
  farthest: number;
  distance: number;
}

/**
 * Thins a path to at most `count` positions with the Douglas-Peucker method: it keeps both ends, and then always adds
 * the position that lies farthest off the line.
 */
export function thinnedPath<T extends LatLng>(path: readonly T[], count: number): T[] {
  if (path.length <= count) return [...path];
  const planePath = projected(path);
  const keptIndices = new Set([0, path.length - 1]);
  const sections = [sectionOf(planePath, 0, path.length - 1)];
  while (keptIndices.size < count) {
    const worst = sections.reduce((a, b) => (b.distance > a.distance ? b : a));
    if (worst.distance === 0) break;
    keptIndices.add(worst.farthest);
    sections.splice(
      sections.indexOf(worst),
      1,
      sectionOf(planePath, worst.from, worst.farthest),
      sectionOf(planePath, worst.farthest, worst.to),
    );
  }
  return path.filter((_, i) => keptIndices.has(i));
}

interface PlanePath {
  x: Float64Array;
  y: Float64Array;
}

/** Projects a path onto a plane, in degrees of latitude on both axes, undistorted at its mean latitude. */
function projected(path: readonly LatLng[]): PlanePath {
  const line = unwrapPath(path);
  const meanLat = line.reduce((sum, { lat }) => sum + lat, 0) / line.length;
  const lngScale = Math.cos(meanLat * RAD);
  return {
    x: Float64Array.from(line, ({ lng }) => lng * lngScale),
    y: Float64Array.from(line, ({ lat }) => lat),
  };
}

function sectionOf({ x, y }: PlanePath, from: number, to: number): Section {
  /** The vector from the section's start to a point. */
  const vectorTo = (i: number) => ({
    dx: (x[i] as number) - (x[from] as number),
    dy: (y[i] as number) - (y[from] as number),
  });
  const line = vectorTo(to);
  const lengthSquared = line.dx ** 2 + line.dy ** 2;
  let farthest = from;
  let maxDistance = 0;
  for (let i = from + 1; i < to; i++) {
    const { dx, dy } = vectorTo(i);
    const projection = lengthSquared && (dx * line.dx + dy * line.dy) / lengthSquared;
    const part = Math.max(0, Math.min(1, projection));
    const distance = Math.hypot(dx - part * line.dx, dy - part * line.dy);
    if (distance <= maxDistance) continue;
    farthest = i;
    maxDistance = distance;
  }
  return { from, to, farthest, distance: maxDistance };
}
