import { shallow } from 'zustand/shallow';
import { onChangeOf } from '../../core/kit/reportFaults';
import { type Boat, type BoatPosition, useBoat } from '../../core/session/useBoat';
import type { InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { useInstruments } from '../signalk/useInstruments';
import { useSignalK } from '../signalk/useSignalK';
import { useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import { boatNow, type DeviceFix, hasLivePosition } from './boatNow';
import { reportLeap } from './leap';
import { watchDevice } from './watchDevice';

/** Throttle: at most five changes a second, the rate at which the instruments update. */
const PAUSE_MS = 200;
const CHECK_MS = 1000;

type Movement = ReturnType<typeof boatNow>;
let real: Movement | null = null;

/** The real boat, also while a demonstration has taken its place in `useBoat`. Null before the window is open. */
export const realBoat = (): Movement | null => real;

/** Where the real boat last was, also while a demonstration runs. */
export function realPosition(): BoatPosition | null {
  const { position, isSimulated } = useBoat.getState();
  return isSimulated ? (real?.position ?? null) : position;
}

/** Publishes the boat's position and movement to every feature. Returns the clean-up. */
export function openBoat(): () => void {
  let fix: DeviceFix | null = null;
  let stopWatching: (() => void) | null = null;
  let toldAt = 0;
  let left: InstrumentSnapshot['positionBeforeLeap'] = null;

  /** This computer's position is asked for only while the instruments have none: a GPS receiver uses power. */
  function watch(isWanted: boolean) {
    if (isWanted === (stopWatching !== null)) return;
    stopWatching?.();
    fix = null;
    stopWatching = isWanted
      ? watchDevice((found) => {
          fix = found;
        })
      : null;
  }

  function tell() {
    const now = Date.now();
    toldAt = now;
    const { data } = useInstruments.getState();
    const isSimulated = useSimulatedSignalK.getState().data !== null;
    const own = isSimulated ? useSignalK.getState().data : data;
    watch(!hasLivePosition(own, now));
    real = boatNow(own, fix, now);
    if (own && own.positionBeforeLeap !== left) reportLeap(own);
    left = own?.positionBeforeLeap ?? null;
    const before = useBoat.getState();
    const boat: Boat = { ...(isSimulated ? boatNow(data, null, now) : real), isSimulated };
    boat.position = samePosition(before.position, boat.position);
    boat.newest = samePosition(before.newest, boat.newest);
    if (!shallow(before, boat)) useBoat.setState(boat);
  }

  tell();
  const unsubscribe = onChangeOf(useInstruments, tell);
  // When the instruments are silent, their position still grows old, and this computer may report a new one.
  const timer = setInterval(() => Date.now() - toldAt >= PAUSE_MS && tell(), CHECK_MS);
  return () => {
    unsubscribe();
    clearInterval(timer);
    watch(false);
  };
}

const SAME_TIME_MS = 5000;

/** For a boat at rest the record stays the same, and its time is renewed only every few seconds. */
function samePosition(before: BoatPosition | null, now: BoatPosition | null): BoatPosition | null {
  if (!before || !now || Math.abs(now.at - before.at) >= SAME_TIME_MS) return now;
  return shallow(before, { ...now, at: before.at }) ? before : now;
}
