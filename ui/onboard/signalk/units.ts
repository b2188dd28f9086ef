import { KNOTS_PER_MPS } from '../../../common/units';

// Conversions between the units of Signal K and those that are shown.

export const msToKnots = (metresPerSecond: number) => metresPerSecond * KNOTS_PER_MPS;
export const knotsToMs = (knots: number) => knots / KNOTS_PER_MPS;
export const kelvinToCelsius = (kelvin: number) => kelvin - 273.15;
export const celsiusToKelvin = (celsius: number) => celsius + 273.15;
export const paToHpa = (pascal: number) => pascal / 100;
export const cubicMetresToLitres = (cubicMetres: number) => cubicMetres * 1000;

/** Converts a value; null when it is unknown. */
export const ifKnown = <T>(value: number | null | undefined, convert: (value: number) => T): T | null =>
  value === null || value === undefined ? null : convert(value);
