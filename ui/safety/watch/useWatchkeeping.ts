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
import { storedText, storedValue } from '../../core/store/storedValue';
import { ASLEEP_MS, tellGap } from '../asleep';
import { CheckIn } from '../mob/mobEvent';
import { trigger, useManOverboard } from '../mob/useManOverboard';
import { watch } from '../texts';
import {
  dueAt,
  WATCHKEEPING_DEFAULTS,
  WatchkeepingSettings,
  type WatchPhase,
  type WatchState,
  watchAt,
} from './watchPhase';

const answer = { label: watch.tapHere, press: () => tap() };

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
  strip: { text: watch.due, answer },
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
  strip: { text: watch.missed, answer },
};

/** Whoever has cancelled the man overboard would take the timer for running. */
const STOPPED: Alarm = {
  id: 'watch-stopped',
  urgency: 5,
  strip: {
    text: watch.stopped,
    help: [{ label: watch.disarm, press: () => disarm() }],
    answer: { label: watch.armAgain, press: () => arm() },
  },
};

const KEYS = {
  settings: 'brivanta-watchkeeping',
  tap: 'brivanta-watchkeeping-tap',
  place: 'brivanta-watchkeeping-place',
};
const storedSettings = storedValue(KEYS.settings, WatchkeepingSettings, WATCHKEEPING_DEFAULTS);
const storedTap = storedText(KEYS.tap, v.string(), '');
const storedPlace = storedValue<CheckIn | null>(KEYS.place, v.nullable(CheckIn), null);

interface Watchkeeping extends WatchState {
  settings: WatchkeepingSettings;
  /** The last check-in, and where the boat was then. */
  checkIn: CheckIn | null;
  /** A man overboard was raised for want of the next one. */
  hasFired: boolean;
}

function atStart(): Watchkeeping {
  const at = storedTap.read();
  const place = storedPlace.read();
  const isTime = !Number.isNaN(Date.parse(at));
  return {
    settings: storedSettings.read(),
    checkIn: isTime ? { latitude: null, longitude: null, ...(place?.at === at && place), at } : null,
    hasFired: isTime && useManOverboard.getState().event?.checkIn?.at === at,
    ...IDLE,
  };
}

const IDLE: WatchState = { phase: 'idle', secondsRemaining: 0, secondsOverdue: 0 };

/** The timer of whoever keeps watch alone. One that was armed in a demonstration is never stored, and ends with it. */
export const useWatchkeeping = create<Watchkeeping>()(atStart);

const set = useWatchkeeping.setState;

/** While the program was closed, or the computer asleep, nobody could hear a beep: then the first one comes now. */
let lookedAt = 0;
let firstBeepAt = 0;
/** By how much the clock was set since the last check-in, back or forward: that lies as long ago as before. */
let clockSetMs = 0;
/** Where the host can tell a clock that was set forward from a computer that has slept, it has done so by then. */
const CLOCK_TOLD_MS = 12_000;

function look() {
  const { settings, checkIn, hasFired, phase } = useWatchkeeping.getState();
  const now = Date.now();
  const isArmed = settings.enabled && checkIn !== null;
  keepAwake('watch', isArmed);
  if (now - lookedAt > ASLEEP_MS) {
    if (isArmed && lookedAt > 0) tellGap('watch-not-kept', watch.notKept, lookedAt, now);
    const mayBeClock = lookedAt > 0 && desktopBridge() !== null && !isOverdue({ phase });
    firstBeepAt = mayBeClock ? now + CLOCK_TOLD_MS : now;
  }
  if (now < lookedAt) {
    clockSetMs += now - lookedAt;
    firstBeepAt += now - lookedAt;
  }
  lookedAt = now;
  if (!isArmed && phase === 'idle') return;
  const due = isArmed ? dueAfter(Date.parse(checkIn.at) + clockSetMs) : 0;
  const state = isArmed ? watchAt(settings, due, hasFired, now) : IDLE;
  set(state);
  setAlarm(CHECK_IN_DUE, state.phase === 'prealarm');
  setAlarm(CHECK_IN_MISSED, state.phase === 'alarm');
  setAlarm(STOPPED, state.phase === 'triggered' && hasFired && !useManOverboard.getState().event);
  if (state.phase !== 'triggered' || hasFired) return;
  set({ hasFired: true });
  trigger(checkIn);

  /** Nobody knows how long ago a check-in was that the clock puts into the future. */
  function dueAfter(checkedInAt: number) {
    return checkedInAt > now ? firstBeepAt : Math.max(dueAt(checkedInAt, settings), firstBeepAt);
  }
}

/** A clock that is set back shows it by itself, and a check-in since it was set has the new time. */
function heedClock(byMs: number) {
  const { checkIn } = useWatchkeeping.getState();
  if (byMs < 0 || !checkIn || Date.now() - Date.parse(checkIn.at) - clockSetMs < byMs) return;
  clockSetMs += byMs;
  look();
}

function keep() {
  if (useBoat.getState().isSimulated) return;
  const { settings, checkIn } = useWatchkeeping.getState();
  storedSettings.write(settings);
  if (checkIn) {
    storedTap.write(checkIn.at);
    storedPlace.write(checkIn);
  }
  setActiveWatch('watch', settings.enabled ? watch.title : null);
}

/** The watchkeeper has answered in another window, armed the timer there or ended it: all of them run the same. */
function takeStored() {
  const { settings, checkIn, hasFired } = atStart();
  setActiveWatch('watch', settings.enabled ? watch.title : null); // which ends a demonstration here
  if (useBoat.getState().isSimulated) return;
  const isSame = checkIn?.at === useWatchkeeping.getState().checkIn?.at;
  if (isSame) set({ settings, checkIn });
  else {
    clockSetMs = 0;
    lookedAt = Date.now();
    set({ settings, checkIn, hasFired });
  }
  look();
}

/** One man overboard is enough, whichever window raises it. */
function heedFired({ event }: { event: { checkIn: CheckIn | null } | null }) {
  const { checkIn } = useWatchkeeping.getState();
  if (checkIn && event?.checkIn?.at === checkIn.at) set({ hasFired: true });
}

/** The watchkeeper is there: the next check-in is due an interval from now. */
export function tap(): void {
  const position = positionNow(useBoat.getState(), Date.now());
  const checkIn: CheckIn = {
    latitude: position?.lat ?? null,
    longitude: position?.lng ?? null,
    at: new Date().toISOString(),
  };
  clockSetMs = 0;
  lookedAt = Date.now();
  set({ checkIn, hasFired: false });
  keep();
  look();
}

export function updateSettings(changed: Partial<WatchkeepingSettings>): void {
  set(({ settings }) => ({ settings: { ...settings, ...changed } }));
  keep();
  look();
}

export function arm(): void {
  tap();
  updateSettings({ enabled: true });
}

export function disarm(): void {
  set({ hasFired: false });
  updateSettings({ enabled: false });
}

export const isOverdue = ({ phase }: { phase: WatchPhase }) => phase === 'prealarm' || phase === 'alarm';

const WATCHKEEPING_TICK_MS = 1000;

/** Keeps the timer running, also one that was armed before the program ended. Returns the clean-up. */
export function openWatchkeeping(): () => void {
  lookedAt = 0;
  keep();
  look();
  const timer = setInterval(look, WATCHKEEPING_TICK_MS);
  const endings = [
    ...Object.values(KEYS).map((key) => followOtherWindows(key, takeStored)),
    whenClockIsSet(heedClock),
    onChangeOf(useManOverboard, heedFired),
    onChangeOf(useBoat, ({ isSimulated }, before) => {
      if (isSimulated || !before.isSimulated) return;
      set(atStart());
      keep();
      look();
    }),
  ];
  return () => {
    clearInterval(timer);
    for (const end of endings) end();
    setAlarm(CHECK_IN_DUE, false);
    setAlarm(CHECK_IN_MISSED, false);
    setAlarm(STOPPED, false);
    keepAwake('watch', false);
  };
}
