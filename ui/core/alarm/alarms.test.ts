import { expect, test } from 'vitest';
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

test('a sound is square waves and pauses, one after the other', () => {
  const samples = samplesOf({ gain: 0.5, tones: [[250, 8], [0, 2]] }, 1000); // biome-ignore format: a row
  expect([...samples]).toEqual([0.5, 0.5, -0.5, -0.5, 0.5, 0.5, -0.5, -0.5, 0, 0]);
});
