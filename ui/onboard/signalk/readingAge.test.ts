import { expect, test } from 'vitest';
import { emptySignalKSnapshot } from './instrumentSnapshot';
import { NO_AGES, oldReadings, presentMovement } from './readingAge';

test('what somebody steers by is old after half a minute, the rest after ten; what is told once never', () => {
  const seenAt = {
    'navigation.position': 0,
    'environment.depth.belowKeel': 0,
    'environment.outside.pressure': 0,
    'tanks.fuel.0.currentLevel': 0,
    'tanks.fuel.0.capacity': 0,
    'navigation.magneticVariation': 0,
    'steering.autopilot.state': 0,
  };
  expect(oldReadings(seenAt, 30_000)).toBe(NO_AGES);
  expect(oldReadings(seenAt, 47_000)).toEqual({
    'navigation.position': '45 s',
    'environment.depth.belowKeel': '45 s',
  });
  expect(Object.values(oldReadings(seenAt, 26 * 3_600_000))).toEqual(Array(4).fill('26 h'));
});

test('a compass that has died no longer points the bow, until the position is old as well', () => {
  const navigation = { ...emptySignalKSnapshot().navigation, headingTrue: 1, courseOverGround: 2 };
  const oldCompass = { 'navigation.headingTrue': '45 s' };
  expect(presentMovement(navigation, oldCompass)).toEqual({ ...navigation, headingTrue: null });
  const oldCourse = { 'navigation.courseOverGroundTrue': '45 s' };
  expect(presentMovement(navigation, oldCourse)).toEqual({ ...navigation, courseOverGround: null });
  expect(presentMovement(navigation, { ...oldCompass, 'navigation.position': '45 s' })).toBe(navigation);
});
