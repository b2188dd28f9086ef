import { expect, test } from 'vitest';
import { ageWhenOld, NO_AGES, oldReadings } from './readingAge';

test('readings to steer by are old after half a minute, others after ten minutes, and those that are sent only once never', () => {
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
  // Seconds are shown in steps of five.
  expect(oldReadings(seenAt, 47_000)).toEqual({
    'navigation.position': '45 s',
    'environment.depth.belowKeel': '45 s',
    'steering.autopilot.state': '45 s',
  });
  expect(oldReadings(seenAt, -600_000)).toHaveProperty(['navigation.position']); // the clock was set back
  expect(ageWhenOld(0, -600_000)).toBeDefined();
  expect(Object.values(oldReadings(seenAt, 26 * 3_600_000))).toEqual(Array(5).fill('26h')); // all but capacity and variation
});
