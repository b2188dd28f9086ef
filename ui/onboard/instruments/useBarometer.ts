import { create } from 'zustand';
import { onChangeOf } from '../../core/kit/reportFaults';
import { PRESSURE } from '../signalk/applySignalKDelta';
import { isNew } from '../signalk/readingAge';
import { useSignalK } from '../signalk/useSignalK';
import { type KeptPressure, withPressure } from './scales';

/** What the real boat's barometer has shown in the last three hours, also while the instruments are put away. */
export const useBarometer = create<readonly KeptPressure[]>()(() => []);

/** Records the barometer's readings. Returns the clean-up. */
export const openBarometer = (): (() => void) =>
  onChangeOf(useSignalK, ({ data }) => {
    const now = Date.now();
    const pascal = data?.connected ? data.environment.outsidePressure : null;
    if (pascal === null || !data || !isNew(data.seenAt, PRESSURE, now)) return;
    useBarometer.setState(withPressure(useBarometer.getState(), pascal, now, data.toldBy[PRESSURE]), true);
  });
