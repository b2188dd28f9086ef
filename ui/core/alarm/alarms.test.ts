import { afterEach, expect, test, vi } from 'vitest';
import { samplesOf } from './alarmSound';
import { type Alarm, setAlarm, silenceAlarm, soundingAlarm, useAlarms } from './alarms';

const alarm = (id: string, urgency: number): Alarm => ({
  id,
  urgency,
  sound: { gain: 1, tones: [[880, 100]] },
});
const sounds = () => soundingAlarm(useAlarms.getState())?.id;

test('the most urgent alarm sounds; the next one when it is silenced or over, and silence ends with its alarm', () => {
  const [mob, anchor] = [alarm('mob', 100), alarm('anchor', 60)];
  setAlarm(anchor, true);
  setAlarm(mob, true);
  expect(sounds()).toBe('mob');
  silenceAlarm('mob');
  setAlarm(mob, true);
  expect(sounds()).toBe('anchor');
  silenceAlarm('anchor');
  expect(sounds()).toBeUndefined();
  setAlarm(mob, false);
  setAlarm(mob, true);
  expect(sounds()).toBe('mob');
});

afterEach(() => vi.useRealTimers());

test('what gets worse sounds again once it has grown by half, and after three minutes anyway', () => {
  vi.useFakeTimers();
  const drag = { ...alarm('drag', 60), growsWith: 'metres' };
  const dragsBy = (metres: number) => {
    setAlarm(drag, true, { metres });
    return sounds();
  };
  setAlarm(alarm('mob', 100), false);
  expect(dragsBy(110)).toBe('drag');
  silenceAlarm('drag');
  expect([dragsBy(111), dragsBy(164)]).toEqual([undefined, undefined]);
  expect(dragsBy(166)).toBe('drag');
  silenceAlarm('drag');
  vi.advanceTimersByTime(170_000);
  expect(dragsBy(166)).toBeUndefined();
  vi.advanceTimersByTime(11_000);
  expect(dragsBy(166)).toBe('drag');
});

test('a sound is square waves and pauses, one after the other', () => {
  const samples = samplesOf({ gain: 0.5, tones: [[250, 8], [0, 2]] }, 1000); // biome-ignore format: a row
  expect([...samples]).toEqual([0.5, 0.5, -0.5, -0.5, 0.5, 0.5, -0.5, -0.5, 0, 0]);
});
