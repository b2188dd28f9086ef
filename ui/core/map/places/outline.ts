import {
  type Box,
  boxAround,
  boxContains,
  type LatLng,
  type LatLngPair,
  unwrapPath,
} from '../../../../common/sphere';
import { type Frame, mercatorX, mercatorY } from '../canvas/mercator';

/** A line or area in the chart's projection: x and y from 0 to 1 across the world, one after the other. */
export interface Outline {
  rings: Float64Array[];
  /** Where only parts of an area's outline are drawn. */
  rim?: Float64Array[];
  isArea: boolean;
  west: number;
  east: number;
}

/** An outline that is ready to be drawn, and where to look for it. */
export interface Shape {
  outline: Outline;
  box: Box;
}

/** A place with its line, or with the outlines of its area and the holes in them. */
interface Drawn extends LatLng {
  line?: readonly LatLngPair[];
  area?: readonly (readonly LatLngPair[])[];
  shape?: Shape;
}

/** `rim` has the parts of an area's outline that are drawn as lines; all of it is, without them. */
export function shapeOf(place: Drawn, rim?: readonly (readonly LatLngPair[])[]): Shape | undefined {
  const [outline, box] = [project(place, rim), boxOf(place)];
  return outline && box ? { outline, box } : undefined;
}

/** Around a line or area; null for a place that is only a point. */
export function boxOf(place: Drawn): Box | null {
  if (place.shape) return place.shape.box;
  const path = place.line ?? place.area?.flat();
  return path ? boxAround([place, ...path.map(([lat, lng]) => ({ lat, lng }))]) : null;
}

const known = new WeakMap<Drawn, Outline | null>();

/** The place's line or area; null for a place that is only a point. */
export function outlineOf(place: Drawn): Outline | null {
  if (place.shape) return place.shape.outline;
  let outline = known.get(place);
  if (outline === undefined) {
    outline = project(place);
    known.set(place, outline);
  }
  return outline;
}

function project({ line, area }: Drawn, rim?: readonly (readonly LatLngPair[])[]): Outline | null {
  const paths = area ?? (line && [line]);
  const start = paths?.[0]?.[0];
  if (!paths || !start) return null;
  let [west, east] = [Infinity, -Infinity];
  const drawn = (path: readonly LatLngPair[]) => {
    // Each ring follows on from the first one's start, so that a hole stays in its area across 180°.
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
  return { rings: paths.map(drawn), rim: rim?.map(drawn), isArea: area !== undefined, west, east };
}

/** How often round the world, eastwards, an outline is to be moved to stand in the frame. */
export function worldShifts({ left, width, worldPx }: Frame, { west, east }: Outline): number[] {
  const first = Math.ceil(left / worldPx - east);
  const last = Math.floor((left + width) / worldPx - west);
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, i) => first + i);
}

/** Distance in pixels below which a point is skipped, because it changes nothing that can be seen. */
const VISIBLE_PX = 0.7;

/** Adds the outline, as it stands in the frame, to the path that the context draws next. */
export function traceOutline(
  context: CanvasRenderingContext2D,
  frame: Frame,
  { rings, isArea }: Pick<Outline, 'rings' | 'isArea'>,
  turn: number,
) {
  for (const ring of rings) {
    let [lastX, lastY] = [Infinity, Infinity];
    for (let i = 0; i < ring.length; i += 2) {
      const x = ((ring[i] as number) + turn) * frame.worldPx - frame.left;
      const y = (ring[i + 1] as number) * frame.worldPx - frame.top;
      const isEnd = i === 0 || i === ring.length - 2;
      if (!isEnd && Math.abs(x - lastX) + Math.abs(y - lastY) < VISIBLE_PX) continue;
      if (i === 0) context.moveTo(x, y);
      else context.lineTo(x, y);
      [lastX, lastY] = [x, y];
    }
    if (isArea) context.closePath();
  }
}

/** Whether a place lies in an area, holes left out. */
export function areaContains(area: Drawn, { lat, lng }: LatLng): boolean {
  const outline = outlineOf(area);
  const box = boxOf(area);
  if (!outline?.isArea || !box || !boxContains(box, lat, lng)) return false;
  const [x, y] = [mercatorX(lng), mercatorY(lat)];
  return [x - 1, x, x + 1].some((turned) => isInside(outline.rings, turned, y));
}

/** Hit test: whether a point of the frame lies in the area, holes left out, or within so many pixels of a line. */
export function isOnOutline(frame: Frame, outline: Outline, x: number, y: number, nearPx: number): boolean {
  const worldX = (frame.left + x) / frame.worldPx;
  const worldY = (frame.top + y) / frame.worldPx;
  const near = nearPx / frame.worldPx;
  return worldShifts(frame, outline).some(
    (turn) =>
      (outline.isArea && isInside(outline.rings, worldX - turn, worldY)) ||
      outline.rings.some((ring) => isNearLine(ring, worldX - turn, worldY, near)),
  );
}

function isInside(rings: readonly Float64Array[], x: number, y: number): boolean {
  let inside = false;
  for (const ring of rings) {
    for (let i = 0, j = ring.length - 2; i < ring.length; j = i, i += 2) {
      const [x1, y1, x2, y2] = [ring[i], ring[i + 1], ring[j], ring[j + 1]] as [
        number,
        number,
        number,
        number,
      ];
      if (y1 > y !== y2 > y && x < x1 + ((y - y1) / (y2 - y1)) * (x2 - x1)) inside = !inside;
    }
  }
  return inside;
}

function isNearLine(ring: Float64Array, x: number, y: number, near: number): boolean {
  for (let i = 2; i < ring.length; i += 2) {
    const [x1, y1, x2, y2] = [ring[i - 2], ring[i - 1], ring[i], ring[i + 1]] as [
      number,
      number,
      number,
      number,
    ];
    const [dx, dy] = [x2 - x1, y2 - y1];
    const along = Math.max(0, Math.min(1, ((x - x1) * dx + (y - y1) * dy) / (dx * dx + dy * dy || 1)));
    if (Math.hypot(x1 + along * dx - x, y1 + along * dy - y) <= near) return true;
  }
  return false;
}
