import { onChangeOf } from '../../../core/kit/reportFaults';
import { showTime, showTimesOf } from '../../../core/session/useShown';
import { type GribFile, gribStepValidTimeMs } from '../decode/gribFile';
import { deleteUnlistedGribs } from './gribCache';
import { useGribStack } from './useGribStack';

/** The valid times of a file, each once. An ensemble has a step for each member. */
const validTimesOf = ({ timeSteps }: GribFile) => [...new Set(timeSteps.map(gribStepValidTimeMs))];

/**
 * Restores the last session's GRIB files, and sets the times of the chart's time slider whenever another file comes into use.
 * Returns the unsubscribe function.
 */
export function subscribeToGribFile(): () => void {
  const unsubscribe = onChangeOf(useGribStack, ({ stack, gribFile }, before) => {
    if (gribFile !== before.gribFile) showTimesOf(gribFile && validTimesOf(gribFile));
    // A new file is first shown at the present time, not at the first hour of its run.
    if (gribFile && stack[0] !== before.stack[0]) showTime(Date.now());
  });
  void useGribStack.getState().restoreGribs();
  deleteUnlistedGribs().catch((error) =>
    console.warn('[grib-cache] Deleted files still take up space:', error),
  );
  return unsubscribe;
}
