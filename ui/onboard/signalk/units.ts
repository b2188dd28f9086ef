/** From the units of Signal K to those that a sailor reads. */

import { KNOTS_PER_MPS } from '../../../common/units';

export const msToKnots = (metresPerSecond: number) => metresPerSecond * KNOTS_PER_MPS;
export const knotsToMs = (knots: number) => knots / KNOTS_PER_MPS;
export const radToDeg = (radians: number) => (radians * 180) / Math.PI;
export const degToRad = (degrees: number) => (degrees * Math.PI) / 180;
export const kelvinToCelsius = (kelvin: number) => kelvin - 273.15;
export const celsiusToKelvin = (celsius: number) => celsius + 273.15;
export const paToHpa = (pascal: number) => pascal / 100;
export const cubicMetresToLitres = (cubicMetres: number) => cubicMetres * 1000;

/** An unknown value stays unknown. */
export const known = <T>(value: number | null | undefined, convert: (value: number) => T): T | null =>
  value === null || value === undefined ? null : convert(value);

/** Any angle as one in [0, 360). */
export const normalizeAngle360 = (degrees: number) => ((degrees % 360) + 360) % 360;

/** Any angle as one above -180, up to 180. */
export function normalizeAngle180(degrees: number): number {
  const angle = normalizeAngle360(degrees);
  return angle > 180 ? angle - 360 : angle;
}
