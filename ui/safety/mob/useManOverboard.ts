import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import { type Alarm, setAlarm, silenceAlarm, soundAgain } from '../../core/alarm/alarms';
import { askToNotify, notify } from '../../core/alarm/notify';
import { onChangeOf } from '../../core/kit/reportFaults';
import { offerUndo } from '../../core/kit/undo';
import { setActiveWatch } from '../../core/session/activeWatches';
import { useBoat } from '../../core/session/useBoat';
import { showPlace } from '../../core/session/useFlyTo';
import { whenClockIsSet } from '../../core/session/whenClockIsSet';
import { followOtherWindows, readText } from '../../core/store/smallStore';
import { useReckoning } from '../../course/reckoning/useReckoning';
import { trueWind } from '../../onboard/signalk/trueWind';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { alarmRecord } from '../alarmRecord';
import { mob } from '../texts';
import { boatPlace } from './boatPlace';
import { type DriftInputs, type SarObjectCategory, withWind } from './drift';
import {
  type CheckIn,
  doubtAbout,
  isWaiting,
  MobEvent,
  markOf,
  withReckoningMended,
  withSurerMark,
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

/** Before anybody knows where. */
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
const PANEL_FIRST_MS = 200;

const KEY = 'brivanta-mob';
const stored = alarmRecord(KEY, MobEvent, mob.unreadable);
/** The record stands in the store: once it is gone, another window has cancelled it. */
let isKept = false;

interface ManOverboard {
  event: MobEvent | null;
  /** The last look at the clock: once a second while somebody is overboard. */
  now: number;
  /** The water's movement at the mark; null while unknown. */
  current: DriftInputs['current'];
  pattern: SearchPatternConfig | null;
  isPanelOpen: boolean;
}

function atStart(): ManOverboard {
  const event = stored.read();
  return { event, now: Date.now(), current: null, pattern: null, isPanelOpen: event !== null };
}

/** Somebody overboard. What was marked in a demonstration is never stored, and ends with it. */
export const useManOverboard = create<ManOverboard>()(atStart);

const set = useManOverboard.setState;

function setEvent(event: MobEvent | null) {
  set({ event });
  setAlarm(alarmFor(event), event !== null); // before anything that could fail
  keep(event);
}

function keep(event: MobEvent | null) {
  if (useBoat.getState().isSimulated) return;
  isKept = event !== null && stored.write(event);
  if (!event) stored.remove();
  setActiveWatch('mob', event && mob.title);
}

/** Another window has marked somebody, followed the drift or cancelled: all of them show and sound the same. */
function takeStored() {
  const event = stored.read();
  isKept = event !== null;
  setActiveWatch('mob', event && mob.title); // which ends a demonstration here
  if (useBoat.getState().isSimulated) return;
  const { event: own } = useManOverboard.getState();
  const isSame = event !== null && event.triggeredAt === own?.triggeredAt;
  // Each window hears for itself by how much the clock is set.
  if (isSame) set({ event: { ...event, clockSetMs: own.clockSetMs } });
  else set({ event, now: Date.now(), pattern: null, isPanelOpen: event !== null });
  setAlarm(alarmFor(event), event !== null);
}

/**
 * Guards against repeated presses: whoever gives the alarm presses more than once, also when a watchkeeper's timer
 * was just faster.
 */
const HASTE_MS = 2000;
let calledAt = Number.NEGATIVE_INFINITY;

/**
 * Gives the alarm and marks where the boat is, or where it will first be known to be. The mark of somebody already
 * overboard stays where it is. `checkIn` belongs to a watchkeeper who hasn't answered.
 */
export function trigger(checkIn: CheckIn | null = null): void {
  calledAt = performance.now();
  set({ isPanelOpen: true, now: Date.now() });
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
  lookedAt = Date.now();
  reckonedAt = null;
  if (!takeSurerMark(event)) setEvent(event);
  look();
  void askToNotify();
}

/** Where the boat was at the last look, if that was by dead reckoning. */
let reckonedAt: LatLng | null = null;

/** The mark at a surer place than it has; null when there is none. */
function surerMark(event: MobEvent): MobEvent | null {
  const place = boatPlace(useBoat.getState(), useReckoning.getState().reckoned, Date.now());
  if (!place) return null;
  const before = reckonedAt;
  reckonedAt = place.fixAt === null ? null : place;
  return event.fixAt !== null && before && place.fixAt === null
    ? withReckoningMended(event, before, place)
    : withSurerMark(event, place);
}

/** The chart goes there, so that the crew sees where it was. That takes work, so the panel is drawn first. */
function takeSurerMark(event: MobEvent): boolean {
  const marked = surerMark(event);
  const place = marked && markOf(marked);
  if (!place) return false;
  const wasTold = useManOverboard.getState().event !== null && isWaiting(event);
  setEvent(marked);
  if (wasTold && MOB_ALARM.notification) notify(MOB_ALARM.notification);
  // Seen from close by, a rough mark would look like a sure one.
  const zoom = doubtAbout(marked).metres > 0 ? undefined : MARK_ZOOM;
  setTimeout(showPlace, PANEL_FIRST_MS, place.lat, place.lng, zoom);
  return true;
}

/** The button: gives the alarm, and then shows and hides the panel. A busy computer hears of a press later than it was. */
export function pressMob(pressedAt = performance.now()): void {
  const isHasty = pressedAt - calledAt < HASTE_MS;
  calledAt = performance.now();
  if (!useManOverboard.getState().event) trigger();
  else set(({ isPanelOpen }) => ({ isPanelOpen: isHasty || !isPanelOpen }));
}

/** The person is back on board. */
export function cancel(): void {
  const cancelled = useManOverboard.getState();
  setEvent(null);
  set({ pattern: null, isPanelOpen: false });
  offerBack(cancelled);
}

/** Also in place of a mark that was made in haste since: the first one lies where somebody fell. */
function offerBack({ event, pattern }: Pick<ManOverboard, 'event' | 'pattern'>) {
  const { isSimulated } = useBoat.getState();
  offerUndo({ text: mob.cancelled }, () => {
    if (useBoat.getState().isSimulated !== isSimulated) return false;
    const newer = useManOverboard.getState();
    setEvent(event);
    set({ pattern, isPanelOpen: true });
    if (newer.event) offerBack(newer);
    return true;
  });
}

export const silence = () => silenceAlarm(MOB_ALARM.id);
export const closeMobPanel = () => set({ isPanelOpen: false });
export const setSearchPattern = (pattern: SearchPatternConfig | null) => set({ pattern });

export function setSARCategory(sarCategory: SarObjectCategory): void {
  const { event } = useManOverboard.getState();
  if (event) setEvent({ ...event, sarCategory });
}

const LOOK_MS = 1000;
/** A page that was closed or asleep knows nothing of the wind meanwhile. */
const LONGEST_GAP_MS = 60_000;
const KEEP_WIND_MS = 10_000;

let weather: typeof import('./weatherAtMark') | null = null;
let lookedAt = 0;
let keptAt = 0;

/** Takes the time, the first position that comes, and the wind that the person drifts with. */
function look() {
  const { event } = useManOverboard.getState();
  if (!event) return;
  const now = Date.now();
  set({ now });
  if (takeSurerMark(event)) return;
  const place = markOf(event);
  if (!place) return;
  if (!weather) void import('./weatherAtMark').then((module) => (weather = module));
  const wind = trueWind(useInstruments.getState().data, now) ?? weather?.windAtMark(place, now);
  const fellAt = event.triggeredAt ? Date.parse(event.triggeredAt) + event.clockSetMs : now;
  const current = weather?.currentAtMark(place, fellAt, now) ?? null;
  const seconds = Math.min(now - lookedAt, LONGEST_GAP_MS) / 1000;
  const blown = wind ? { ...event, wind: withWind(event.wind, wind, Math.max(0, seconds)) } : event;
  lookedAt = now;
  set({ event: blown, current });
  if (now - keptAt < KEEP_WIND_MS) return;
  keptAt = now;
  // A window that the browser had put to sleep hasn't heard of it yet.
  if (isKept && readText(KEY) === null) return takeStored();
  keep(blown);
}

/** Restores a man overboard from before the program ended, and keeps the record up to date. Returns the clean-up. */
export function openManOverboard(): () => void {
  lookedAt = Date.now();
  setEvent(useManOverboard.getState().event);
  look();
  const timer = setInterval(look, LOOK_MS);
  const unfollow = whenClockIsSet((byMs) => {
    const { event } = useManOverboard.getState();
    if (event) setEvent({ ...event, clockSetMs: event.clockSetMs + byMs });
  });
  const unfollowWindows = followOtherWindows(KEY, takeStored);
  const unsubscribe = onChangeOf(useBoat, ({ isSimulated }, before) => {
    if (!isSimulated && before.isSimulated) {
      set(atStart());
      setEvent(useManOverboard.getState().event);
    } else {
      const { event } = useManOverboard.getState();
      if (event && isWaiting(event)) look();
    }
  });
  return () => {
    clearInterval(timer);
    unfollow();
    unfollowWindows();
    unsubscribe();
    setAlarm(MOB_ALARM, false);
  };
}
