import { RAD } from '../../../common/angles';

// Geometry of round dials. Angles are in degrees, clockwise from the top.

export interface Point {
  x: number;
  y: number;
}

/** The point on a circle at an angle. */
export function onCircle(centre: Point, radius: number, angle: number): Point {
  const radians = angle * RAD;
  const round = (value: number) => Math.round(value * 100) / 100;
  return { x: round(centre.x + radius * Math.sin(radians)), y: round(centre.y - radius * Math.cos(radians)) };
}

/** The SVG path of an arc of less than a full circle. */
export function arcPath(centre: Point, radius: number, from: number, to: number): string {
  const start = onCircle(centre, radius, from);
  const end = onCircle(centre, radius, to);
  return `M${start.x} ${start.y}A${radius} ${radius} 0 ${to - from > 180 ? 1 : 0} 1 ${end.x} ${end.y}`;
}

/** A scale takes two thirds of the circle. The gap is at the bottom. */
const SCALE_START = 240;
const SCALE_SWEEP = 240;

/** The angle of a value on the scale, given as a fraction: 0 is at the lower left, 1 at the lower right. */
export const scaleAngle = (fraction: number) =>
  SCALE_START + SCALE_SWEEP * Math.max(0, Math.min(1, fraction));
