import * as v from 'valibot';
import { create } from 'zustand';
import { type Alarm, setAlarm, silenceAlarm } from '../../core/alarm/alarms';
import { onChangeOf } from '../../core/kit/reportFaults';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { showTab } from '../../core/session/useSidebar';
import { whenClockIsSet } from '../../core/session/whenClockIsSet';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { useAnchorAlarm } from '../anchor/useAnchorAlarm';
import { useManOverboard } from '../mob/useManOverboard';
import { grounding } from '../texts';
import {
  AT_REST,
  afterLook,
  GROUNDING_MOVING_SOG_KN,
  GroundingSettings,
  isStillThere,
  type Motion,
  Stop,
} from './standstill';

/** Nothing that wakes anybody: a boat that lies still may just have moored. */
export const AGROUND: Alarm = {
  id: 'aground',
  urgency: 10,
  strip: {
    text: grounding.suspected,
    answer: {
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
/** Where the boat is aground, for as long as it is. */
const storedStop = storedValue<Stop | null>(transientKey(KEYS.stop), v.nullable(Stop), null);

interface GroundingDetection extends Motion {
  settings: GroundingSettings;
  /** For how long the boat had stood still at the last look. */
  stationarySec: number;
}

/** Suspects a grounding from the boat's speed alone. */
export const useGroundingDetection = create<GroundingDetection>()(() => ({
  ...AT_REST,
  settings: storedSettings.read(),
  stationarySec: 0,
}));

const set = useGroundingDetection.setState;

/** Aground when the program ended; whether the boat still lies there shows with its first position. */
let before: Stop | null = null;

function setMotion(motion: Motion) {
  const was = useGroundingDetection.getState();
  set({ ...motion, stationarySec: motion.stop ? Math.floor((Date.now() - motion.stop.at) / 1000) : 0 });
  // Whoever picks somebody up lies still, and needs no strip that moves everything down.
  setAlarm(AGROUND, motion.detected && useManOverboard.getState().event === null);
  if (motion.detected === was.detected || useBoat.getState().isSimulated) return;
  if (motion.detected) storedStop.write(motion.stop);
  else storedStop.remove();
}

function look() {
  const { settings, ...motion } = useGroundingDetection.getState();
  const boat = useBoat.getState();
  const now = Date.now();
  const at = positionNow({ newest: boat.position }, now);
  const anchor = useAnchorAlarm.getState();
  const isAnchored = anchor.anchor !== null && !anchor.isDragging;
  if (!settings.enabled || isAnchored) {
    const isUnderWay = at !== null && boat.speed !== null && boat.speed > GROUNDING_MOVING_SOG_KN;
    const isDismissed = motion.isDismissed && !isUnderWay;
    if (motion.stop || isDismissed !== motion.isDismissed)
      setMotion({ ...motion, isDismissed, stop: null, detected: false });
    return;
  }
  if (!at || boat.speed === null) {
    // Nobody knows whether she lies still meanwhile.
    if (motion.stop && !motion.detected) setMotion({ ...motion, stop: null });
    return;
  }
  if (before) {
    const stop = isStillThere(before, at) ? before : null;
    if (!stop) storedStop.remove();
    before = null;
    if (stop) Object.assign(motion, { stop, hasMoved: true, detected: true });
  }
  setMotion(afterLook(motion, { speedKn: boat.speed, at }, settings, now));
}

export function updateSettings(changed: Partial<GroundingSettings>): void {
  set(({ settings }) => ({ settings: { ...settings, ...changed } }));
  if (!useBoat.getState().isSimulated) storedSettings.write(useGroundingDetection.getState().settings);
  look();
}

/** The boat lies there on purpose. It is watched again once it has moved. */
export const dismiss = () =>
  setMotion({ ...useGroundingDetection.getState(), isDismissed: true, detected: false });

/** Another window suspects a grounding, or the sailor has answered there. */
function takeStop() {
  if (useBoat.getState().isSimulated) return;
  const { detected, ...motion } = useGroundingDetection.getState();
  const stop = storedStop.read();
  if (stop && !detected) {
    before = stop;
    look();
  } else if (!stop && detected) setMotion({ ...motion, isDismissed: true, detected: false });
}

const GROUNDING_CHECK_INTERVAL_MS = 5000;

/** Watches the boat's speed. Returns the clean-up. */
export function openGrounding(): () => void {
  before = storedStop.read();
  const timer = setInterval(look, GROUNDING_CHECK_INTERVAL_MS);
  const unfollow = whenClockIsSet((byMs) => {
    const moved = (stop: Stop | null) => stop && { ...stop, at: stop.at + byMs };
    before = moved(before);
    const { stop, detected } = useGroundingDetection.getState();
    set({ stop: moved(stop) });
    if (!useBoat.getState().isSimulated && (before || detected)) storedStop.write(before ?? moved(stop));
    look();
  });
  const unfollowStop = followOtherWindows(KEYS.stop, takeStop);
  const unfollowSettings = followOtherWindows(KEYS.settings, () => {
    if (!useBoat.getState().isSimulated) set({ settings: storedSettings.read() });
  });
  // While the anchor comes up, the boat lies where it held: it is watched again once it has moved.
  const unfollowAnchor = onChangeOf(useAnchorAlarm, ({ anchor }, was) => {
    if (was.anchor && !anchor && !was.isDragging) set({ hasMoved: false });
  });
  const unsubscribe = onChangeOf(useBoat, ({ isSimulated, speed }, was) => {
    if (isSimulated !== was.isSimulated) {
      // Neither boat's movement says anything of the other one.
      set({ ...AT_REST, settings: storedSettings.read(), stationarySec: 0 });
      setAlarm(AGROUND, false);
      before = isSimulated ? null : storedStop.read();
    }
    if (speed !== was.speed) look();
  });
  return () => {
    clearInterval(timer);
    unfollow();
    unfollowStop();
    unfollowSettings();
    unfollowAnchor();
    unsubscribe();
    setAlarm(AGROUND, false);
  };
}
