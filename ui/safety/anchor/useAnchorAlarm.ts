import { create } from 'zustand';
import { type Alarm, setAlarm, silenceAlarm } from '../../core/alarm/alarms';
import { keepAwake } from '../../core/alarm/keepAwake';
import { askToNotify } from '../../core/alarm/notify';
import { contentLanguage } from '../../core/i18n/language';
import { onChangeOf } from '../../core/kit/reportFaults';
import { offerUndo } from '../../core/kit/undo';
import { setActiveWatch } from '../../core/session/activeWatches';
import { pressTool } from '../../core/session/chartPanels';
import { useRedrawPace } from '../../core/session/redrawPace';
import { type BoatPosition, finePosition, lostForMs, useBoat } from '../../core/session/useBoat';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { alarmRecord } from '../alarmRecord';
import { formatClockTime } from '../formats';
import { ASLEEP_MS, reportGap } from '../reportGap';
import { anchorAlarm } from '../texts';
import {
  DroppedAnchor,
  INITIAL_SWING,
  isDragConfirmed,
  RADIUS_M,
  Swing,
  swingAfterCheck,
  swingRadius,
} from './anchorWatch';

const BEEPING: Pick<Alarm, 'urgency' | 'sound' | 'vibrates'> = {
  urgency: 60,
  sound: {
    gain: 0.4,
    // Hertz and milliseconds; 0 Hz is a pause.
    tones: [
      [880, 200],
      [0, 150],
    ],
  },
  vibrates: true,
};
const NOTIFICATION_TAG = 'anchor-alarm';

export const ANCHOR_DRAGS: Alarm = {
  ...BEEPING,
  id: 'anchor-drags',
  notification: { title: anchorAlarm.notification, body: anchorAlarm.draggingFar, tag: NOTIFICATION_TAG },
  strip: { text: anchorAlarm.draggingBy },
  growsWith: 'metres', // a silenced alarm sounds again when the boat has drifted much farther
};
export const ANCHOR_POSITION_LOST: Alarm = {
  ...BEEPING,
  id: 'anchor-blind',
  notification: { title: anchorAlarm.notification, body: anchorAlarm.lost, tag: NOTIFICATION_TAG },
  strip: { text: anchorAlarm.lost },
};

const KEY = 'brivanta-anchor-alarm';
const storedAnchor = alarmRecord(KEY, DroppedAnchor, anchorAlarm.unreadable);
const storedSwing = storedValue(transientKey('brivanta-anchor-swing'), Swing, INITIAL_SWING);

interface AnchorAlarm extends Swing {
  anchor: DroppedAnchor | null;
  isPanelOpen: boolean;
  /** When the position was last checked, in monotonic milliseconds. */
  checkedAtMs: number;
  /** When the result of a check was last stored, in monotonic milliseconds. */
  storedAtMs: number;
}

/** Store of the anchor watch. A watch set in a demonstration is never stored, and ends with the demonstration. */
export const useAnchorAlarm = create<AnchorAlarm>()(() => ({
  anchor: storedAnchor.read(),
  isPanelOpen: false,
  checkedAtMs: performance.now(),
  storedAtMs: 0,
  ...INITIAL_SWING,
}));

const set = useAnchorAlarm.setState;

/** Sets, changes or ends the watch, and stores that unless it is a demonstration. */
function setAnchor(anchor: DroppedAnchor | null) {
  if (!useBoat.getState().isSimulated) {
    if (anchor) storedAnchor.write(anchor);
    else {
      storedAnchor.remove();
      storedSwing.remove();
    }
    setActiveWatch('anchor', anchor && anchorAlarm.title);
  }
  applyAnchor(anchor);
}

/** Begins to watch this anchor; null ends the watch. */
function applyAnchor(anchor: DroppedAnchor | null) {
  const { anchor: before } = useAnchorAlarm.getState();
  if (before && before.droppedAt !== anchor?.droppedAt) {
    set({ anchor: null });
    check(); // a new anchor begins without the old one's alarms
  }
  set({ anchor });
  keepAwake('anchor', anchor !== null);
  useRedrawPace.setState({ anchor: anchor !== null });
  check();
}

/** Adopts the stored anchor after another window has set, changed or ended the watch. */
function followStoredAnchor() {
  const anchor = storedAnchor.read();
  setActiveWatch('anchor', anchor && anchorAlarm.title); // an active watch ends a demonstration in this window
  if (!useBoat.getState().isSimulated) applyAnchor(anchor);
}

const STORE_INTERVAL_MS = 10_000;

/** Checks the boat's distance from the anchor, and starts or ends the alarms. */
function check() {
  const { anchor, isPanelOpen, checkedAtMs, storedAtMs, ...before } = useAnchorAlarm.getState();
  const monotonicMs = performance.now();
  const sinceCheckMs = monotonicMs - checkedAtMs;
  const passedMs = sinceCheckMs > ASLEEP_MS ? 0 : sinceCheckMs;
  const boat = useBoat.getState();
  const position = finePosition(boat, Date.now());
  const lostMs = lostForMs(boat, Date.now());
  const swing = anchor
    ? swingAfterCheck(before, anchor, position, Date.now(), passedMs, lostMs)
    : INITIAL_SWING;
  set({ ...swing, checkedAtMs: monotonicMs });
  reportGap('anchor-not-watched', anchorAlarm.notWatched, before.lookedAt, swing.lookedAt);
  const { isLost, isSeen, currentDistance, seenAt } = swing;
  const isDragging = isDragConfirmed(swing);
  const time = formatClockTime(seenAt, contentLanguage());
  setAlarm(ANCHOR_DRAGS, isDragging, { metres: Math.round(currentDistance ?? 0), time });
  setAlarm(ANCHOR_POSITION_LOST, isLost);
  const hasAlarmChanged = isDragging !== isDragConfirmed(before) || isLost !== before.isLost;
  // Until the alarm for a missing position sounds, each check is stored, so that a restart doesn't delay it.
  const isMissing = !isSeen && !isLost;
  const isStoreDue = hasAlarmChanged || isMissing || monotonicMs - storedAtMs > STORE_INTERVAL_MS;
  if (!anchor || boat.isSimulated || !isStoreDue) return;
  set({ storedAtMs: monotonicMs });
  storedSwing.write(swing);
}

/**
 * The result of the last check before a restart. Its distance is outdated, so it is kept only if an alarm continues.
 */
function swingAtStart(): Swing {
  const before = storedSwing.read();
  const currentDistance = before.isDragging ? before.currentDistance : null;
  return { ...before, isSeen: false, currentDistance, maxDistance: currentDistance ?? 0 };
}

const POSITION_WAIT_MS = 5000;

/** Waits for a position of the boat that is accurate enough; null when none comes within five seconds. */
export function positionToAnchorAt(): Promise<BoatPosition | null> {
  const finePositionNow = () => finePosition(useBoat.getState(), Date.now());
  const now = finePositionNow();
  if (now) return Promise.resolve(now);
  return new Promise((resolve) => {
    const end = (position: BoatPosition | null) => {
      clearTimeout(timer);
      unsubscribe();
      resolve(position);
    };
    const timer = setTimeout(end, POSITION_WAIT_MS, null);
    const unsubscribe = onChangeOf(useBoat, () => {
      const position = finePositionNow();
      if (position) end(position);
    });
  });
}

/** Starts the watch. With a chain's length and the depth given, the boat's swing radius replaces `radius`. */
export function dropAnchor(
  latitude: number,
  longitude: number,
  radius = RADIUS_M.initial,
  chainLength?: number,
  depth?: number,
  tidalRange?: number,
  loaM?: number,
): void {
  const hasChain = chainLength !== undefined && chainLength > 0 && depth !== undefined;
  setAnchor({
    latitude,
    longitude,
    radius: hasChain ? swingRadius(chainLength, depth, tidalRange ?? 0, loaM) : radius,
    droppedAt: new Date().toISOString(),
    ...(hasChain && { chainLength, depth, tidalRange }),
  });
  void askToNotify();
}

export function weighAnchor(): void {
  const { anchor } = useAnchorAlarm.getState();
  setAnchor(null);
  offerUndoOfWeighing(anchor);
}

/**
 * Offers to undo the weighing of the anchor. If another anchor was set in the meantime, the undo replaces it: after a
 * mistaken press, the first position is where the anchor really lies. A second undo restores the replaced anchor.
 */
function offerUndoOfWeighing(anchor: DroppedAnchor | null) {
  const { isSimulated } = useBoat.getState();
  offerUndo({ text: anchorAlarm.weighed }, () => {
    if (useBoat.getState().isSimulated !== isSimulated) return false;
    const { anchor: newer } = useAnchorAlarm.getState();
    setAnchor(anchor);
    if (newer) offerUndoOfWeighing(newer);
    return true;
  });
}

export function setRadius(radius: number): void {
  const { anchor } = useAnchorAlarm.getState();
  if (anchor) setAnchor({ ...anchor, radius });
}

export function silence(): void {
  silenceAlarm(ANCHOR_DRAGS.id);
  silenceAlarm(ANCHOR_POSITION_LOST.id);
}

/** Opens or closes the panel. While no anchor is set, closing it also removes its title bar from the chart. */
export const toggleAnchorPanel = () => set({ isPanelOpen: pressTool('anchor') });

const ANCHOR_CHECK_INTERVAL_MS = 2000;

/** Starts the regular checks, and resumes a watch that was on when the program ended. Returns the clean-up. */
export function openAnchorAlarm(): () => void {
  set({ ...swingAtStart(), checkedAtMs: performance.now() });
  setAnchor(useAnchorAlarm.getState().anchor);
  const checkAnchor = () => useAnchorAlarm.getState().anchor && check();
  const timer = setInterval(checkAnchor, ANCHOR_CHECK_INTERVAL_MS);
  const unsubscribeFromStorage = followOtherWindows(KEY, followStoredAnchor);
  const unsubscribeFromBoat = onChangeOf(useBoat, ({ isSimulated, newest }, before) => {
    if (!isSimulated && before.isSimulated) setAnchor(storedAnchor.read());
    else if (newest !== before.newest) checkAnchor();
  });
  return () => {
    clearInterval(timer);
    unsubscribeFromStorage();
    unsubscribeFromBoat();
    setAlarm(ANCHOR_DRAGS, false);
    setAlarm(ANCHOR_POSITION_LOST, false);
    keepAwake('anchor', false);
    useRedrawPace.setState({ anchor: false });
  };
}
