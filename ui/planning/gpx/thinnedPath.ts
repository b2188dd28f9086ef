import { RAD } from '../../../common/angles';
import { type LatLng, unwrapPath } from '../../../common/sphere';

interface Stretch {
  from: number;
  to: number;
  /** The point between them that lies farthest from the straight line. */
  farthest: number;
  offLine: number;
}

/** At most `count` of the positions, chosen so that the line keeps its shape and both ends. */
export function thinnedPath<T extends LatLng>(path: readonly T[], count: number): T[] {
  if (path.length <= count) return [...path];
  const flat = flattened(path);
  const kept = new Set([0, path.length - 1]);
  const stretches = [stretch(flat, 0, path.length - 1)];
  while (kept.size < count) {
    const worst = stretches.reduce((a, b) => (b.offLine > a.offLine ? b : a));
    if (worst.offLine === 0) break;
    kept.add(worst.farthest);
    stretches.splice(
      stretches.indexOf(worst),
      1,
      stretch(flat, worst.from, worst.farthest),
      stretch(flat, worst.farthest, worst.to),
    );
  }
  return path.filter((_, i) => kept.has(i));
}

interface Flat {
  x: Float64Array;
  y: Float64Array;
}

/** The line on a plane, in degrees of latitude on both axes, undistorted at its middle latitude. */
function flattened(path: readonly LatLng[]): Flat {
  const line = unwrapPath(path);
  const middleLat = line.reduce((sum, { lat }) => sum + lat, 0) / line.length;
  const shrink = Math.cos(middleLat * RAD);
  return {
    x: Float64Array.from(line, ({ lng }) => lng * shrink),
    y: Float64Array.from(line, ({ lat }) => lat),
  };
}

function stretch({ x, y }: Flat, from: number, to: number): Stretch {
  const at = (axis: Float64Array, i: number) => axis[i] as number;
  const [x0, y0] = [at(x, from), at(y, from)];
  const [dx, dy] = [at(x, to) - x0, at(y, to) - y0];
  const lengthSquared = dx * dx + dy * dy;
  let farthest = from;
  let offLine = 0;
  for (let i = from + 1; i < to; i++) {
    const [px, py] = [at(x, i) - x0, at(y, i) - y0];
    const along = lengthSquared && Math.max(0, Math.min(1, (px * dx + py * dy) / lengthSquared));
    const distance = Math.hypot(px - along * dx, py - along * dy);
    if (distance <= offLine) continue;
    farthest = i;
    offLine = distance;
  }
  return { from, to, farthest, offLine };
}
