import { create } from 'zustand';
import { onChangeOf } from '../../core/kit/reportFaults';
import { byNewClock, whenClockIsSet } from '../../core/session/whenClockIsSet';
import { PRESSURE } from '../signalk/applySignalKDelta';
import { isNew } from '../signalk/readingAge';
import { useSignalK } from '../signalk/useSignalK';
import { type KeptPressure, withPressure } from './scales';

/** What the real boat's barometer has shown in the last three hours, also while the instruments are put away. */
export const useBarometer = create<readonly KeptPressure[]>()(() => []);

/** Records the barometer's readings. Returns the clean-up. */
export function openBarometer(): () => void {
  const stopHearing = onChangeOf(useSignalK, ({ data }) => {
    const now = Date.now();
    const pascal = data?.connected ? data.environment.outsidePressure : null;
    if (pascal === null || !data || !isNew(data.seenAt, PRESSURE, now)) return;
    useBarometer.setState(withPressure(useBarometer.getState(), pascal, now, data.toldBy[PRESSURE]), true);
  });
  // Else a slow fall would become a steep one.
  const stopListening = whenClockIsSet((byMs) => {
    const now = Date.now();
    const readings = useBarometer.getState();
    useBarometer.setState(
      readings.map((reading) => ({ ...reading, at: byNewClock(reading.at, byMs, now) })),
      true,
    );
  });
  return () => {
    stopHearing();
    stopListening();
  };
}
