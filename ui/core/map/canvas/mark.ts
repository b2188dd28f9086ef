import { type LatLng, shiftsIntoView } from '../../../../common/sphere';
import { boxOfFrame, type Frame, xInFrame, yInFrame } from './mercator';

/** A mark on a canvas, with its position in pixels from the frame's upper left corner. */
export interface Mark<T> {
  /** The object that the mark represents. */
  item: T;
  x: number;
  y: number;
  radius: number;
}

/** The marks of the items that are in the frame. A frame wider than the world shows some items twice. */
export function marksOf<T extends LatLng>(frame: Frame, items: readonly T[], radius: number): Mark<T>[] {
  const view = boxOfFrame(frame);
  const inView = items.filter(({ lat }) => lat >= view.south && lat <= view.north);
  return inView.flatMap((item) =>
    shiftsIntoView(view, item.lng).map((shift) => ({
      item,
      x: xInFrame(frame, item.lng + shift),
      y: yInFrame(frame, item.lat),
      radius,
    })),
  );
}

/** Minimum hit radius, so that small marks are easy to click. */
const REACH_PX = 14;

/** Hit test: all marks at a point, the nearest first. Several can have the same position. */
export function marksAt<T>(marks: readonly Mark<T>[], x: number, y: number, reachPx = REACH_PX): Mark<T>[] {
  const distanceTo = (mark: Mark<T>) => Math.hypot(mark.x - x, mark.y - y);
  return marks
    .filter((mark) => distanceTo(mark) <= Math.max(reachPx, mark.radius))
    .sort((a, b) => distanceTo(a) - distanceTo(b));
}
