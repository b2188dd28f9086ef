import { type LatLng, shiftsIntoView } from '../../../../common/sphere';
import { boxOfFrame, type Frame, xInFrame, yInFrame } from './mercator';

/** Something on a canvas, in pixels from its frame's corner. */
export interface Mark<T> {
  of: T;
  x: number;
  y: number;
  radius: number;
}

/** Where things stand in the frame; twice when it reaches round the world. */
export function marksOf<T extends LatLng>(frame: Frame, things: readonly T[], radius: number): Mark<T>[] {
  const view = boxOfFrame(frame);
  const inView = things.filter(({ lat }) => lat >= view.south && lat <= view.north);
  return inView.flatMap((of) =>
    shiftsIntoView(view, of.lng).map((shift) => ({
      of,
      x: xInFrame(frame, of.lng + shift),
      y: yInFrame(frame, of.lat),
      radius,
    })),
  );
}

/** Hit radius in pixels: a small mark is easier to meet than to see. */
const REACH_PX = 14;

/** Hit test: all marks at a point, the nearest first, since several can stand at one position. */
export function marksAt<T>(marks: readonly Mark<T>[], x: number, y: number, reachPx = REACH_PX): Mark<T>[] {
  const away = (mark: Mark<T>) => Math.hypot(mark.x - x, mark.y - y);
  return marks
    .filter((mark) => away(mark) <= Math.max(reachPx, mark.radius))
    .sort((a, b) => away(a) - away(b));
}
