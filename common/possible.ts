import type { LatLng } from './sphere';
import { KNOTS_PER_MPS } from './units';

/**
 * Plausible range of each quantity at sea. Sensors, transponders and files write "not available" as a number outside it,
 * such as -9999: that means unknown, never calm or zero.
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
  /** The highest speed that an AIS transponder can send. */
  shipKn: [0, 102.2],
  /** An AIS transponder sends 360 for "not available". */
  shipCourseDeg: [0, 359.99],
  depthM: [-100, 11_500],
} as const satisfies Record<string, readonly [min: number, max: number]>;
/** A quantity with a plausible range. */
export type Figure = keyof typeof POSSIBLE;

export const isPossible = (figure: Figure, value: number): boolean =>
  value >= POSSIBLE[figure][0] && value <= POSSIBLE[figure][1];

/** The value, or null when it lies outside the plausible range. */
export const possible = (figure: Figure, value: number | null): number | null =>
  value !== null && isPossible(figure, value) ? value : null;

/** Whether a position is a real one. A receiver without a fix sends 0, 0 or 91, 181. */
export const isPossiblePlace = ({ lat, lng }: LatLng): boolean =>
  Math.abs(lat) <= 90 && Math.abs(lng) <= 180 && !(lat === 0 && lng === 0);
