import { type LatLng, shiftsIntoView, unwrapPath } from '../../../../common/sphere';
import { INK } from './chartText';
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

/** Answers whether any of them reaches into the frame. */
export function paintLines(
  context: CanvasRenderingContext2D,
  frame: Frame,
  lines: readonly ChartLine[],
): boolean {
  const view = boxOfFrame(frame);
  let isAny = false;
  for (const { path, colour, width, opacity = 1, dash = [], isCased } of lines) {
    const line = unwrapPath(path);
    const lngs = line.map(({ lng }) => lng);
    const lats = line.map(({ lat }) => lat);
    if (Math.max(...lats) < view.south || Math.min(...lats) > view.north) continue;
    const shifts = shiftsIntoView(view, Math.min(...lngs), Math.max(...lngs));
    if (shifts.length === 0) continue;
    isAny = true;
    context.beginPath();
    for (const shift of shifts)
      for (const [i, { lat, lng }] of line.entries()) {
        const [x, y] = [xInFrame(frame, lng + shift), yInFrame(frame, lat)];
        if (i === 0) context.moveTo(x, y);
        else context.lineTo(x, y);
      }
    context.globalAlpha = opacity;
    if (isCased) {
      context.setLineDash([]);
      context.lineWidth = 2 * width;
      context.strokeStyle = INK;
      context.stroke();
    }
    context.setLineDash([...dash]);
    context.lineWidth = width;
    context.strokeStyle = colour;
    context.stroke();
  }
  context.globalAlpha = 1;
  context.setLineDash([]);
  return isAny;
}
