import { type Box, type LatLng, shiftsIntoView, unwrapPath } from '../../../../common/sphere';
import { INK, type Rectangle } from './chartText';
import { legibleLine } from './legibleLine';
import { boxOfFrame, type Frame, xInFrame, yInFrame } from './mercator';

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

/** A path without the jump at 180°, and the shifts in degrees that bring it into the view. Null if it isn't visible. */
function visiblePath(path: readonly LatLng[], view: Box) {
  const line = unwrapPath(path);
  const lngs = line.map(({ lng }) => lng);
  const lats = line.map(({ lat }) => lat);
  if (Math.max(...lats) < view.south || Math.min(...lats) > view.north) return null;
  const shifts = shiftsIntoView(view, Math.min(...lngs), Math.max(...lngs));
  return shifts.length > 0 ? { line, shifts } : null;
}

const BOX_PX = 12;

/** Small boxes along a path in the frame, to keep large signs off it. */
export function boxesAlong(frame: Frame, path: readonly LatLng[]): Rectangle[] {
  const { line, shifts } = visiblePath(path, boxOfFrame(frame)) ?? { line: [], shifts: [] };
  return shifts.flatMap((shift) =>
    line.slice(1).flatMap((to, i) => {
      const from = line[i] as LatLng;
      const [x, y] = [xInFrame(frame, from.lng + shift), yInFrame(frame, from.lat)];
      const [dx, dy] = [xInFrame(frame, to.lng + shift) - x, yInFrame(frame, to.lat) - y];
      // A leg far outside a chart that is zoomed in would have thousands.
      const count = Math.min(200, Math.ceil(Math.hypot(dx, dy) / BOX_PX));
      return Array.from({ length: count }, (_, n) => ({
        left: x + (n / count) * dx - BOX_PX / 2,
        top: y + (n / count) * dy - BOX_PX / 2,
        width: BOX_PX,
        height: BOX_PX,
      }));
    }),
  );
}

const REACH_PX = 5;

/** Hit test for a line at a point of the frame. */
export function isOnLine(frame: Frame, { path }: ChartLine, x: number, y: number): boolean {
  const { line, shifts } = visiblePath(path, boxOfFrame(frame)) ?? { line: [], shifts: [] };
  return shifts.some((shift) =>
    line.slice(1).some((to, i) => {
      const from = line[i] as LatLng;
      const startX = xInFrame(frame, from.lng + shift);
      const startY = yInFrame(frame, from.lat);
      const dx = xInFrame(frame, to.lng + shift) - startX;
      const dy = yInFrame(frame, to.lat) - startY;
      const projection = ((x - startX) * dx + (y - startY) * dy) / (dx * dx + dy * dy || 1);
      const nearest = Math.max(0, Math.min(1, projection)); // the segment's nearest point, from 0 to 1 along it
      return Math.hypot(startX + nearest * dx - x, startY + nearest * dy - y) <= REACH_PX;
    }),
  );
}

/** Paints lines. Returns whether any of them is in the frame. */
export function paintLines(
  context: CanvasRenderingContext2D,
  frame: Frame,
  lines: readonly ChartLine[],
): boolean {
  const view = boxOfFrame(frame);
  let isAny = false;
  for (const { path, colour, width, opacity = 1, dash = [], isCased } of lines) {
    const { line, shifts } = visiblePath(path, view) ?? { line: [], shifts: [] };
    if (shifts.length === 0) continue;
    isAny = true;
    context.beginPath();
    for (const shift of shifts)
      for (const [i, { lat, lng }] of line.entries()) {
        const x = xInFrame(frame, lng + shift);
        const y = yInFrame(frame, lat);
        if (i === 0) context.moveTo(x, y);
        else context.lineTo(x, y);
      }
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
