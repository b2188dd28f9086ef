import { onChangeOf } from '../../../core/kit/reportFaults';
import { pause } from '../../../core/net/pause';
import { showTime, showTimesOf } from '../../../core/session/useShown';
import { reportProblem, useProblems } from '../../../core/store/problems';
import { type GribFile, gribStepValidTimeMs } from '../decode/gribFile';
import { gribFiles } from '../texts';
import { onFilesInUseElsewhere } from './filesInUse';
import { deleteUnlistedGribs } from './gribCache';
import { useGribStack } from './useGribStack';

/** The valid times of a file, each once. An ensemble has a step for each member. */
const validTimesOf = ({ timeSteps }: GribFile) => [...new Set(timeSteps.map(gribStepValidTimeMs))];

const RETRY_MS = 30_000;

/** Reads cached files, and repeats that until it works. */
async function readFiles(read: () => Promise<void>, signal: AbortSignal) {
  while (!signal.aborted) {
    try {
      await read();
      return useProblems.getState().putAway('grib-restore');
    } catch (error) {
      console.warn('[grib-cache]', error);
      reportProblem({ id: 'grib-restore', text: gribFiles.notRead });
    }
    await pause(RETRY_MS, signal).catch(() => {});
  }
}

/**
 * Restores the last session's GRIB files, follows those of other windows, and sets the times of the chart's time slider whenever
 * another file comes into use. Returns the unsubscribe function.
 */
export function subscribeToGribFile(): () => void {
  const unsubscribe = onChangeOf(useGribStack, ({ stack, gribFile }, before) => {
    if (gribFile !== before.gribFile) showTimesOf(gribFile && validTimesOf(gribFile));
    // A new file is first shown at the present time, not at the first hour of its run.
    if (gribFile && stack[0] !== before.stack[0]) showTime(Date.now());
  });
  const session = new AbortController();
  const { restoreGribs, followOtherWindow } = useGribStack.getState();
  void readFiles(restoreGribs, session.signal);
  const stopFollowing = onFilesInUseElsewhere(() => void readFiles(followOtherWindow, session.signal));
  deleteUnlistedGribs().catch((error) =>
    console.warn('[grib-cache] Deleted files still take up space:', error),
  );
  return () => {
    unsubscribe();
    stopFollowing();
    session.abort();
  };
}
