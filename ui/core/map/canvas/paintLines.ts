import { type LatLng, unwrapPath } from '../../../../common/sphere';
import { INK, type Rectangle } from './chartText';
import { legibleLine } from './legibleLine';
import { type Frame, xInFrame, yInFrame } from './mercator';

/** A line on the chart. Its colour and opacity are adjusted for contrast, see `legibleLine`. */
export interface ChartLine {
  path: readonly LatLng[];
  colour: string;
  width: number;
  opacity?: number;
  /** Lengths of the dashes and gaps in pixels. */
  dash?: readonly number[];
  /** Adds a dark line twice as wide below it, so that it stands out on every chart. */
  isCased?: boolean;
}

type SegmentVisitor = (x: number, y: number, toX: number, toY: number, isFirst: boolean) => void;

/** How far outside the frame a line can still be seen, or push a sign aside. */
const MARGIN_PX = 24;

/**
 * Visits the segments of a path that are in the frame, in each copy of the world. `isFirst` marks those that don't begin where the
 * last one ended. A file can have thousands of scattered marks, whose line leads round the Earth hundreds of times.
 */
function visitSegments(frame: Frame, path: readonly LatLng[], visit: SegmentVisitor) {
  const { worldPx, width, height } = frame;
  const line = unwrapPath(path); // without the jump at 180°
  const xs = line.map(({ lng }) => xInFrame(frame, lng));
  const ys = line.map(({ lat }) => yInFrame(frame, lat));
  const segment = (i: number) => [xs[i - 1], ys[i - 1], xs[i], ys[i]] as [number, number, number, number];
  /** Indices of the visible segments, by the number of the copy. */
  const copies = new Map<number, number[]>();
  for (let i = 1; i < line.length; i++) {
    const [x, y, toX, toY] = segment(i);
    if (Math.max(y, toY) < -MARGIN_PX || Math.min(y, toY) > height + MARGIN_PX) continue;
    const lastCopy = Math.floor((width + MARGIN_PX - Math.min(x, toX)) / worldPx);
    for (let copy = Math.ceil((-MARGIN_PX - Math.max(x, toX)) / worldPx); copy <= lastCopy; copy++) {
      const indices = copies.get(copy);
      if (indices) indices.push(i);
      else copies.set(copy, [i]);
    }
  }
  for (const [copy, indices] of copies)
    for (const [n, i] of indices.entries()) {
      const [x, y, toX, toY] = segment(i);
      visit(x + copy * worldPx, y, toX + copy * worldPx, toY, indices[n - 1] !== i - 1);
    }
}

const BOX_PX = 12;

/** Small boxes along a path in the frame, to keep large signs off it. */
export function boxesAlong(frame: Frame, path: readonly LatLng[]): Rectangle[] {
  const boxes: Rectangle[] = [];
  const takenPlaces = new Set<number>(); // lines that cross each other a thousand times would have as many boxes there
  visitSegments(frame, path, (x, y, toX, toY) => {
    // A leg far outside a chart that is zoomed in would have thousands.
    const count = Math.min(200, Math.ceil(Math.hypot(toX - x, toY - y) / BOX_PX));
    for (let n = 0; n < count; n++) {
      const left = x + (n / count) * (toX - x) - BOX_PX / 2;
      const top = y + (n / count) * (toY - y) - BOX_PX / 2;
      const place = 1e5 * Math.round((2 * left) / BOX_PX) + Math.round((2 * top) / BOX_PX);
      if (takenPlaces.has(place)) continue;
      takenPlaces.add(place);
      boxes.push({ left, top, width: BOX_PX, height: BOX_PX });
    }
  });
  return boxes;
}

const REACH_PX = 5;

/** Hit test for a line at a point of the frame. */
export function isOnLine(frame: Frame, { path }: ChartLine, x: number, y: number): boolean {
  let isHit = false;
  visitSegments(frame, path, (startX, startY, endX, endY) => {
    const [dx, dy] = [endX - startX, endY - startY];
    const projection = ((x - startX) * dx + (y - startY) * dy) / (dx * dx + dy * dy || 1);
    const nearest = Math.max(0, Math.min(1, projection)); // the segment's nearest point, from 0 to 1 along it
    isHit ||= Math.hypot(startX + nearest * dx - x, startY + nearest * dy - y) <= REACH_PX;
  });
  return isHit;
}

/** Paints lines. Returns whether any of them is in the frame. */
export function paintLines(
  context: CanvasRenderingContext2D,
  frame: Frame,
  lines: readonly ChartLine[],
): boolean {
  let isAny = false;
  for (const { path, colour, width, opacity = 1, dash = [], isCased } of lines) {
    let isVisible = false;
    context.beginPath();
    visitSegments(frame, path, (x, y, toX, toY, isFirst) => {
      if (isFirst) context.moveTo(x, y);
      context.lineTo(toX, toY);
      isVisible = true;
    });
    if (!isVisible) continue;
    isAny = true;
    const legible = legibleLine(colour, opacity);
    context.globalAlpha = legible.opacity;
    if (isCased) {
      context.setLineDash([]);
      context.lineWidth = 2 * width;
      context.strokeStyle = INK;
      context.stroke();
    }
    context.setLineDash([...dash]);
    context.lineWidth = width;
    context.strokeStyle = legible.colour;
    context.stroke();
  }
  context.globalAlpha = 1;
  context.setLineDash([]);
  return isAny;
}
