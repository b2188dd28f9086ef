import {
  GRIB_FIELDS,
  type GribFile,
  type GribTimeStep,
  gribMadeAtMs,
  gribStepValidTimeMs,
  newestGribAge,
} from '../grib/decode/gribFile';
import { extentOf, stepsWith } from './readGribAt';
import { isNewer } from './weatherAge';

// Of ten daily files on board most say nothing more, because a later run of their model does. To find that out value by value takes far
// longer than the weather itself.

interface Period {
  startMs: number;
  endMs: number;
}

const stepsMs = (steps: readonly GribTimeStep[]) =>
  steps.slice(1).map((step, i) => gribStepValidTimeMs(step) - gribStepValidTimeMs(steps[i] ?? step));

/** The period in which a file of the same model tells all that another one can, from a later run; null without any. */
function periodReplaced(older: GribFile, newer: GribFile): Period | null {
  const [age, newestAge] = [newestGribAge(older), newestGribAge(newer)];
  const fetchedAt = Math.min(...newer.timeSteps.map((step) => gribMadeAtMs(newer, step)));
  if (!age.model || age.model !== newestAge.model || !isNewer({ ...newestAge, fetchedAt }, age)) return null;
  if (newer.isIncomplete || extentOf(newer).areas.length > 1) return null;
  const period = { startMs: Number.NEGATIVE_INFINITY, endMs: Number.POSITIVE_INFINITY };
  for (const field of GRIB_FIELDS) {
    const [steps, newerSteps] = [stepsWith(older, field), stepsWith(newer, field)];
    const [grid, newerGrid] = [steps[0]?.grid, newerSteps[0]?.grid];
    if (!grid) continue;
    if (
      !newerGrid ||
      Math.abs(newerGrid.latStep) > Math.abs(grid.latStep) ||
      newerGrid.lngStep > grid.lngStep
    )
      return null;
    // A gale between two steps of the later run can be in the other one.
    if (Math.max(0, ...stepsMs(newerSteps)) > Math.min(...stepsMs(steps))) return null;
    const times = newerSteps.map(gribStepValidTimeMs);
    period.startMs = Math.max(period.startMs, times[0] ?? 0);
    period.endMs = Math.min(period.endMs, times.at(-1) ?? 0);
  }
  return period;
}

const periods = new WeakMap<GribFile, WeakMap<GribFile, Period | null>>();

/** Whether one file leaves another nothing to tell at a time, wherever both have values. */
export function replaces(newer: GribFile, older: GribFile, timeMs: number): boolean {
  const byNewer = periods.get(older) ?? new WeakMap<GribFile, Period | null>();
  periods.set(older, byNewer);
  let period = byNewer.get(newer);
  if (period === undefined) {
    period = newer === older ? null : periodReplaced(older, newer);
    byNewer.set(newer, period);
  }
  return period !== null && timeMs >= period.startMs && timeMs <= period.endMs;
}
