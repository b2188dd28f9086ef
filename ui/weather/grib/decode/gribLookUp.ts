import { HOUR_MS } from '../../../../common/utcTime';
import {
  type GribField,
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

/** What is taken from another time than the one wanted. */
export const NEAR_MS = 3 * HOUR_MS;

/**
 * The step that a chart shows for a moment; null after the file's last one, of whose weather it knows nothing. Where the
 * step lacks a field that others have, the nearest of those speaks: waves often come more rarely.
 */
export function shownGribStep(file: GribFile, timeMs: number, field?: GribField): GribTimeStep | null {
  const last = file.timeSteps.at(-1);
  if (!last || timeMs > gribStepValidTimeMs(last)) return null;
  const nearest = nearestGribStep(file, timeMs);
  if (!nearest || !field || nearest.fields[field]) return nearest;
  const timeSteps = file.timeSteps.filter(({ fields }) => fields[field]);
  return nearestGribStep({ ...file, timeSteps }, gribStepValidTimeMs(nearest), NEAR_MS) ?? nearest;
}

/** The node nearest to a position; null more than one grid step outside of the grid. */
export function nearestGribNode(step: GribTimeStep, lat: number, lng: number): GribPoint | null {
  const row = nearestGribRow(step.grid, lat);
  const column = nearestGribColumn(step.grid, lng);
  return row === null || column === null ? null : gribNodeAt(step, row, column);
}
