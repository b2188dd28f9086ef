import { create } from 'zustand';
import type { Text } from '../../core/i18n/texts';
import { NONE_UNMATCHED, type ReportedShip, type UnmatchedShips } from './shipsWithoutAis';

interface LookoutState {
  /** Number of active calls of `watchCamera`: by open views, and by the session while the detection program runs. */
  cameraWatchers: number;
  /** When the sailor last switched the lookout on; 0 after the page was reloaded. */
  startedAt: number;
  /**
   * Whether `running` in `useShipDetections` is up to date. After a reload of the page it is read from the detection program,
   * which has kept running.
   */
  isRunningSettled: boolean;
  /** Whether the real lookout was on when the demonstration began. */
  ranBeforeDemonstration: boolean;
  isSendingConfig: boolean;
  /** When the camera last had a usable image, or the lookout was off. */
  lastSeeingAt: number;
  /** The reported reason why the camera can't see; null while none is reported. */
  reportedReason: Text | null;
  /** Ships of the last search without an AIS match. */
  unmatchedShips: UnmatchedShips;
  /** Ships without AIS that were reported to the sailor. */
  reportedShips: readonly ReportedShip[];
  /** When AIS last failed or was silent. Afterwards it needs time to hear all ships again. */
  aisFailedAt: number;
}

/** Internal state of the lookout between its checks. The state that views show is in `useShipDetections`. */
export const lookoutState = create<LookoutState>()(() => ({
  cameraWatchers: 0,
  startedAt: 0,
  isRunningSettled: false,
  ranBeforeDemonstration: false,
  isSendingConfig: false,
  lastSeeingAt: 0,
  reportedReason: null,
  unmatchedShips: NONE_UNMATCHED,
  reportedShips: [],
  aisFailedAt: 0,
}));
