import * as v from 'valibot';
import { create } from 'zustand';
import { type Alarm, setAlarm } from '../../core/alarm/alarms';
import { keepAwake } from '../../core/alarm/keepAwake';
import { onChangeOf } from '../../core/kit/reportFaults';
import { desktopBridge } from '../../core/net/desktopBridge';
import { setActiveWatch } from '../../core/session/activeWatches';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { whenClockIsSet } from '../../core/session/whenClockIsSet';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedValue } from '../../core/store/storedValue';
import { alarmRecord } from '../alarmRecord';
import { CheckIn } from '../mob/mobEvent';
import { trigger, useManOverboard } from '../mob/useManOverboard';
import { ASLEEP_MS, reportGap } from '../reportGap';
import { watch } from '../texts';
import {
  nextDueMs,
  WATCHKEEPING_DEFAULTS,
  WatchkeepingSettings,
  type WatchPhase,
  type WatchState,
  watchStateAt,
} from './watchPhase';

const TAP_ANSWER = { label: watch.tapHere, press: () => tap() };

const CHECK_IN_DUE: Alarm = {
  id: 'watch-due',
  urgency: 30,
  sound: {
    gain: 0.25,
    tones: [
      [800, 80],
      [0, 900],
    ],
  },
  strip: { text: watch.due, mainButton: TAP_ANSWER },
};
const CHECK_IN_MISSED: Alarm = {
  id: 'watch-missed',
  urgency: 40,
  sound: {
    gain: 0.6,
    tones: [
      [1200, 200],
      [0, 200],
    ],
  },
  notification: {
    title: watch.notification,
    body: watch.acknowledge,
    tag: 'watch-alert',
  },
  strip: { text: watch.missed, mainButton: TAP_ANSWER },
};

/**
 * Shown after the sailor has cancelled the man-overboard alarm that the timer raised: the timer doesn't start again by
 * itself.
 */
const STOPPED: Alarm = {
  id: 'watch-stopped',
  urgency: 5,
  strip: {
    text: watch.stopped,
    furtherButtons: [{ label: watch.disarm, press: () => disarm() }],
    mainButton: { label: watch.armAgain, press: () => arm() },
  },
};

const KEYS = { settings: 'brivanta-watchkeeping', watch: 'brivanta-watchkeeping-check-in' };
const storedSettings = storedValue(KEYS.settings, WatchkeepingSettings, WATCHKEEPING_DEFAULTS);
/** Exists only while the timer is armed. Has its settings too, so that a restored backup doesn't change a running timer. */
const storedWatch = alarmRecord(
  KEYS.watch,
  v.object({ checkIn: CheckIn, settings: WatchkeepingSettings }),
  watch.unreadable,
);

interface Watchkeeping extends WatchState {
  settings: WatchkeepingSettings;
  /** The last check-in, with the boat's position. Null while the timer isn't armed. */
  checkIn: CheckIn | null;
  /** The man-overboard alarm was given because the next check-in was missed. */
  hasFired: boolean;
  /** When the timer was last checked, in epoch milliseconds; 0 before the first time. */
  checkedAtMs: number;
  /**
   * Earliest start of the soft beep, in epoch milliseconds. After a pause in the checks it can be later than the time at
   * which the check-in was due.
   */
  firstBeepAtMs: number;
  /** Total clock adjustment since the last check-in, negative if set back. `dueMs` adds it to the check-in's time. */
  clockSetMs: number;
}

/** Initial state, which resumes a stored timer. */
function storedState() {
  const { checkIn, settings } = storedWatch.read() ?? { checkIn: null, settings: storedSettings.read() };
  const hasFired = checkIn !== null && useManOverboard.getState().event?.checkIn?.at === checkIn.at;
  return { settings, checkIn, hasFired, ...IDLE };
}

const IDLE: WatchState = { phase: 'idle', secondsRemaining: 0, secondsOverdue: 0 };

/**
 * Store of the timer for a sailor who keeps watch alone: he has to check in before each interval ends. A timer armed in
 * a demonstration is never stored, and ends with the demonstration.
 */
export const useWatchkeeping = create<Watchkeeping>()(() => ({
  ...storedState(),
  checkedAtMs: 0,
  firstBeepAtMs: 0,
  clockSetMs: 0,
}));

const set = useWatchkeeping.setState;

/** Within this time the desktop host reports whether the clock was set forward or the computer slept. */
const CLOCK_REPORT_MS = 12_000;

/** Updates the timer, and starts or ends its alarms. Runs every second. */
function check() {
  const now = Date.now();
  const { settings, checkIn, hasFired, phase } = useWatchkeeping.getState();
  keepAwake('watch', checkIn !== null);
  allowForPause(now, checkIn !== null);
  if (!checkIn && phase === 'idle') return;
  const state = checkIn ? watchStateAt(settings, dueMs(checkIn, now), hasFired, now) : IDLE;
  set(state);
  setAlarm(CHECK_IN_DUE, state.phase === 'prealarm');
  setAlarm(CHECK_IN_MISSED, state.phase === 'alarm');
  setAlarm(STOPPED, state.phase === 'triggered' && hasFired && !useManOverboard.getState().event);
  if (checkIn && state.phase === 'triggered' && !hasFired) callForHelp(checkIn);
}

/** Raises the man-overboard alarm. Its search area depends on the time since the check-in, so that is given by the clock as set now. */
function callForHelp({ at, ...place }: CheckIn) {
  const { clockSetMs } = useWatchkeeping.getState();
  const checkIn = { ...place, at: new Date(Date.parse(at) + clockSetMs).toISOString() };
  set({ checkIn, clockSetMs: 0, hasFired: true });
  trigger(checkIn);
  store(); // after the alarm, which other windows recognize by its check-in
}

/**
 * Detects a pause in the checks, because the program was closed or the computer slept, and a change of the clock. If a
 * check-in fell due during a pause, its soft beep begins only now, and the loud alarms follow later.
 */
function allowForPause(now: number, isArmed: boolean) {
  const { phase, checkedAtMs, firstBeepAtMs, clockSetMs } = useWatchkeeping.getState();
  const pauseMs = now - checkedAtMs;
  const isFirstCheck = checkedAtMs === 0;
  set({ checkedAtMs: now });
  if (pauseMs > ASLEEP_MS) {
    if (isArmed && !isFirstCheck) reportGap('watch-not-kept', watch.notKept, checkedAtMs, now);
    const mayBeClockChange = !isFirstCheck && desktopBridge() !== null && !isOverdue({ phase });
    set({ firstBeepAtMs: mayBeClockChange ? now + CLOCK_REPORT_MS : now });
  }
  if (pauseMs < 0) set({ clockSetMs: clockSetMs + pauseMs, firstBeepAtMs: firstBeepAtMs + pauseMs });
}

/** When the next check-in is due, in epoch milliseconds by the clock as it is set now. */
function dueMs(checkIn: CheckIn, now: number) {
  const { settings, firstBeepAtMs, clockSetMs } = useWatchkeeping.getState();
  const checkedInMs = Date.parse(checkIn.at) + clockSetMs;
  // By the clock the check-in is in the future, so it is unknown how long ago it was.
  if (checkedInMs > now) return firstBeepAtMs;
  return Math.max(nextDueMs(checkedInMs, settings), firstBeepAtMs);
}

/**
 * Corrects the timer when the desktop host reports that the clock was set forward. `allowForPause` detects a clock that
 * was set back. A check-in made after the change already has the new time.
 */
function followClock(byMs: number) {
  const { checkIn, clockSetMs } = useWatchkeeping.getState();
  if (byMs < 0 || !checkIn || Date.now() - Date.parse(checkIn.at) - clockSetMs < byMs) return;
  set({ clockSetMs: clockSetMs + byMs });
  check();
}

/** Stores the settings and the running timer, unless a demonstration runs. */
function store() {
  if (useBoat.getState().isSimulated) return;
  const { settings, checkIn } = useWatchkeeping.getState();
  storedSettings.write(settings);
  if (checkIn) storedWatch.write({ checkIn, settings });
  else storedWatch.remove();
  setActiveWatch('watch', checkIn && watch.title);
}

/** Adopts the stored timer after a check-in or a change of its settings in another window. */
function followStored() {
  const { settings, checkIn, hasFired } = storedState();
  setActiveWatch('watch', checkIn && watch.title); // an active watch ends a demonstration in this window
  if (useBoat.getState().isSimulated) return;
  const isSame = checkIn?.at === useWatchkeeping.getState().checkIn?.at;
  if (isSame) set({ settings, checkIn });
  else set({ settings, checkIn, hasFired, clockSetMs: 0, checkedAtMs: Date.now() });
  check();
}

/**
 * Records that the man-overboard alarm for the missed check-in was raised, maybe by another window, so that it isn't
 * raised again.
 */
function followManOverboard({ event }: { event: { checkIn: CheckIn | null } | null }) {
  const { checkIn } = useWatchkeeping.getState();
  if (checkIn && event?.checkIn?.at === checkIn.at) set({ hasFired: true });
}

/** Arms the timer: the first check-in is due an interval from now. */
export function arm(): void {
  const position = positionNow(useBoat.getState(), Date.now());
  const checkIn: CheckIn = {
    latitude: position?.lat ?? null,
    longitude: position?.lng ?? null,
    at: new Date().toISOString(),
  };
  set({ checkIn, hasFired: false, clockSetMs: 0, checkedAtMs: Date.now() });
  store();
  check();
}

/** Checks in: the next check-in is due an interval from now. Does nothing if another window has disarmed the timer. */
export function tap(): void {
  if (useWatchkeeping.getState().checkIn) arm();
}

export function updateSettings(changed: Partial<WatchkeepingSettings>): void {
  set(({ settings }) => ({ settings: { ...settings, ...changed } }));
  store();
  check();
}

export function disarm(): void {
  set({ checkIn: null, hasFired: false });
  store();
  check();
}

export const isOverdue = ({ phase }: { phase: WatchPhase }) => phase === 'prealarm' || phase === 'alarm';

const WATCHKEEPING_TICK_MS = 1000;

/** Starts the checks of the timer, which resumes if it was armed when the program ended. Returns the clean-up. */
export function openWatchkeeping(): () => void {
  set({ checkedAtMs: 0 });
  store();
  check();
  const timer = setInterval(check, WATCHKEEPING_TICK_MS);
  const unsubscribers = [
    ...Object.values(KEYS).map((key) => followOtherWindows(key, followStored)),
    whenClockIsSet(followClock),
    onChangeOf(useManOverboard, followManOverboard),
    onChangeOf(useBoat, ({ isSimulated }, before) => {
      if (isSimulated || !before.isSimulated) return;
      set(storedState());
      store();
      check();
    }),
  ];
  return () => {
    clearInterval(timer);
    for (const unsubscribe of unsubscribers) unsubscribe();
    setAlarm(CHECK_IN_DUE, false);
    setAlarm(CHECK_IN_MISSED, false);
    setAlarm(STOPPED, false);
    keepAwake('watch', false);
  };
}
