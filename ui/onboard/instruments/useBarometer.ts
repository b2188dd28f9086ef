import { create } from 'zustand';
import { onChangeOf } from '../../core/kit/reportFaults';
import { byNewClock, whenClockIsSet } from '../../core/session/whenClockIsSet';
import { PRESSURE } from '../signalk/applySignalKDelta';
import { isNew } from '../signalk/readingAge';
import { useSignalK } from '../signalk/useSignalK';
import { type PressureSample, withPressure } from './scales';

/**
 * The air pressures that the boat's instruments have measured in the last three hours. Those of a simulated boat aren't
 * recorded.
 */
export const useBarometer = create<readonly PressureSample[]>()(() => []);

/** Records the air pressure, also while the instrument bar is closed. Returns the clean-up. */
export function openBarometer(): () => void {
  const stopRecording = onChangeOf(useSignalK, ({ data }) => {
    const now = Date.now();
    const pascal = data?.connected ? data.environment.outsidePressure : null;
    if (pascal === null || !data || !isNew(data.seenAt, PRESSURE, now)) return;
    useBarometer.setState(withPressure(useBarometer.getState(), pascal, now, data.sources[PRESSURE]), true);
  });
  // Corrects the times of the samples when the clock is set. Otherwise a slow fall of the pressure could look like a steep one.
  const stopAdjusting = whenClockIsSet((byMs) => {
    const now = Date.now();
    const samples = useBarometer.getState();
    useBarometer.setState(
      samples.map((sample) => ({ ...sample, timeMs: byNewClock(sample.timeMs, byMs, now) })),
      true,
    );
  });
  return () => {
    stopRecording();
    stopAdjusting();
  };
}
