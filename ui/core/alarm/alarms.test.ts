/*
 * Drives the alarm store through `setAlarm` and `silenceAlarm` and asks `soundingAlarm` which
 * alarm would be heard; the last test checks the samples of a tone. The store is shared and not
 * emptied between tests, so the second test first has to end the alarm that the first left
 * sounding.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { samplesOf } from './alarmSound';
import { type Alarm, setAlarm, silenceAlarm, soundingAlarm, useAlarms } from './alarms';

const alarm = (id: string, urgency: number): Alarm => ({
  id,
  urgency,
  sound: { gain: 1, tones: [[880, 100]] },
});
const soundingId = () => soundingAlarm(useAlarms.getState())?.id;

test('the most urgent alarm that is not silenced sounds, and a silenced one sounds again when it is raised again', () => {
  const mob = alarm('mob', 100);
  const anchor = alarm('anchor', 60);
  setAlarm(anchor, true);
  setAlarm(mob, true);
  expect(soundingId()).toBe('mob');
  silenceAlarm('mob');
  // Raising it again without ending it first keeps its silenced mark, so the less urgent anchor
  // alarm is heard.
  setAlarm(mob, true);
  expect(soundingId()).toBe('anchor');
  silenceAlarm('anchor');
  expect(soundingId()).toBeUndefined();
  setAlarm(mob, false);
  setAlarm(mob, true);
  expect(soundingId()).toBe('mob');
});

afterEach(() => vi.useRealTimers());

test('a silenced alarm sounds again once its value has grown by half, and after three minutes in any case', () => {
  vi.useFakeTimers();
  const drag = { ...alarm('drag', 60), growsWith: 'metres' };
  const dragsBy = (metres: number) => {
    setAlarm(drag, true, { metres });
    return soundingId();
  };
  setAlarm(alarm('mob', 100), false); // left on by the test before
  expect(dragsBy(110)).toBe('drag');
  silenceAlarm('drag');
  // Silenced at 110 metres, it must exceed 1.5 × 110 = 165 to sound; the update to 111 doesn't
  // move that base.
  expect([dragsBy(111), dragsBy(164)]).toEqual([undefined, undefined]);
  expect(dragsBy(166)).toBe('drag');
  silenceAlarm('drag');
  vi.advanceTimersByTime(170_000);
  expect(dragsBy(166)).toBeUndefined();
  // 170 s + 11 s = 181 s, past the limit of 180 s, with the value unchanged.
  vi.advanceTimersByTime(11_000);
  expect(dragsBy(166)).toBe('drag');
});

test('a sound consists of square waves and pauses, one after the other', () => {
  const samples = samplesOf({ gain: 0.5, tones: [[250, 8], [0, 2]] }, 1000); // biome-ignore format: a row
  // At 1000 samples a second a wave of 250 Hz has four.
  expect([...samples]).toEqual([0.5, 0.5, -0.5, -0.5, 0.5, 0.5, -0.5, -0.5, 0, 0]);
});
