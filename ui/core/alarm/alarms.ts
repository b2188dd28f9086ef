import { create } from 'zustand';
import type { Text, Values } from '../i18n/texts';
import { attempt } from '../kit/reportFaults';
import { followOtherWindows, tellOtherWindows } from '../store/smallStore';
import { type AlarmSound, playSound } from './alarmSound';
import { keepAwake } from './keepAwake';
import { type AlarmNotification, endNotification, notify } from './notify';
import { vibrate } from './vibrate';

interface Answer {
  label: Text;
  press: () => void;
}

export interface Alarm {
  id: string;
  /**
   * Of several alarms the one with the highest number sounds: man overboard 100, distress beacons 90, collision 80, anchor 60, watch 40,
   * weather 20.
   */
  urgency: number;
  /** One without is only to be seen; no other stands below it. */
  sound?: AlarmSound;
  /**
   * Names the value that says how bad it is. Silence is for what was told: the alarm sounds again once that value has grown
   * by half, and after a few minutes anyway.
   */
  growsWith?: string;
  vibrates?: boolean;
  notification?: AlarmNotification;
  /** What the strip across the window says; without one the alarm has a panel of its own. */
  strip?: {
    text: Text;
    /** What the sailor can do about it there; silencing, unless there is something better. */
    answer?: Answer;
    /** What else helps to answer it. */
    help?: readonly Answer[];
  };
}

interface RaisedAlarm {
  alarm: Alarm;
  values: Values;
  /** The values when it was silenced, and when: monotonic milliseconds, unaffected when the clock is set. */
  silenced: { values: Values; at: number } | null;
}

interface Alarms {
  /** The most urgent first. */
  raised: readonly RaisedAlarm[];
  /** The browser holds the sound back until something is pressed. */
  needsPress: boolean;
}

/** All alarms of the program. They share one loudspeaker: the most urgent one that isn't silenced sounds. */
export const useAlarms = create<Alarms>()(() => ({ raised: [], needsPress: false }));

export const soundingAlarm = ({ raised }: Pick<Alarms, 'raised'>): Alarm | null =>
  raised.find(({ silenced }) => !silenced)?.alarm ?? null;

function change(raised: readonly RaisedAlarm[]) {
  useAlarms.setState({ raised: raised.toSorted((a, b) => b.alarm.urgency - a.alarm.urgency) });
  const sounding = soundingAlarm(useAlarms.getState());
  // One that fails is told, and takes neither the others nor the alarm along.
  attempt(() => playSound(sounding?.sound ?? null, (needsPress) => useAlarms.setState({ needsPress })));
  attempt(() => vibrate(sounding?.vibrates ?? false));
  keepAwake('alarm', raised.length > 0);
}

const GROWN = 1.5;
const SILENT_MS = 180_000;

function isNews({ growsWith }: Alarm, values: Values, silenced: RaisedAlarm['silenced']): boolean {
  if (!growsWith || !silenced) return false;
  const isGrown = Number(values[growsWith]) > GROWN * Number(silenced.values[growsWith]);
  return isGrown || performance.now() - silenced.at > SILENT_MS;
}

/**
 * Raises an alarm, or ends it. Whoever watches something calls this at each look: what stays as it is changes nothing,
 * so a silenced alarm stays silent until it has ended, or `growsWith` says otherwise. `values` fill the strip's text. Another record with the same `id` may
 * offer other answers.
 */
export function setAlarm(alarm: Alarm, isOn: boolean, values: Values = {}): void {
  const { raised } = useAlarms.getState();
  const known = raised.find((other) => other.alarm.id === alarm.id);
  if (!isOn) {
    if (!known) return;
    change(raised.filter((other) => other !== known));
    if (known.alarm.notification) endNotification(known.alarm.notification);
  } else if (known && isNews(alarm, values, known.silenced)) {
    soundAgain(alarm, values);
  } else if (!known) {
    change([...raised, { alarm, values, silenced: null }]);
    if (alarm.notification) notify(alarm.notification, values);
  } else if (known.alarm !== alarm || JSON.stringify(known.values) !== JSON.stringify(values)) {
    change(raised.map((other) => (other === known ? { ...known, alarm, values } : other)));
  }
}

function silenceHere(id: string) {
  const { raised } = useAlarms.getState();
  const silenced = raised.find(({ alarm }) => alarm.id === id);
  if (!silenced) return;
  const answered = { ...silenced, silenced: { values: silenced.values, at: performance.now() } };
  change(raised.map((other) => (other === silenced ? answered : other)));
  if (silenced.alarm.notification) endNotification(silenced.alarm.notification); // it has been seen
}

/** No text of the sailor's, so its name doesn't begin as theirs do. */
const SILENCED = 'silenced-of-brivanta';

/** Only this one: another alarm still sounds. Every window of the program gives the same alarms, so all fall silent. */
export function silenceAlarm(id: string): void {
  silenceHere(id);
  tellOtherWindows(SILENCED, `${id} ${Date.now()}`);
}

/** Silences what other windows silence. Returns the unsubscribe function. */
export const followSilence = () =>
  followOtherWindows(SILENCED, (text) => silenceHere(text?.split(' ')[0] ?? ''));

/** Also when it was silenced. */
export function soundAgain(alarm: Alarm, values?: Values): void {
  setAlarm(alarm, false);
  setAlarm(alarm, true, values);
}
