import * as v from 'valibot';
import { create } from 'zustand';
import { type Alarm, setAlarm, silenceAlarm } from '../../core/alarm/alarms';
import { onChangeOf } from '../../core/kit/reportFaults';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { showTab } from '../../core/session/useSidebar';
import { whenClockIsSet } from '../../core/session/whenClockIsSet';
import { readDraught } from '../../core/settings/draught';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { isNearLand } from '../../geo/land/landNearby';
import { depthPath, isNew } from '../../onboard/signalk/readingAge';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { useAnchorAlarm } from '../anchor/useAnchorAlarm';
import { useManOverboard } from '../mob/useManOverboard';
import { grounding } from '../texts';
import {
  GroundingSettings,
  INITIAL_MOTION,
  isSamePlace,
  isUnderWay,
  type Motion,
  motionAfterCheck,
  Stop,
} from './standstill';

/** Shown as a strip, without a sound: a boat that lies still may just have moored. */
export const AGROUND: Alarm = {
  id: 'aground',
  urgency: 10,
  strip: {
    text: grounding.suspected,
    mainButton: {
      label: grounding.show,
      press() {
        showTab('safety/grounding');
        silenceAlarm(AGROUND.id);
      },
    },
  },
};

const KEYS = { settings: 'brivanta-grounding', stop: 'brivanta-grounding-since' };
const storedSettings = storedValue(KEYS.settings, GroundingSettings, v.parse(GroundingSettings, {}));
/** Where the boat is aground; null when it isn't. */
const storedStop = storedValue<Stop | null>(transientKey(KEYS.stop), v.nullable(Stop), null);

interface GroundingDetection extends Motion {
  settings: GroundingSettings;
  /** Time for which the boat had stood still at the last check; 0 while it moves. */
  stationarySec: number;
  /**
   * Where the boat was aground when the program ended. Null once a first position has shown whether it still lies there.
   */
  stopBeforeRestart: Stop | null;
}

/** Grounding detection, based on the boat's speed and position. The depth sounder can only rule a grounding out. */
export const useGroundingDetection = create<GroundingDetection>()(() => ({
  ...INITIAL_MOTION,
  settings: storedSettings.read(),
  stationarySec: 0,
  stopBeforeRestart: null,
}));

const set = useGroundingDetection.setState;

/** Sets the new motion, shows or removes the alarm, and stores a new grounding or deletes one that is over. */
function setMotion(motion: Motion) {
  const { detected: wasDetected } = useGroundingDetection.getState();
  set({ ...motion, stationarySec: motion.stop ? Math.floor((Date.now() - motion.stop.at) / 1000) : 0 });
  // A boat that stops to recover somebody isn't aground, and the strip would move the panels that the crew needs.
  setAlarm(AGROUND, motion.detected && useManOverboard.getState().event === null);
  if (motion.detected === wasDetected || useBoat.getState().isSimulated) return;
  if (motion.detected) storedStop.write(motion.stop);
  else storedStop.remove();
}

/** Farther off land than this, a boat that lies still is becalmed, unless the sounder finds the bottom. */
const OFFSHORE_NM = 12;

/** Checks whether the boat moves, stands still or is aground. */
function checkMotion() {
  const { settings, stopBeforeRestart, ...motion } = useGroundingDetection.getState();
  const boat = useBoat.getState();
  const now = Date.now();
  const position = positionNow({ newest: boat.position }, now);
  const anchor = useAnchorAlarm.getState();
  const isAnchored = anchor.anchor !== null && !anchor.isDragging;
  if (!settings.enabled || isAnchored) {
    // The sailor's answer "not aground" stays valid until the boat is under way again.
    const hasLeft =
      position !== null && boat.speed !== null && isUnderWay(motion, { speedKn: boat.speed, position });
    const isDismissed = motion.isDismissed && !hasLeft;
    if (motion.stop || isDismissed !== motion.isDismissed)
      setMotion({ ...motion, isDismissed, stop: null, detected: false });
    return;
  }
  if (!position || boat.speed === null) {
    // Without a position or speed the boat may have moved, so the time for which it has stood still is reset.
    if (motion.stop && !motion.detected) setMotion({ ...motion, stop: null });
    return;
  }
  const isStillAground = stopBeforeRestart !== null && isSamePlace(stopBeforeRestart, position);
  if (stopBeforeRestart) {
    if (!isStillAground) storedStop.remove();
    set({ stopBeforeRestart: null });
  }
  const before = isStillAground
    ? { ...motion, stop: stopBeforeRestart, hasMoved: true, detected: true }
    : motion;
  const belowKeelM = waterBelowKeelM(now);
  const next = motionAfterCheck(before, { speedKn: boat.speed, position, belowKeelM }, settings, now);
  const isBecalmed = next.detected && belowKeelM === null && isNearLand(position, OFFSHORE_NM) === false;
  setMotion(isBecalmed ? { ...next, stop: null, detected: false } : next);
}

/** The water below the keel by the depth sounder, at least; null while the depth is unknown. */
function waterBelowKeelM(now: number): number | null {
  const { data } = useInstruments.getState();
  if (!data || data.environment.depth === null) return null;
  const path = depthPath(data.seenAt);
  if (!isNew(data.seenAt, path, now)) return null;
  // A transducer sits above the keel, by the draught at most.
  return data.environment.depth - (path.endsWith('belowKeel') ? 0 : readDraught().draughtM);
}

export function updateSettings(changed: Partial<GroundingSettings>): void {
  set(({ settings }) => ({ settings: { ...settings, ...changed } }));
  if (!useBoat.getState().isSimulated) storedSettings.write(useGroundingDetection.getState().settings);
  checkMotion();
}

/** Dismisses a suspected grounding. The detection resumes once the boat has moved. */
export const dismiss = () =>
  setMotion({ ...useGroundingDetection.getState(), isDismissed: true, detected: false });

/** Adopts what happened in another window: a grounding was suspected or dismissed. */
function followStoredStop() {
  if (useBoat.getState().isSimulated) return;
  const { detected, ...motion } = useGroundingDetection.getState();
  const stop = storedStop.read();
  if (stop && !detected) {
    set({ stopBeforeRestart: stop }); // checked like a stop from before a restart
    checkMotion();
  } else if (!stop && detected) setMotion({ ...motion, isDismissed: true, detected: false });
}

const GROUNDING_CHECK_INTERVAL_MS = 5000;

/** Starts the grounding detection. Returns the clean-up. */
export function openGrounding(): () => void {
  set({ stopBeforeRestart: storedStop.read() });
  const timer = setInterval(checkMotion, GROUNDING_CHECK_INTERVAL_MS);
  const unsubscribeFromClock = whenClockIsSet((byMs) => {
    const byNewClock = (stop: Stop | null) => stop && { ...stop, at: stop.at + byMs };
    const { detected, ...before } = useGroundingDetection.getState();
    const stop = byNewClock(before.stop);
    const stopBeforeRestart = byNewClock(before.stopBeforeRestart);
    set({ stop, stopBeforeRestart });
    if (!useBoat.getState().isSimulated && (stopBeforeRestart || detected))
      storedStop.write(stopBeforeRestart ?? stop);
    checkMotion();
  });
  const unsubscribeFromStop = followOtherWindows(KEYS.stop, followStoredStop);
  const unsubscribeFromSettings = followOtherWindows(KEYS.settings, () => {
    if (!useBoat.getState().isSimulated) set({ settings: storedSettings.read() });
  });
  // While the anchor is being weighed the boat still lies in its place, but isn't aground: the detection resumes once
  // the boat has moved.
  const unsubscribeFromAnchor = onChangeOf(useAnchorAlarm, ({ anchor }, before) => {
    if (before.anchor && !anchor && !before.isDragging) set({ hasMoved: false, place: null });
  });
  const unsubscribeFromBoat = onChangeOf(useBoat, ({ isSimulated, speed }, before) => {
    if (isSimulated !== before.isSimulated) {
      // The real and the simulated boat move independently, so the detection starts anew.
      set({
        ...INITIAL_MOTION,
        settings: storedSettings.read(),
        stationarySec: 0,
        stopBeforeRestart: isSimulated ? null : storedStop.read(),
      });
      setAlarm(AGROUND, false);
    }
    if (speed !== before.speed) checkMotion();
  });
  return () => {
    clearInterval(timer);
    unsubscribeFromClock();
    unsubscribeFromStop();
    unsubscribeFromSettings();
    unsubscribeFromAnchor();
    unsubscribeFromBoat();
    setAlarm(AGROUND, false);
  };
}
