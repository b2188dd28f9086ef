/** Dials count their angles in degrees, clockwise from the top. */

import { RAD } from '../../../common/angles';

export interface Point {
  x: number;
  y: number;
}

export function onCircle(centre: Point, radius: number, angle: number): Point {
  const turned = angle * RAD;
  const round = (value: number) => Math.round(value * 100) / 100;
  return { x: round(centre.x + radius * Math.sin(turned)), y: round(centre.y - radius * Math.cos(turned)) };
}

/** The path of an arc of less than a whole turn. */
export function arcPath(centre: Point, radius: number, from: number, to: number): string {
  const [start, end] = [onCircle(centre, radius, from), onCircle(centre, radius, to)];
  return `M${start.x} ${start.y}A${radius} ${radius} 0 ${to - from > 180 ? 1 : 0} 1 ${end.x} ${end.y}`;
}

/** The scale runs over two thirds of the circle; the gap is at the bottom. */
const SCALE_START = 240;
const SCALE_SWEEP = 240;

/** Where a fraction of the scale lies, from 0 at the lower left to 1 at the lower right. */
export const scaleAngle = (fraction: number) =>
  SCALE_START + SCALE_SWEEP * Math.max(0, Math.min(1, fraction));
