import * as v from 'valibot';
import { cachedValue, transientKey } from '../../core/store/storedValue';
import { type BoatReadings, ReportedPosition } from './instrumentSnapshot';
import { NEW_RECEIVER } from './receiverFix';

type Receivers = BoatReadings['receivers'];

const savedPositions = cachedValue(
  transientKey('brivanta-receivers'),
  v.record(v.string(), ReportedPosition),
  {},
);

const MAX_SAVED_AGE_MS = 24 * 3_600_000;

/** Saves the last positions of the receivers, so that one that hangs doesn't count as new after a restart. */
export const saveReceivers = (receivers: Receivers) =>
  savedPositions.write(
    Object.fromEntries(
      Object.entries(receivers).flatMap(([source, { position }]) => (position ? [[source, position]] : [])),
    ),
  );

/** The receivers as they were before a restart. */
export function receiversBeforeStart(): Receivers {
  const now = Date.now();
  return Object.fromEntries(
    Object.entries(savedPositions.read())
      .filter(([, { timeMs }]) => Math.abs(now - timeMs) < MAX_SAVED_AGE_MS)
      .map(([source, position]) => [source, { ...NEW_RECEIVER, position }]),
  );
}
