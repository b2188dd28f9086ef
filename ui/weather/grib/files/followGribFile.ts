import { onChangeOf } from '../../../core/kit/reportFaults';
import { showTime, showTimesOf } from '../../../core/session/useShown';
import { type GribFile, gribStepValidTimeMs } from '../decode/gribFile';
import { useGribStack } from './useGribStack';

/** An ensemble has each of its moments several times. */
const momentsOf = ({ timeSteps }: GribFile) => [...new Set(timeSteps.map(gribStepValidTimeMs))];

/** Brings back the last session's files. The chart can show only the moments that the file in use has. */
export function followGribFile(): () => void {
  const unsubscribe = onChangeOf(useGribStack, ({ stack, gribFile }, before) => {
    if (gribFile !== before.gribFile) showTimesOf(gribFile && momentsOf(gribFile));
    // A file that comes into use shows the present, not the first hour of its run.
    if (gribFile && stack[0] !== before.stack[0]) showTime(Date.now());
  });
  void useGribStack.getState().restoreGribs();
  return unsubscribe;
}
