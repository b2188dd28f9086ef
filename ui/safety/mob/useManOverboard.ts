import { create } from 'zustand';
import { type Alarm, setAlarm, silenceAlarm, soundAgain } from '../../core/alarm/alarms';
import { askToNotify, notify } from '../../core/alarm/notify';
import { onChangeOf } from '../../core/kit/reportFaults';
import { offerUndo } from '../../core/kit/undo';
import { setActiveWatch } from '../../core/session/activeWatches';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { showPlace } from '../../core/session/useFlyTo';
import { useReckoning } from '../../core/session/useReckoning';
import { whenClockIsSet } from '../../core/session/whenClockIsSet';
import { followOtherWindows, readText } from '../../core/store/smallStore';
import { trueWind } from '../../onboard/signalk/trueWind';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { useSignalK } from '../../onboard/signalk/useSignalK';
import { alarmRecord } from '../alarmRecord';
import { mob } from '../texts';
import { type BoatPlace, boatPlace } from './boatPlace';
import { type MeanCurrent, type SarObjectCategory, withWind } from './drift';
import {
  type CheckIn,
  correctedTimeMs,
  isAwaitingPosition,
  MobEvent,
  markOf,
  sharedErrorOf,
  uncertaintyOf,
  withMark,
  withMoreAccurateMark,
  withReckoningCorrected,
} from './mobEvent';
import type { SearchPatternConfig } from './searchPatterns';

export const MOB_ALARM: Alarm = {
  id: 'mob',
  urgency: 100,
  sound: {
    gain: 0.5,
    tones: [
      [880, 400],
      [660, 400],
    ],
  },
  notification: {
    title: mob.notification,
    body: mob.marked,
    tag: 'mob-alert',
  },
};

/** The same alarm while the position is still unknown. */
const MOB_UNMARKED: Alarm = {
  ...MOB_ALARM,
  notification: {
    title: mob.notification,
    body: mob.notMarked,
    tag: 'mob-alert',
  },
};

const alarmFor = (event: MobEvent | null) => (event && !markOf(event) ? MOB_UNMARKED : MOB_ALARM);

const MARK_ZOOM = 15;

const KEY = 'brivanta-mob';
const storedEvent = alarmRecord(KEY, MobEvent, mob.unreadable);

interface ManOverboard {
  event: MobEvent | null;
  /** The present time, updated every second while somebody is overboard. */
  now: number;
  /** Mean current at the mark since the fall; null while unknown. */
  current: MeanCurrent | null;
  pattern: SearchPatternConfig | null;
  isPanelOpen: boolean;
  /** The event is in local storage. If it disappears from there, another window has cancelled it. */
  isStored: boolean;
  /** When the event was last stored, in epoch milliseconds. */
  storedAtMs: number;
  /** End of the time over which the event's mean wind was measured, in epoch milliseconds. */
  windUntilMs: number;
  /** When the alarm was last given or the button pressed, in monotonic milliseconds. */
  pressedAtMs: number;
  /** The boat's last position, if that was by dead reckoning. */
  reckonedPosition: BoatPlace | null;
}

/** Initial state: resumes a stored event after a restart. */
function storedState() {
  const event = storedEvent.read();
  return { event, now: Date.now(), current: null, pattern: null, isPanelOpen: event !== null };
}

/** Store of the man-overboard alarm. A mark made in a demonstration is never stored, and disappears when that ends. */
export const useManOverboard = create<ManOverboard>()(() => ({
  ...storedState(),
  isStored: false,
  storedAtMs: 0,
  windUntilMs: 0,
  pressedAtMs: Number.NEGATIVE_INFINITY,
  reckonedPosition: null,
}));

const set = useManOverboard.setState;

/** Takes over a new or changed event, starts or ends the alarm, and stores the event. */
function setEvent(event: MobEvent | null) {
  set({ event });
  setAlarm(alarmFor(event), event !== null); // before anything that could fail
  storeEvent(event);
}

/** Stores the event, or removes the stored one, unless a demonstration runs. */
function storeEvent(event: MobEvent | null) {
  if (useBoat.getState().isSimulated) return;
  set({ isStored: event !== null && storedEvent.write(event) });
  if (!event) storedEvent.remove();
  setActiveWatch('mob', event && mob.title);
}

/** Adopts the stored event after another window has marked somebody, updated the drift or cancelled. */
function followStoredEvent() {
  const event = storedEvent.read();
  set({ isStored: event !== null });
  setActiveWatch('mob', event && mob.title); // an active watch ends a demonstration in this window
  if (useBoat.getState().isSimulated) return;
  const { event: ownEvent } = useManOverboard.getState();
  const isSame = event !== null && event.triggeredAt === ownEvent?.triggeredAt;
  // Each window measures the clock adjustment itself.
  if (isSame) set({ event: { ...event, clockSetMs: ownEvent.clockSetMs } });
  else set({ event, now: Date.now(), pattern: null, isPanelOpen: event !== null });
  setAlarm(alarmFor(event), event !== null);
}

/**
 * Raises the alarm and marks the boat's position, or the next one that is known. If somebody is already overboard, the
 * alarm sounds again and the mark stays. `checkIn` is the watchkeeper's last check-in, if the watch timer raises the
 * alarm because he doesn't respond.
 */
export function trigger(checkIn: CheckIn | null = null): void {
  set({ isPanelOpen: true, now: Date.now(), pressedAtMs: performance.now() });
  const { event: before } = useManOverboard.getState();
  if (before) {
    soundAgain(alarmFor(before));
    return;
  }
  const event: MobEvent = {
    latitude: null,
    longitude: null,
    accuracyM: null,
    triggeredAt: new Date().toISOString(),
    markedAt: null,
    fixAt: null,
    clockSetMs: 0,
    sarCategory: 'piwUnknown',
    wind: null,
    checkIn,
  };
  set({ windUntilMs: Date.now(), reckonedPosition: null });
  if (!improveMark(event)) setEvent(event);
  update();
  void askToNotify();
  void moveMarkToNewestPosition(event);
}

/**
 * Moves a new mark to the newest position, which may not have reached the page at the press. At 25 knots a boat sails 13 metres in
 * a second.
 */
async function moveMarkToNewestPosition({ triggeredAt }: MobEvent) {
  const { configured, catchUp } = useSignalK.getState();
  if (!configured) return;
  const { newest: before } = useBoat.getState();
  await catchUp();
  const { event } = useManOverboard.getState();
  const newest = positionNow(useBoat.getState(), Date.now());
  if (!event || event.triggeredAt !== triggeredAt || !markOf(event) || event.fixAt || !newest) return;
  const isAccurate = (newest.accuracyM ?? 0) <= (event.accuracyM ?? 0);
  if (newest !== before && isAccurate) setEvent(withMark(event, { ...newest, fixAt: null }));
}

/** The event with a more accurate mark, if the boat's position now gives one; else null. */
function withBetterMark(event: MobEvent): MobEvent | null {
  const shared = sharedErrorOf(event);
  const place = boatPlace(useBoat.getState(), useReckoning.getState().reckoned, Date.now(), shared);
  if (!place) return null;
  const { reckonedPosition: before } = useManOverboard.getState();
  set({ reckonedPosition: place.fixAt === null ? null : place });
  if (shared && place.fixAt !== null) return null;
  // The first fix after dead reckoning shows how far off that was. A mark made by dead reckoning is moved by the same amount.
  return event.fixAt !== null && before && place.fixAt === null
    ? withReckoningCorrected(event, before, place)
    : withMoreAccurateMark(event, place);
}

/** Delay before the chart moves to the mark. Moving it takes a while, and the panel has to be drawn first. */
const PANEL_FIRST_MS = 200;

/** Takes over a more accurate mark, and shows it on the chart. Returns false when there is none. */
function improveMark(event: MobEvent): boolean {
  const marked = withBetterMark(event);
  const mark = marked && markOf(marked);
  if (!mark) return false;
  const wasNotifiedWithoutMark = useManOverboard.getState().event !== null && isAwaitingPosition(event);
  setEvent(marked);
  if (wasNotifiedWithoutMark && MOB_ALARM.notification) notify(MOB_ALARM.notification);
  // The chart doesn't zoom in on an inaccurate mark, because that would make it look accurate.
  const zoom = uncertaintyOf(marked).metres > 0 ? undefined : MARK_ZOOM;
  setTimeout(showPlace, PANEL_FIRST_MS, mark.lat, mark.lng, zoom);
  return true;
}

/**
 * A press this soon after the last one, or after the watch timer's alarm, doesn't hide the panel: in an emergency people press
 * more than once.
 */
const REPEATED_PRESS_MS = 2000;

/**
 * Handles a press of the button: the first gives the alarm, later ones show and hide the panel. `pressedAtMs` is the
 * time of the press itself, because a busy computer may handle it late.
 */
export function pressMob(pressedAtMs = performance.now()): void {
  const { event, pressedAtMs: lastPressMs } = useManOverboard.getState();
  const isRepeated = pressedAtMs - lastPressMs < REPEATED_PRESS_MS;
  set({ pressedAtMs: performance.now() });
  if (!event) trigger();
  else set(({ isPanelOpen }) => ({ isPanelOpen: isRepeated || !isPanelOpen }));
}

/** Ends the alarm: the person is back on board. */
export function cancel(): void {
  const cancelled = useManOverboard.getState();
  setEvent(null);
  set({ pattern: null, isPanelOpen: false });
  offerUndoOfCancelling(cancelled);
}

/**
 * Offers to undo the cancelling. If another mark was made in the meantime, the undo replaces it, because the first one
 * is where the person fell. A second undo then restores the replaced mark.
 */
function offerUndoOfCancelling({ event, pattern }: Pick<ManOverboard, 'event' | 'pattern'>) {
  const { isSimulated } = useBoat.getState();
  const resume = () => {
    if (useBoat.getState().isSimulated !== isSimulated) return false;
    const replaced = useManOverboard.getState();
    setEvent(event);
    set({ pattern, isPanelOpen: true });
    if (replaced.event) offerUndoOfCancelling(replaced);
    return true;
  };
  offerUndo({ text: mob.cancelled }, resume, { text: mob.resume });
}

export const silence = () => silenceAlarm(MOB_ALARM.id);
export const closeMobPanel = () => set({ isPanelOpen: false });
export const setSearchPattern = (pattern: SearchPatternConfig | null) => set({ pattern });

export function setSARCategory(sarCategory: SarObjectCategory): void {
  const { event } = useManOverboard.getState();
  if (event) setEvent({ ...event, sarCategory });
}

const UPDATE_INTERVAL_MS = 1000;
/** Longest time for which one wind reading counts: after a longer pause the wind in between is unknown. */
const LONGEST_GAP_MS = 60_000;
const STORE_INTERVAL_MS = 10_000;

/** The module `weatherAtMark`. Loaded for the first mark, because it isn't needed before. */
let weather: typeof import('./weatherAtMark') | null = null;
async function loadWeather() {
  weather = await import('./weatherAtMark');
}

/** Updates the time, the mark, and the wind and current with which the person drifts. Runs every second. */
function update() {
  const { event, windUntilMs, storedAtMs } = useManOverboard.getState();
  if (!event) return;
  const now = Date.now();
  set({ now });
  if (improveMark(event)) return;
  const mark = markOf(event);
  if (!mark) return;
  if (!weather) void loadWeather();
  const wind = trueWind(useInstruments.getState().data, now) ?? weather?.windAtMark(mark, now);
  const fellAtMs = correctedTimeMs(event, event.triggeredAt) ?? now;
  const current = weather?.currentAtMark(mark, fellAtMs, now) ?? null;
  const seconds = Math.max(0, Math.min(now - windUntilMs, LONGEST_GAP_MS) / 1000);
  const eventWithWind = wind ? { ...event, wind: withWind(event.wind, wind, seconds) } : event;
  set({ event: eventWithWind, current, windUntilMs: now });
  if (now - storedAtMs < STORE_INTERVAL_MS) return;
  set({ storedAtMs: now });
  // If the browser had suspended this window, it missed the message that the alarm was cancelled in another window.
  const isCancelledElsewhere = useManOverboard.getState().isStored && readText(KEY) === null;
  if (isCancelledElsewhere) followStoredEvent();
  else storeEvent(eventWithWind);
}

/** Resumes an alarm that was on when the program ended, and updates the event every second. Returns the clean-up. */
export function openManOverboard(): () => void {
  set({ windUntilMs: Date.now() });
  setEvent(useManOverboard.getState().event);
  update();
  const timer = setInterval(update, UPDATE_INTERVAL_MS);
  const unsubscribeFromClock = whenClockIsSet((byMs) => {
    const { event } = useManOverboard.getState();
    if (event) setEvent({ ...event, clockSetMs: event.clockSetMs + byMs });
  });
  const unsubscribeFromStorage = followOtherWindows(KEY, followStoredEvent);
  const unsubscribeFromBoat = onChangeOf(useBoat, ({ isSimulated }, before) => {
    if (!isSimulated && before.isSimulated) {
      set(storedState());
      setEvent(useManOverboard.getState().event);
    } else {
      const { event } = useManOverboard.getState();
      // A mark that waits for a better position gets it at once.
      if (event && (event.fixAt || isAwaitingPosition(event))) update();
    }
  });
  return () => {
    clearInterval(timer);
    unsubscribeFromClock();
    unsubscribeFromStorage();
    unsubscribeFromBoat();
    setAlarm(MOB_ALARM, false);
  };
}
