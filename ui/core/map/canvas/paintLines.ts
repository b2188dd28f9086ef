import { RAD } from '../../../../common/angles';
import type { Stretch } from '../../../../common/land/closedStretches';
import { type LatLng, unwrapPath } from '../../../../common/sphere';
import { INK, type Rectangle } from './chartText';
import { legibleLine } from './legibleLine';
import { type Frame, latInFrame, xInFrame, yInFrame } from './mercator';

/** How a line is drawn. Its colour and opacity are adjusted for contrast, see `legibleLine`. */
interface LineLook {
  colour: string;
  width: number;
  opacity?: number;
  /** Lengths of the dashes and gaps in pixels. */
  dash?: readonly number[];
  /** Adds a dark line twice as wide below it, so that it stands out on every chart. */
  isCased?: boolean;
}

/** A line on the chart. Its legs are linear in latitude and longitude, so they are curves on the chart. */
export interface ChartLine extends LineLook {
  path: readonly LatLng[];
  /** The only parts of each leg that are drawn. */
  parts?: readonly Stretch[];
}

type SegmentVisitor = (x: number, y: number, toX: number, toY: number, isFirst: boolean) => void;

/** How far outside the frame a line can still be seen, or push a sign aside. */
const MARGIN_PX = 24;
/** A curve is drawn in straight segments that are at most this far from it. */
const TOLERANCE_PX = 0.25;

const WHOLE: readonly Stretch[] = [{ from: 0, to: 1 }];

/** The part of a leg on which a value that changes evenly from `start` to `end` lies between two limits. */
function partBetween(start: number, end: number, low: number, high: number): Stretch {
  if (start === end) return start >= low && start <= high ? { from: 0, to: 1 } : { from: 1, to: 0 };
  const [a, b] = [(low - start) / (end - start), (high - start) / (end - start)];
  return { from: Math.min(a, b), to: Math.max(a, b) };
}

/** The number of straight segments that look like the curve of a leg between two latitudes. */
function segmentCount({ worldPx }: Frame, fromLat: number, toLat: number): number {
  const lat = Math.min(80, Math.max(Math.abs(fromLat), Math.abs(toLat))) * RAD;
  const bend = (Math.tan(lat) / Math.cos(lat)) * (worldPx / (2 * Math.PI)); // second derivative of Mercator's y
  return Math.ceil(Math.abs(toLat - fromLat) * RAD * Math.sqrt(bend / (8 * TOLERANCE_PX)) || 1);
}

/**
 * Visits the segments of a path that are in the frame, in each copy of the world. `isFirst` marks those that don't begin where the
 * last one ended. A file can have thousands of scattered marks, whose line leads round the Earth hundreds of times.
 */
function visitSegments(
  frame: Frame,
  { path, parts = WHOLE }: Pick<ChartLine, 'path' | 'parts'>,
  visit: SegmentVisitor,
) {
  const { worldPx, width, height } = frame;
  const [south, north] = [latInFrame(frame, height + MARGIN_PX), latInFrame(frame, -MARGIN_PX)];
  const line = unwrapPath(path); // without the jump at 180°
  const xs = line.map(({ lng }) => xInFrame(frame, lng));
  /** Indices of the legs that may be visible, by the number of the copy. */
  const copies = new Map<number, number[]>();
  for (let i = 1; i < line.length; i++) {
    const [from, to] = [line[i - 1] as LatLng, line[i] as LatLng];
    if (Math.max(from.lat, to.lat) < south || Math.min(from.lat, to.lat) > north) continue;
    const [x, toX] = [xs[i - 1] as number, xs[i] as number];
    const lastCopy = Math.floor((width + MARGIN_PX - Math.min(x, toX)) / worldPx);
    for (let copy = Math.ceil((-MARGIN_PX - Math.max(x, toX)) / worldPx); copy <= lastCopy; copy++) {
      const indices = copies.get(copy);
      if (indices) indices.push(i);
      else copies.set(copy, [i]);
    }
  }
  for (const [copy, indices] of copies) {
    let lastEnd = Number.NaN; // the index of the last point if the line was drawn as far as that
    for (const i of indices) {
      const [{ lat }, { lat: toLat }] = [line[i - 1] as LatLng, line[i] as LatLng];
      const [x, toX] = [(xs[i - 1] as number) + copy * worldPx, (xs[i] as number) + copy * worldPx];
      const inHeight = partBetween(lat, toLat, south, north);
      const inWidth = partBetween(x, toX, -MARGIN_PX, width + MARGIN_PX);
      for (const part of parts) {
        const from = Math.max(part.from, inHeight.from, inWidth.from);
        const to = Math.min(part.to, inHeight.to, inWidth.to);
        if (from >= to) continue;
        const latAt = (along: number) => lat + along * (toLat - lat);
        const count = segmentCount(frame, latAt(from), latAt(to));
        let [lastX, lastY] = [x + from * (toX - x), yInFrame(frame, latAt(from))];
        for (let n = 1; n <= count; n++) {
          const along = from + (n / count) * (to - from);
          const [nextX, nextY] = [x + along * (toX - x), yInFrame(frame, latAt(along))];
          visit(lastX, lastY, nextX, nextY, n === 1 && !(from === 0 && lastEnd === i - 1));
          [lastX, lastY] = [nextX, nextY];
        }
        lastEnd = to === 1 ? i : Number.NaN;
      }
    }
  }
}

const BOX_PX = 12;

/** Small boxes along a path in the frame, to keep large signs off it. For many paths, pass the same `takenPlaces` each time. */
export function boxesAlong(
  frame: Frame,
  path: readonly LatLng[],
  takenPlaces = new Set<number>(), // lines that cross each other a thousand times would have as many boxes there
): Rectangle[] {
  const boxes: Rectangle[] = [];
  visitSegments(frame, { path }, (x, y, toX, toY) => {
    const count = Math.ceil(Math.hypot(toX - x, toY - y) / BOX_PX);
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
export function isOnLine(frame: Frame, line: ChartLine, x: number, y: number): boolean {
  let isHit = false;
  visitSegments(frame, line, (startX, startY, endX, endY) => {
    const [dx, dy] = [endX - startX, endY - startY];
    const projection = ((x - startX) * dx + (y - startY) * dy) / (dx * dx + dy * dy || 1);
    const nearest = Math.max(0, Math.min(1, projection)); // the segment's nearest point, from 0 to 1 along it
    isHit ||= Math.hypot(startX + nearest * dx - x, startY + nearest * dy - y) <= REACH_PX;
  });
  return isHit;
}

const haveSameLook = (a: LineLook, b: LineLook) =>
  a.colour === b.colour &&
  a.width === b.width &&
  a.opacity === b.opacity &&
  a.dash === b.dash &&
  a.isCased === b.isCased;

/** Paints lines. Returns whether any of them is in the frame. */
export function paintLines(
  context: CanvasRenderingContext2D,
  frame: Frame,
  lines: readonly ChartLine[],
): boolean {
  let isAny = false;
  let isVisible = false;
  for (const [i, line] of lines.entries()) {
    if (!isVisible) context.beginPath();
    visitSegments(frame, line, (x, y, toX, toY, isFirst) => {
      if (isFirst) context.moveTo(x, y);
      context.lineTo(toX, toY);
      isVisible = true;
    });
    const next = lines[i + 1];
    if (!isVisible || (next && haveSameLook(line, next))) continue; // lines that look the same are painted together
    strokeLine(context, line);
    isAny = true;
    isVisible = false;
  }
  context.globalAlpha = 1;
  context.setLineDash([]);
  return isAny;
}

function strokeLine(
  context: CanvasRenderingContext2D,
  { colour, width, opacity = 1, dash = [], isCased }: LineLook,
) {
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
