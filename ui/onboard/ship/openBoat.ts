import { create } from 'zustand';
import { shallow } from 'zustand/shallow';
import { onChangeOf } from '../../core/kit/reportFaults';
import { type Boat, type BoatPosition, useBoat } from '../../core/session/useBoat';
import type { InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { useInstruments } from '../signalk/useInstruments';
import { useSignalK } from '../signalk/useSignalK';
import { useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import { boatNow, type DeviceFix, hasLivePosition } from './boatNow';
import { reportLeap } from './leap';
import { isAnchorWatched, useRestingPlace } from './restingPlace';
import { NO_TRACK, nextTrack, withMovement } from './track';
import { watchDevice } from './watchDevice';

/** Interval of the updates that don't depend on the instruments. */
const CHECK_MS = 1000;
/** Such an update is skipped if the instruments have caused one within this time. */
const MIN_PAUSE_MS = 200;

type Movement = ReturnType<typeof boatNow>;

/** The real boat. During a demonstration `useBoat` holds the simulated one. Null until `openBoat`. */
const useRealBoat = create<{ boat: Movement | null }>()(() => ({ boat: null }));

export const realBoat = (): Movement | null => useRealBoat.getState().boat;

/** The last position of the real boat, also during a demonstration. */
export function realPosition(): BoatPosition | null {
  const { position, isSimulated } = useBoat.getState();
  return isSimulated ? (realBoat()?.position ?? null) : position;
}

/** Publishes the boat's position and movement to every feature. Returns the clean-up. */
export function openBoat(): () => void {
  let deviceFix: DeviceFix | null = null;
  let stopWatchingDevice: (() => void) | null = null;
  let track = NO_TRACK;
  let updatedAt = 0;
  let positionBeforeLeap: InstrumentSnapshot['positionBeforeLeap'] = null;

  /** Starts or stops watching this computer's position. To save power, it is watched only while the instruments have none. */
  function switchDevice(isNeeded: boolean) {
    if (isNeeded === (stopWatchingDevice !== null)) return;
    stopWatchingDevice?.();
    deviceFix = null;
    stopWatchingDevice = isNeeded
      ? watchDevice((fix) => {
          deviceFix = fix;
        })
      : null;
  }

  function update() {
    const now = Date.now();
    updatedAt = now;
    const { data } = useInstruments.getState();
    const isSimulated = useSimulatedSignalK.getState().data !== null;
    const realData = isSimulated ? useSignalK.getState().data : data;
    const isAtRest = useRestingPlace.getState().place !== null || isAnchorWatched();
    switchDevice(!hasLivePosition(realData, now, isAtRest));
    const measured = boatNow(realData, deviceFix, now, isAtRest);
    track = nextTrack(track, measured, now);
    const real = withMovement(measured, track, now);
    useRealBoat.setState({ boat: real });
    if (realData && realData.positionBeforeLeap !== positionBeforeLeap) reportLeap(realData);
    positionBeforeLeap = realData?.positionBeforeLeap ?? null;
    const before = useBoat.getState();
    const boat: Boat = { ...(isSimulated ? boatNow(data, null, now) : real), isSimulated };
    boat.position = samePosition(before.position, boat.position);
    boat.newest = samePosition(before.newest, boat.newest);
    if (!shallow(before, boat)) useBoat.setState(boat);
  }

  update();
  const unsubscribe = onChangeOf(useInstruments, update);
  // Updates even if the instruments report nothing: their last position ages, and this computer may report a new one.
  const timer = setInterval(() => {
    if (Date.now() - updatedAt >= MIN_PAUSE_MS) update();
  }, CHECK_MS);
  return () => {
    unsubscribe();
    clearInterval(timer);
    switchDevice(false);
  };
}

const SAME_TIME_MS = 5000;

/** Returns the old record when only the time has changed by a few seconds, so that a boat at rest redraws nothing. */
function samePosition(before: BoatPosition | null, now: BoatPosition | null): BoatPosition | null {
  if (!before || !now || Math.abs(now.at - before.at) >= SAME_TIME_MS) return now;
  return shallow(before, { ...now, at: before.at }) ? before : now;
}
