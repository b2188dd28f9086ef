/** Angles and directions in degrees. */

/** Radians in a degree: `Math.cos(lat * RAD)`. */
export const RAD = Math.PI / 180;

export const degToRad = (degrees: number) => degrees * RAD;
export const radToDeg = (radians: number) => radians / RAD;

/** Normalises an angle to [0, 360). */
export const normalizeAngle360 = (degrees: number) => ((degrees % 360) + 360) % 360;

/** Normalises an angle to (-180, 180]. */
export function normalizeAngle180(degrees: number): number {
  const angle = normalizeAngle360(degrees);
  return angle > 180 ? angle - 360 : angle;
}

/** Degrees between two directions, at most 180. */
export function angleBetween(a: number, b: number): number {
  const turn = Math.abs(a - b) % 360;
  return Math.min(turn, 360 - turn);
}

/**
 * Interpolates between two directions along the shorter arc: halfway between 350 and 10 is 0. The router calls it millions of times,
 * so it divides only where that changes something, and avoids `%`, which is slower still.
 */
export function interpolateAngle(from: number, to: number, fraction: number): number {
  let turn = to - from;
  if (turn >= 180 || turn < -180) turn -= 360 * Math.round(turn / 360);
  const direction = from + turn * fraction;
  return direction >= 0 && direction < 360 ? direction : direction - 360 * Math.floor(direction / 360);
}

/**
 * Interpolates between two vectors, each a length and a direction. Halfway between opposite ones of the same length there is
 * nothing left: a stream that reverses slackens, and doesn't turn through a side.
 */
export function interpolateVector(
  [fromLength, from]: readonly [length: number, direction: number],
  [toLength, to]: readonly [length: number, direction: number],
  fraction: number,
): [length: number, direction: number] {
  const [a, b] = [(1 - fraction) * fromLength, fraction * toLength];
  const east = a * Math.sin(from * RAD) + b * Math.sin(to * RAD);
  const north = a * Math.cos(from * RAD) + b * Math.cos(to * RAD);
  return [Math.hypot(east, north), directionOf(east, north)];
}

/** Direction of a vector, in [0, 360). Without `%`, which would take longer than the rest. */
export function directionOf(east: number, north: number): number {
  const direction = Math.atan2(east, north) / RAD + 360;
  return direction < 360 ? direction : direction - 360;
}
