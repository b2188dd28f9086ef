import type { LatLng } from './sphere';
import { KNOTS_PER_MPS } from './units';

/**
 * What a figure can be at sea. Sensors, transponders and files write "not available" as a number beyond these: it means
 * unknown, never calm or zero.
 */
export const POSSIBLE = {
  windKn: [0, 120 * KNOTS_PER_MPS],
  waveM: [0, 30],
  wavePeriodS: [0, 60],
  currentKn: [0, 12 * KNOTS_PER_MPS],
  seaPressureHpa: [850, 1100],
  airC: [-90, 60],
  waterC: [-5, 50],
  directionDeg: [0, 360],
  /** The highest one that a transponder can tell. */
  shipKn: [0, 102.2],
  /** A transponder says 360 when it knows none. */
  shipCourseDeg: [0, 359.99],
  depthM: [-100, 11_500],
} as const satisfies Record<string, readonly [least: number, most: number]>;
export type Figure = keyof typeof POSSIBLE;

export const isPossible = (figure: Figure, value: number): boolean =>
  value >= POSSIBLE[figure][0] && value <= POSSIBLE[figure][1];

/** The value, or null when it can't be one. */
export const possible = (figure: Figure, value: number | null): number | null =>
  value !== null && isPossible(figure, value) ? value : null;

/** A receiver without satellites says 0, 0 or 91, 181. */
export const isPossiblePlace = ({ lat, lng }: LatLng): boolean =>
  Math.abs(lat) <= 90 && Math.abs(lng) <= 180 && !(lat === 0 && lng === 0);
