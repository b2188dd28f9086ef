import { create } from 'zustand';
import type { Text, Values } from '../i18n/texts';
import { attempt } from '../kit/reportFaults';
import { followOtherWindows, sendToOtherWindows } from '../store/smallStore';
import { type AlarmSound, playSound } from './alarmSound';
import { keepAwake } from './keepAwake';
import { type AlarmNotification, endNotification, notify } from './notify';
import { vibrate } from './vibrate';

/** A button in an alarm's strip. */
interface AlarmButton {
  label: Text;
  press: () => void;
}

export interface Alarm {
  id: string;
  /**
   * The alarm with the highest urgency sounds: man overboard 100, distress beacons 90, collision 80, anchor 60, a missed
   * check-in on watch 40.
   */
  urgency: number;
  /** Only the least urgent alarms may lack a sound, because an alarm keeps all less urgent ones silent. */
  sound?: AlarmSound;
  /**
   * The name of the value that measures the danger, such as "metres" of drift. A silenced alarm sounds again once that value
   * has grown by half, and after three minutes in any case.
   */
  growsWith?: string;
  vibrates?: boolean;
  notification?: AlarmNotification;
  /** The strip across the window; without one the alarm has a panel of its own. */
  strip?: {
    text: Text;
    /** The main button; by default it silences the alarm. */
    mainButton?: AlarmButton;
    /** Further buttons, in front of the main button. */
    furtherButtons?: readonly AlarmButton[];
  };
}

interface RaisedAlarm {
  alarm: Alarm;
  values: Values;
  /**
   * The alarm's values when it was silenced, and the time in monotonic milliseconds, unaffected when the clock is set. Null
   * while the alarm isn't silenced.
   */
  silenced: { values: Values; monotonicMs: number } | null;
}

interface Alarms {
  /** The most urgent first. */
  raised: readonly RaisedAlarm[];
  /** Whether the browser blocks the sound until the first user gesture. */
  needsPress: boolean;
}

/** All current alarms of the program. Only the most urgent one that isn't silenced sounds. */
export const useAlarms = create<Alarms>()(() => ({ raised: [], needsPress: false }));

/** The most urgent alarm that isn't silenced. */
export const soundingAlarm = ({ raised }: Pick<Alarms, 'raised'>): Alarm | null =>
  raised.find(({ silenced }) => !silenced)?.alarm ?? null;

/** Ids of dangers that last, whether or not their alarm is on. */
const standingDangers = new Set<string>();

/** Registers a danger whose alarm ends when the sailor silences it, and begins again if the danger lasts. */
export function setStandingDanger(id: string, isOn: boolean): void {
  if (isOn) standingDangers.add(id);
  else standingDangers.delete(id);
}

/** Whether there is an alarm or a danger, also a silenced one. Then no view may say that all is well. */
export const isInDanger = (): boolean => useAlarms.getState().raised.length > 0 || standingDangers.size > 0;

/** Stores the list of alarms, and updates sound, vibration and wake lock to match. */
function updateAlarms(raised: readonly RaisedAlarm[]) {
  useAlarms.setState({ raised: raised.toSorted((a, b) => b.alarm.urgency - a.alarm.urgency) });
  const sounding = soundingAlarm(useAlarms.getState());
  // An error in one of these is reported, and stops neither the others nor the alarm.
  attempt(() => playSound(sounding?.sound ?? null, (needsPress) => useAlarms.setState({ needsPress })));
  attempt(() => vibrate(sounding?.vibrates ?? false));
  keepAwake('alarm', raised.length > 0);
}

const WORSE_FACTOR = 1.5;
const MAX_SILENCE_MS = 180_000;

/** Whether a silenced alarm must sound again, see `growsWith`. */
function mustSoundAgain({ growsWith }: Alarm, values: Values, silenced: RaisedAlarm['silenced']): boolean {
  if (!growsWith || !silenced) return false;
  const isWorse = Number(values[growsWith]) > WORSE_FACTOR * Number(silenced.values[growsWith]);
  return isWorse || performance.now() - silenced.monotonicMs > MAX_SILENCE_MS;
}

/**
 * Raises an alarm, updates it, or ends it. Idempotent: a watch calls it at every check, and a silenced alarm stays
 * silent until it has ended, unless `growsWith` makes it sound again. `values` fill the strip's text. An alarm with the
 * same `id` replaces the one before, and may have other buttons.
 */
export function setAlarm(alarm: Alarm, isOn: boolean, values: Values = {}): void {
  const { raised } = useAlarms.getState();
  const current = raised.find((entry) => entry.alarm.id === alarm.id);
  if (!isOn) {
    if (!current) return;
    updateAlarms(raised.filter((entry) => entry !== current));
    if (current.alarm.notification) endNotification(current.alarm.notification);
  } else if (!current) {
    updateAlarms([...raised, { alarm, values, silenced: null }]);
    if (alarm.notification) notify(alarm.notification, values);
  } else if (mustSoundAgain(alarm, values, current.silenced)) {
    soundAgain(alarm, values);
  } else if (current.alarm !== alarm || JSON.stringify(current.values) !== JSON.stringify(values)) {
    updateAlarms(raised.map((entry) => (entry === current ? { ...current, alarm, values } : entry)));
  }
}

function silenceInThisWindow(id: string) {
  const { raised } = useAlarms.getState();
  const current = raised.find(({ alarm }) => alarm.id === id);
  if (!current) return;
  const silenced = { values: current.values, monotonicMs: performance.now() };
  updateAlarms(raised.map((entry) => (entry === current ? { ...current, silenced } : entry)));
  if (current.alarm.notification) endNotification(current.alarm.notification); // the user has seen it
}

/**
 * Storage key through which a window silences an alarm in the others. It lacks the prefix "brivanta-", which marks the user's
 * own data.
 */
const SILENCED = 'silenced-of-brivanta';

/** Silences one alarm, in all windows of the program. Other alarms still sound. */
export function silenceAlarm(id: string): void {
  silenceInThisWindow(id);
  sendToOtherWindows(SILENCED, `${id} ${Date.now()}`);
}

/** Silences the alarms that the user silences in another window. Returns the unsubscribe function. */
export const followSilence = () =>
  followOtherWindows(SILENCED, (text) => silenceInThisWindow(text?.split(' ')[0] ?? ''));

/** Raises an alarm again, so that it sounds even if it was silenced. */
export function soundAgain(alarm: Alarm, values?: Values): void {
  setAlarm(alarm, false);
  setAlarm(alarm, true, values);
}
