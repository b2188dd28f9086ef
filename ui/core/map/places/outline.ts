import {
  type Box,
  boxAround,
  boxContains,
  type LatLng,
  type LatLngPair,
  unwrapPath,
} from '../../../../common/sphere';
import { type Frame, mercatorX, mercatorY } from '../canvas/mercator';

/**
 * A line or area, projected once so that it is drawn fast. Each array holds x and y in turn, as parts of the world's width
 * and height in the chart's projection.
 */
export interface Outline {
  /** The line, or the area's outline and its holes. */
  rings: Float64Array[];
  /** The parts of the outline that are drawn as lines. All of it if absent. */
  rim?: Float64Array[];
  isArea: boolean;
  /** The lowest and highest x. */
  west: number;
  east: number;
}

/** An outline with its bounding box. */
export interface Shape {
  outline: Outline;
  box: Box;
}

/** A place that can have a line or an area. */
interface OutlinedPlace extends LatLng {
  line?: readonly LatLngPair[];
  area?: readonly (readonly LatLngPair[])[];
  shape?: Shape;
}

/** Projects a place's line or area, for instance in a worker. See `Outline` for `rim`. Undefined for a point. */
export function shapeOf(place: OutlinedPlace, rim?: readonly (readonly LatLngPair[])[]): Shape | undefined {
  const outline = project(place, rim);
  const box = boxOf(place);
  return outline && box ? { outline, box } : undefined;
}

/** The bounding box of a line or area; null for a point. */
export function boxOf(place: OutlinedPlace): Box | null {
  if (place.shape) return place.shape.box;
  const path = place.line ?? place.area?.flat();
  return path ? boxAround([place, ...path.map(([lat, lng]) => ({ lat, lng }))]) : null;
}

const cachedOutlines = new WeakMap<OutlinedPlace, Outline | null>();

/** The projected line or area of a place; null for a point. */
export function outlineOf(place: OutlinedPlace): Outline | null {
  if (place.shape) return place.shape.outline;
  let outline = cachedOutlines.get(place);
  if (outline === undefined) {
    outline = project(place);
    cachedOutlines.set(place, outline);
  }
  return outline;
}

function project({ line, area }: OutlinedPlace, rim?: readonly (readonly LatLngPair[])[]): Outline | null {
  const paths = area ?? (line && [line]);
  const start = paths?.[0]?.[0];
  if (!paths || !start) return null;
  let west = Infinity;
  let east = -Infinity;
  const projectPath = (path: readonly LatLngPair[]) => {
    // Each ring is unwrapped from the start of the first, so that a hole stays in its area across 180°.
    const [, ...points] = unwrapPath([start, ...path].map(([lat, lng]) => ({ lat, lng })));
    const ring = new Float64Array(2 * points.length);
    for (const [i, { lat, lng }] of points.entries()) {
      const x = mercatorX(lng);
      ring[2 * i] = x;
      ring[2 * i + 1] = mercatorY(lat);
      if (x < west) west = x;
      if (x > east) east = x;
    }
    return ring;
  };
  const rings = paths.map(projectPath);
  return { rings, rim: rim?.map(projectPath), isArea: area !== undefined, west, east };
}

/** Shifts, in whole worlds eastwards, that bring an outline into the frame. A wide frame can show it several times. */
export function worldShifts({ left, width, worldPx }: Frame, { west, east }: Outline): number[] {
  const first = Math.ceil(left / worldPx - east);
  const last = Math.floor((left + width) / worldPx - west);
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, i) => first + i);
}

/** Points nearer to the last one than this are skipped, because they make no visible difference. */
const VISIBLE_PX = 0.7;

/** Adds an outline, shifted by some worlds, to the context's current path. */
export function traceOutline(
  context: CanvasRenderingContext2D,
  frame: Frame,
  { rings, isArea }: Pick<Outline, 'rings' | 'isArea'>,
  worldShift: number,
) {
  for (const ring of rings) {
    let lastX = Infinity;
    let lastY = Infinity;
    for (let i = 0; i < ring.length; i += 2) {
      const x = ((ring[i] as number) + worldShift) * frame.worldPx - frame.left;
      const y = (ring[i + 1] as number) * frame.worldPx - frame.top;
      const isEnd = i === 0 || i === ring.length - 2;
      if (!isEnd && Math.abs(x - lastX) + Math.abs(y - lastY) < VISIBLE_PX) continue;
      if (i === 0) context.moveTo(x, y);
      else context.lineTo(x, y);
      lastX = x;
      lastY = y;
    }
    if (isArea) context.closePath();
  }
}

/** Whether a position is inside an area, and not in one of its holes. */
export function areaContains(area: OutlinedPlace, { lat, lng }: LatLng): boolean {
  const outline = outlineOf(area);
  const box = boxOf(area);
  if (!outline?.isArea || !box || !boxContains(box, lat, lng)) return false;
  const x = mercatorX(lng);
  const y = mercatorY(lat);
  return [x - 1, x, x + 1].some((shiftedX) => isInside(outline.rings, shiftedX, y));
}

/** Hit test: whether a point of the frame is inside the area, or within `nearPx` of the line or outline. */
export function isOnOutline(frame: Frame, outline: Outline, x: number, y: number, nearPx: number): boolean {
  const worldX = (frame.left + x) / frame.worldPx;
  const worldY = (frame.top + y) / frame.worldPx;
  const near = nearPx / frame.worldPx;
  return worldShifts(frame, outline).some(
    (shift) =>
      (outline.isArea && isInside(outline.rings, worldX - shift, worldY)) ||
      outline.rings.some((ring) => isNearLine(ring, worldX - shift, worldY, near)),
  );
}

/** Even-odd rule: a point is inside if a ray from it crosses the rings an odd number of times. */
function isInside(rings: readonly Float64Array[], x: number, y: number): boolean {
  let inside = false;
  for (const ring of rings) {
    for (let i = 0, j = ring.length - 2; i < ring.length; j = i, i += 2) {
      const x1 = ring[i] as number;
      const y1 = ring[i + 1] as number;
      const x2 = ring[j] as number;
      const y2 = ring[j + 1] as number;
      if (y1 > y !== y2 > y && x < x1 + ((y - y1) / (y2 - y1)) * (x2 - x1)) inside = !inside;
    }
  }
  return inside;
}

function isNearLine(ring: Float64Array, x: number, y: number, near: number): boolean {
  for (let i = 2; i < ring.length; i += 2) {
    const x1 = ring[i - 2] as number;
    const y1 = ring[i - 1] as number;
    const dx = (ring[i] as number) - x1;
    const dy = (ring[i + 1] as number) - y1;
    const along = Math.max(0, Math.min(1, ((x - x1) * dx + (y - y1) * dy) / (dx * dx + dy * dy || 1)));
    if (Math.hypot(x1 + along * dx - x, y1 + along * dy - y) <= near) return true;
  }
  return false;
}
