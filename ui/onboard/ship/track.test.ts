/*
 * Moves an imaginary boat second by second and checks the speed and course that her track yields
 * when the device reports positions only. Each pass goes through `boatNow`, `nextTrack` and
 * `withMovement` in the same order as `openBoat`, and only the last result is compared.
 */
import { expect, test } from 'vitest';
import { destinationPoint } from '../../../common/sphere';
import { boatNow } from './boatNow';
import { NO_TRACK, nextTrack, withMovement } from './track';

const NOW = 1_000_000;

/** Metres east of the start, each second. Five knots are 2.57 m/s. */
const sailing = (second: number) => 2.57 * second;
const still = () => 0;

// A speed of null means unknown, 0 that a boat which has moved now lies still. The wandering
// positions span at most 24 m, less than the 2 × 15 m allowed for errors; the rough receiver needs
// more than 2 × 50 m, which takes 101 s. A repeated position counts as sailing on for 45 s, so 20
// s keep the speed and 100 s give 0.
test.each([
  { boat: 'has just left', eastM: sailing, seconds: 12, speed: null, course: null },
  { boat: 'sails east', eastM: sailing, seconds: 90, speed: 5, course: 90 },
  { boat: 'sails slowly, with a rough receiver', eastM: (s: number) => s, accuracyM: () => 50, seconds: 170, speed: 1.9, course: 90 }, // biome-ignore format: a row
  { boat: 'lies at a berth, while the positions wander', eastM: (s: number) => 12 * Math.sin(s / 20), seconds: 600, speed: null, course: null }, // biome-ignore format: a row
  { boat: 'lies at a berth, and the network moves her', eastM: (s: number) => (s < 300 ? 0 : 400), seconds: 340, speed: null, course: null }, // biome-ignore format: a row
  { boat: 'has had no satellites for 20 s', eastM: (s: number) => sailing(Math.min(s, 100)), seconds: 120, speed: 5, course: 90 }, // biome-ignore format: a row
  { boat: 'has stopped', eastM: (s: number) => sailing(Math.min(s, 100)), seconds: 200, speed: 0, course: null }, // biome-ignore format: a row
  { boat: 'has turned back', eastM: (s: number) => 300 - Math.abs(sailing(s) - 300), seconds: 180, speed: 5, course: 270 }, // biome-ignore format: a row
  { boat: 'has lost her GPS, so that the network locates her', eastM: (s: number) => (s < 100 ? sailing(s) : 3000), seconds: 400, accuracyM: (s: number) => (s < 100 ? 10 : 3000), speed: null, course: null }, // biome-ignore format: a row
  { boat: 'never moves', eastM: still, seconds: 200, speed: null, course: null },
])('from positions only, a boat that $boat has a speed of $speed kn', ({ eastM, seconds, speed, course, accuracyM = () => 10 }) => {
  let track = NO_TRACK;
  let boat = boatNow(null, null, NOW);
  for (let second = 0; second <= seconds; second++) {
    const now = NOW + second * 1000;
    // The start lies about 80 m west of the 180° meridian, so a boat that sails far enough crosses
    // it.
    const place = destinationPoint(44, 179.999, 90, eastM(second));
    const device = { ...place, timeMs: now, accuracyM: accuracyM(second), course: null, speed: null };
    const measured = boatNow(null, device, now);
    track = nextTrack(track, measured, now);
    boat = withMovement(measured, track, now);
  }
  // Null and 0 pass through `&&` and must match exactly; other values may differ by less than 0.5.
  const about = (value: number | null) => value && expect.closeTo(value, 0);
  expect(boat).toMatchObject({ speed: about(speed), course: about(course) });
}); // biome-ignore format: a table
