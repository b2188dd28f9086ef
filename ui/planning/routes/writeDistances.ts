import { type LatLng, longitudeDifference } from '../../../common/sphere';
import { INK, type OccupiedSpace, type Rectangle } from '../../core/map/canvas/chartText';
import { legibleLine } from '../../core/map/canvas/legibleLine';
import { marksOf } from '../../core/map/canvas/mark';
import { type Frame, yInFrame } from '../../core/map/canvas/mercator';
import type { SafeLeg } from '../passage/useSafeLegs';
import { legDistances, MIN_LABELLED_LEG_PX } from './legDistances';

const LABEL_PX = 18;

/** A rectangle with its centre at a point. */
export const boxAround = ({ x, y }: { x: number; y: number }, width: number, height: number): Rectangle => ({
  left: x - width / 2,
  top: y - height / 2,
  width,
  height,
});

/** The length of a leg on the chart, in pixels. */
export function legPx(frame: Frame, from: LatLng, to: LatLng): number {
  const widthPx = (longitudeDifference(from.lng, to.lng) / 360) * frame.worldPx;
  return Math.hypot(widthPx, yInFrame(frame, to.lat) - yInFrame(frame, from.lat));
}

/** Writes each leg's distance at its middle, where there is room. */
export function writeDistances(
  context: CanvasRenderingContext2D,
  frame: Frame,
  waypoints: readonly LatLng[],
  safeLegs: readonly SafeLeg[],
  colour: string,
  room: OccupiedSpace,
) {
  const legs = legDistances(waypoints, safeLegs).filter(
    ({ from, to }) => legPx(frame, from, to) >= MIN_LABELLED_LEG_PX,
  );
  for (const { item, x, y } of marksOf(frame, legs, 0)) {
    const hasRoom = room.isFree(boxAround({ x, y }, LABEL_PX, LABEL_PX));
    if (hasRoom) writeInBox(context, item.text, x, y, colour, room);
  }
}

/** Writes a text on a dark box. Returns false, without drawing, if the box would overlap another label or mark. */
export function writeInBox(
  context: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  colour: string,
  room: OccupiedSpace,
): boolean {
  const box = boxAround({ x, y }, context.measureText(text).width + 12, LABEL_PX);
  if (!room.isFree(box)) return false;
  room.take(box);
  context.beginPath();
  context.roundRect(box.left, box.top, box.width, box.height, 3);
  context.fillStyle = INK;
  context.fill();
  context.fillStyle = legibleLine(colour, 1).colour;
  context.fillText(text, x, y + 1);
  return true;
}
