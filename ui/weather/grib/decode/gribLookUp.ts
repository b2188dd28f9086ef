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

/** The time step nearest to a time, the first of equally near ones; null when none is within `withinMs`. */
export function nearestGribStep(
  { timeSteps }: Pick<GribFile, 'timeSteps'>,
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

/** Values that a time step lacks are taken from the nearest step that has them, if it is within this time. */
export const NEAR_MS = 3 * HOUR_MS;

/**
 * The time step that a chart shows for a time; null after the file's last one. If it lacks `field`, the nearest step that has
 * it is used instead, since waves often have fewer steps.
 */
export function shownGribStep(file: GribFile, timeMs: number, field?: GribField): GribTimeStep | null {
  const last = file.timeSteps.at(-1);
  if (!last || timeMs > gribStepValidTimeMs(last)) return null;
  const nearest = nearestGribStep(file, timeMs);
  if (!nearest || !field || nearest.fields[field]) return nearest;
  const timeSteps = file.timeSteps.filter(({ fields }) => fields[field]);
  return nearestGribStep({ ...file, timeSteps }, gribStepValidTimeMs(nearest), NEAR_MS) ?? nearest;
}

/** The nearest node to a position; null if the position is more than one row or column outside the grid. */
export function nearestGribNode(step: GribTimeStep, lat: number, lng: number): GribPoint | null {
  const row = nearestGribRow(step.grid, lat);
  const column = nearestGribColumn(step.grid, lng);
  return row === null || column === null ? null : gribNodeAt(step, row, column);
}
