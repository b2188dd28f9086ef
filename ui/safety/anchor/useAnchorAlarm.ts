import { create } from 'zustand';
import { type Alarm, setAlarm, silenceAlarm } from '../../core/alarm/alarms';
import { keepAwake } from '../../core/alarm/keepAwake';
import { askToNotify } from '../../core/alarm/notify';
import { contentLanguage } from '../../core/i18n/language';
import { onChangeOf } from '../../core/kit/reportFaults';
import { offerUndo } from '../../core/kit/undo';
import { setActiveWatch } from '../../core/session/activeWatches';
import { pressTool } from '../../core/session/chartPanels';
import { slowRedraws } from '../../core/session/redrawPace';
import { type BoatPosition, finePosition, unknownSinceMs, useBoat } from '../../core/session/useBoat';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { alarmRecord } from '../alarmRecord';
import { ASLEEP_MS, tellGap } from '../asleep';
import { formatClockTime } from '../formats';
import { anchorAlarm } from '../texts';
import {
  checkedSwing,
  DroppedAnchor,
  horizontalFromSlantDistance,
  NOT_YET_SWUNG,
  RADIUS_M,
  Swing,
  surelyDrags,
} from './anchorWatch';

const beeper: Pick<Alarm, 'urgency' | 'sound' | 'vibrates'> = {
  urgency: 60,
  sound: {
    gain: 0.4,
    tones: [
      [880, 200],
      [0, 150],
    ],
  },
  vibrates: true,
};
const tag = 'anchor-alarm';

export const ANCHOR_DRAGS: Alarm = {
  ...beeper,
  id: 'anchor-drags',
  notification: { title: anchorAlarm.notification, body: anchorAlarm.draggingFar, tag },
  strip: { text: anchorAlarm.draggingBy },
  growsWith: 'metres',
};
export const ANCHOR_BLIND: Alarm = {
  ...beeper,
  id: 'anchor-blind',
  notification: { title: anchorAlarm.notification, body: anchorAlarm.lost, tag },
  strip: { text: anchorAlarm.lost },
};

const KEY = 'brivanta-anchor-alarm';
const stored = alarmRecord(KEY, DroppedAnchor, anchorAlarm.unreadable);
const storedSwing = storedValue(transientKey('brivanta-anchor-swing'), Swing, NOT_YET_SWUNG);

interface AnchorAlarm extends Swing {
  anchor: DroppedAnchor | null;
  isPanelOpen: boolean;
}

/** The anchor watch. One that was set in a demonstration is never stored, and ends with it. */
export const useAnchorAlarm = create<AnchorAlarm>()(() => ({
  anchor: stored.read(),
  isPanelOpen: false,
  ...NOT_YET_SWUNG,
}));

const set = useAnchorAlarm.setState;

function setAnchor(anchor: DroppedAnchor | null) {
  if (!useBoat.getState().isSimulated) {
    if (anchor) stored.write(anchor);
    else {
      stored.remove();
      storedSwing.remove();
    }
    setActiveWatch('anchor', anchor && anchorAlarm.title);
  }
  watchOver(anchor);
}

function watchOver(anchor: DroppedAnchor | null) {
  const { anchor: before } = useAnchorAlarm.getState();
  if (before && before.droppedAt !== anchor?.droppedAt) {
    set({ anchor: null });
    check(); // a new anchor begins without the old one's alarms
  }
  set({ anchor });
  keepAwake('anchor', anchor !== null);
  slowRedraws('anchor', anchor !== null);
  check();
}

/** Another window has set, changed or ended the watch: all of them keep the same. */
function takeStored() {
  const anchor = stored.read();
  setActiveWatch('anchor', anchor && anchorAlarm.title); // which ends a demonstration here
  if (!useBoat.getState().isSimulated) watchOver(anchor);
}

/** Monotonic milliseconds: unaffected when the user sets the clock. */
let checkedAt = performance.now();
let keptAt = 0;
const KEEP_MS = 10_000;

/** Looks where the boat is, and gives or ends the alarms. */
function check() {
  const { anchor, isPanelOpen, ...before } = useAnchorAlarm.getState();
  const now = performance.now();
  const passedMs = now - checkedAt > ASLEEP_MS ? 0 : now - checkedAt;
  checkedAt = now;
  const boat = useBoat.getState();
  const position = finePosition(boat, Date.now());
  const lostMs = unknownSinceMs(boat, Date.now());
  const swing = anchor ? checkedSwing(before, anchor, position, Date.now(), passedMs, lostMs) : NOT_YET_SWUNG;
  set(swing);
  tellGap('anchor-not-watched', anchorAlarm.notWatched, before.lookedAt, swing.lookedAt);
  const { isLost, isSeen, currentDistance, seenAt } = swing;
  const drags = surelyDrags(swing);
  const time = formatClockTime(seenAt, contentLanguage());
  setAlarm(ANCHOR_DRAGS, drags, { metres: Math.round(currentDistance ?? 0), time });
  setAlarm(ANCHOR_BLIND, isLost);
  const isNew = drags !== surelyDrags(before) || isLost !== before.isLost || !(isSeen || isLost);
  if (!anchor || useBoat.getState().isSimulated || !(isNew || now - keptAt > KEEP_MS)) return;
  keptAt = now;
  storedSwing.write(swing);
}

/** Nobody has seen the boat since the program ended: only an alarm that was on says where it was. */
function swingAtStart(): Swing {
  const before = storedSwing.read();
  const currentDistance = before.isDragging ? before.currentDistance : null;
  return { ...before, isSeen: false, currentDistance, maxDistance: currentDistance ?? 0 };
}

const POSITION_WAIT_MS = 5000;

/** Where the boat is, or will soon be known to be; null when no position comes that is good enough. */
export function positionToAnchorAt(): Promise<BoatPosition | null> {
  const found = () => finePosition(useBoat.getState(), Date.now());
  const now = found();
  if (now) return Promise.resolve(now);
  return new Promise((resolve) => {
    const end = (position: BoatPosition | null) => {
      clearTimeout(timer);
      unsubscribe();
      resolve(position);
    };
    const timer = setTimeout(end, POSITION_WAIT_MS, null);
    const unsubscribe = onChangeOf(useBoat, () => {
      const position = found();
      if (position) end(position);
    });
  });
}

/** Swing radius of the chain, when its length and the depth are given; else the radius itself. */
export function dropAnchor(
  latitude: number,
  longitude: number,
  radius = RADIUS_M.first,
  chainLength?: number,
  depth?: number,
  tidalRange?: number,
): void {
  const swings = chainLength !== undefined && chainLength > 0 && depth !== undefined;
  setAnchor({
    latitude,
    longitude,
    radius: swings ? horizontalFromSlantDistance(chainLength, depth, tidalRange ?? 0) : radius,
    droppedAt: new Date().toISOString(),
    ...(swings && { chainLength, depth, tidalRange }),
  });
  void askToNotify();
}

export function weighAnchor(): void {
  const { anchor } = useAnchorAlarm.getState();
  setAnchor(null);
  offerBack(anchor);
}

/** Also in place of one that was set in haste since: the first one knows where the anchor lies. */
function offerBack(anchor: DroppedAnchor | null) {
  const { isSimulated } = useBoat.getState();
  offerUndo({ text: anchorAlarm.weighed }, () => {
    if (useBoat.getState().isSimulated !== isSimulated) return false;
    const { anchor: newer } = useAnchorAlarm.getState();
    setAnchor(anchor);
    if (newer) offerBack(newer);
    return true;
  });
}

export function setRadius(radius: number): void {
  const { anchor } = useAnchorAlarm.getState();
  if (anchor) setAnchor({ ...anchor, radius });
}

export function silence(): void {
  silenceAlarm(ANCHOR_DRAGS.id);
  silenceAlarm(ANCHOR_BLIND.id);
}

/** A set anchor keeps its head over the chart; before that there is one only while the sailor is at it. */
export const toggleAnchorPanel = () => set({ isPanelOpen: pressTool('anchor') });

const ANCHOR_CHECK_INTERVAL_MS = 2000;

/** Watches the anchor, also one that was set before the program ended. Returns the clean-up. */
export function openAnchorAlarm(): () => void {
  checkedAt = performance.now();
  set(swingAtStart());
  setAnchor(useAnchorAlarm.getState().anchor);
  const checkAnchor = () => useAnchorAlarm.getState().anchor && check();
  const timer = setInterval(checkAnchor, ANCHOR_CHECK_INTERVAL_MS);
  const unfollow = followOtherWindows(KEY, takeStored);
  const unsubscribe = onChangeOf(useBoat, ({ isSimulated, newest }, before) => {
    if (!isSimulated && before.isSimulated) setAnchor(stored.read());
    else if (newest !== before.newest) checkAnchor();
  });
  return () => {
    clearInterval(timer);
    unfollow();
    unsubscribe();
    setAlarm(ANCHOR_DRAGS, false);
    setAlarm(ANCHOR_BLIND, false);
    keepAwake('anchor', false);
    slowRedraws('anchor', false);
  };
}
