import {
  type GribFile,
  type GribPoint,
  type GribTimeStep,
  gribNodeAt,
  gribStepValidTimeMs,
} from './gribFile';
import { nearestGribColumn, nearestGribRow } from './gribGrid';

/** The step whose time is nearest, the first of equal ones; null when none lies within the distance. */
export function nearestGribStep(
  { timeSteps }: GribFile,
  timeMs: number,
  withinMs = Number.POSITIVE_INFINITY,
): GribTimeStep | null {
  let nearest: GribTimeStep | null = null;
  let least = withinMs;
  for (const step of timeSteps) {
    const distance = Math.abs(gribStepValidTimeMs(step) - timeMs);
    if (distance < least || (nearest === null && distance === least)) {
      nearest = step;
      least = distance;
    }
  }
  return nearest;
}

/** The node nearest to a position; null more than one grid step outside of the grid. */
export function nearestGribNode(step: GribTimeStep, lat: number, lng: number): GribPoint | null {
  const row = nearestGribRow(step.grid, lat);
  const column = nearestGribColumn(step.grid, lng);
  return row === null || column === null ? null : gribNodeAt(step, row, column);
}

/** What a file says about a place and time, or null where it says nothing: outside of its area or its times. */
export function gribPointAt(file: GribFile, lat: number, lng: number, timeMs: number): GribPoint | null {
  const times = file.timeSteps.map(gribStepValidTimeMs);
  if (!(timeMs >= Math.min(...times) && timeMs <= Math.max(...times))) return null;
  const step = nearestGribStep(file, timeMs);
  return step && nearestGribNode(step, lat, lng);
}

/** Knots, and degrees that the wind comes from; null where the file has no wind. */
export function gribWindAt(
  file: GribFile,
  lat: number,
  lng: number,
  timeMs: number,
): { speed: number; direction: number } | null {
  const { windSpeed, windDir } = gribPointAt(file, lat, lng, timeMs) ?? {};
  return windSpeed === undefined || windDir === undefined ? null : { speed: windSpeed, direction: windDir };
}
