import { type Box, type LatLng, shiftsIntoView, unwrapPath } from '../../../../common/sphere';
import { INK } from './chartText';
import { legibleLine } from './legibleLine';
import { boxOfFrame, type Frame, xInFrame, yInFrame } from './mercator';

export interface ChartLine {
  path: readonly LatLng[];
  colour: string;
  width: number;
  opacity?: number;
  /** Pixels drawn and left out. */
  dash?: readonly number[];
  /** Lies on a dark line twice as wide, to stand out on every chart. */
  isCased?: boolean;
}

/** A path without the jump at 180°, and how far to shift it into the view; null where none of it is seen. */
function seen(path: readonly LatLng[], view: Box) {
  const line = unwrapPath(path);
  const lngs = line.map(({ lng }) => lng);
  const lats = line.map(({ lat }) => lat);
  if (Math.max(...lats) < view.south || Math.min(...lats) > view.north) return null;
  const shifts = shiftsIntoView(view, Math.min(...lngs), Math.max(...lngs));
  return shifts.length > 0 ? { line, shifts } : null;
}

const REACH_PX = 5;

/** Hit test for a line at a point of the frame. */
export function isOnLine(frame: Frame, { path }: ChartLine, x: number, y: number): boolean {
  const { line, shifts } = seen(path, boxOfFrame(frame)) ?? { line: [], shifts: [] };
  return shifts.some((shift) =>
    line.slice(1).some((to, i) => {
      const from = line[i] as LatLng;
      const [startX, startY] = [xInFrame(frame, from.lng + shift), yInFrame(frame, from.lat)];
      const [dx, dy] = [xInFrame(frame, to.lng + shift) - startX, yInFrame(frame, to.lat) - startY];
      const part = ((x - startX) * dx + (y - startY) * dy) / (dx * dx + dy * dy || 1);
      const nearest = Math.max(0, Math.min(1, part));
      return Math.hypot(startX + nearest * dx - x, startY + nearest * dy - y) <= REACH_PX;
    }),
  );
}

/** Returns whether any of them reaches into the frame. */
export function paintLines(
  context: CanvasRenderingContext2D,
  frame: Frame,
  lines: readonly ChartLine[],
): boolean {
  const view = boxOfFrame(frame);
  let isAny = false;
  for (const { path, colour, width, opacity = 1, dash = [], isCased } of lines) {
    const { line, shifts } = seen(path, view) ?? { line: [], shifts: [] };
    if (shifts.length === 0) continue;
    isAny = true;
    context.beginPath();
    for (const shift of shifts)
      for (const [i, { lat, lng }] of line.entries()) {
        const [x, y] = [xInFrame(frame, lng + shift), yInFrame(frame, lat)];
        if (i === 0) context.moveTo(x, y);
        else context.lineTo(x, y);
      }
    const seenAs = legibleLine(colour, opacity);
    context.globalAlpha = seenAs.opacity;
    if (isCased) {
      context.setLineDash([]);
      context.lineWidth = 2 * width;
      context.strokeStyle = INK;
      context.stroke();
    }
    context.setLineDash([...dash]);
    context.lineWidth = width;
    context.strokeStyle = seenAs.colour;
    context.stroke();
  }
  context.globalAlpha = 1;
  context.setLineDash([]);
  return isAny;
}
