import { type LatLng, shiftsIntoView } from '../../../../common/sphere';
import { boxOfFrame, type Frame, xInFrame, yInFrame } from './mercator';

/** Squares of so many degrees round their places. */
export interface GridCells {
  places: readonly (LatLng & { colour: string })[];
  stepDeg: number;
  opacity: number;
}

export function paintCells(
  context: CanvasRenderingContext2D,
  frame: Frame,
  { places, stepDeg, opacity }: GridCells,
) {
  const view = boxOfFrame(frame);
  const half = stepDeg / 2;
  context.globalAlpha = opacity;
  for (const { lat, lng, colour } of places) {
    if (lat + half < view.south || lat - half > view.north) continue;
    // Whole pixels, or neighbours would show a seam.
    const top = Math.round(yInFrame(frame, lat + half));
    const height = Math.round(yInFrame(frame, lat - half)) - top;
    context.fillStyle = colour;
    for (const shift of shiftsIntoView(view, lng - half, lng + half)) {
      const left = Math.round(xInFrame(frame, lng + shift - half));
      context.fillRect(left, top, Math.round(xInFrame(frame, lng + shift + half)) - left, height);
    }
  }
  context.globalAlpha = 1;
}
