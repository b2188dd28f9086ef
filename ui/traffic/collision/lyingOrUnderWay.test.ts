/*
 * Runs ten simulated boats through a quarter of an hour each and compares what the resting place,
 * grounding and collision watch features conclude. A track gives metres from the start for each
 * second. The test loop turns it into a position and a speed, writes them to the `useBoat` store
 * and moves the fake clock on by a second. The features are opened once for all cases, so the
 * store has to be reset between them.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { readLand } from '../../../common/land/readLand';
import { destinationPoint, type LatLng } from '../../../common/sphere';
import { setOverlay } from '../../core/session/overlays';
import { useBoat } from '../../core/session/useBoat';
import { stubStorage } from '../../core/store/storageForTests';
import { openRestingPlace, useRestingPlace } from '../../onboard/ship/restingPlace';
import { openGrounding, useGroundingDetection } from '../../safety/grounding/useGroundingDetection';
import { collision } from '../texts';
import { openCollisionWatch, useCollisions } from './collisionWatch';

// This promise never settles, so code that awaits the loader stays waiting. The test calls
// `readLand` itself.
vi.mock('../../geo/land/loadLand', () => ({ ensureLandLoaded: () => new Promise(() => {}) }));

let cleanUps: (() => void)[] = [];
beforeAll(() => {
  readLand();
  // Must come before the features open: a timer started earlier would be real and ignore
  // `advanceTimersByTime`.
  vi.useFakeTimers();
  stubStorage();
  for (const name of ['addEventListener', 'removeEventListener']) vi.stubGlobal(name, vi.fn());
  setOverlay('showCPATCPA', true);
  cleanUps = [openRestingPlace(), openGrounding(), openCollisionWatch()];
});
afterEach(() => {
  // Another boat takes the place of this one, so that each feature starts anew.
  useBoat.setState({ isSimulated: true });
  useBoat.setState({ isSimulated: false });
});
afterAll(() => {
  // The features close while the clock is still fake, so that timers are cleared by the same fake
  // functions that set them.
  for (const cleanUp of cleanUps) cleanUp();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const ROADSTEAD: LatLng = { lat: 47.382, lng: -3.2 }; // off Sauzon, Belle-Île
const SIX_MILES_OFF: LatLng = { lat: 43.15, lng: 5.15 }; // off Marseille
const ATLANTIC: LatLng = { lat: 45, lng: -20 };

/**
 * One knot in metres per second, about 0.514.
 */
const KN = 1852 / 3600;
/** Metres north and east of the start, by the seconds since then. */
type Track = (second: number) => readonly [north: number, east: number];
const straight =
  (knots: number): Track =>
  (second) => [knots * KN * second, 0];
/** Five minutes at 5 knots, and then this track. */
const afterSailing =
  (track: Track): Track =>
  (second) => {
    // The inner track's clock stands at 0 for the first 300 seconds. At second 400 the result is
    // `track(100)`, shifted about 772 m north.
    const [north, east] = track(Math.max(0, second - 300));
    return [5 * KN * Math.min(second, 300) + north, east];
  };
/**
 * The speed peaks at 2π · metres / period: 35 m in 150 s gives about 2.9 knots, 10 m in 600 s only
 * 0.2.
 */
const swinging =
  (metres: number, periodS: number): Track =>
  (second) => [0, metres * Math.sin((2 * Math.PI * second) / periodS)];
/** Close-hauled at 5 knots, with a tack every minute and a half. */
const tacking: Track = (second) => {
  // East grows to about 164 m at second 90 and is back at 0 at second 180, while north grows
  // steadily.
  const leg = second % 180;
  const along = 5 * KN * Math.SQRT1_2;
  return [along * second, along * (leg < 90 ? leg : 180 - leg)];
};
const still: Track = () => [0, 0];

// After a quarter of an hour: does she lie at anchor or at a berth? May she be aground? Does the collision watch run?
test.each([
  { boat: 'tacks along the coast', from: ROADSTEAD, track: tacking, lies: false, aground: false, watched: true },
  { boat: 'motors dead slow', from: ROADSTEAD, track: straight(1), lies: false, aground: false, watched: true },
  { boat: 'ghosts along', from: SIX_MILES_OFF, track: straight(1.2), lies: false, aground: false, watched: true },
  { boat: 'ghosts away from her anchorage', from: ROADSTEAD, track: (s: number) => straight(1.2)(Math.max(0, s - 450)), lies: false, aground: false, watched: true },
  { boat: 'drifts offshore', from: ATLANTIC, track: straight(0.9), lies: false, aground: false, watched: true },
  { boat: 'is becalmed offshore', from: ATLANTIC, track: afterSailing(straight(0.1)), lies: true, aground: false, watched: true },
  { boat: 'sheers about at anchor', from: ROADSTEAD, track: afterSailing(swinging(35, 150)), lies: true, aground: false, watched: true },
  { boat: 'lies at anchor in a calm', from: ROADSTEAD, track: swinging(10, 600), lies: true, aground: false, watched: false },
  { boat: 'lies at a berth, with a wandering GPS', from: ROADSTEAD, track: swinging(12, 120), speed: (s: number) => 0.3 + 0.3 * Math.sin(s / 7), lies: true, aground: false, watched: false },
  { boat: 'has run aground', from: ROADSTEAD, track: afterSailing(still), lies: true, aground: true, watched: false },
])('a boat that $boat: lies $lies, aground $aground, ships watched $watched', ({ boat: _, from, track, speed, ...answers }) => {
  for (let second = 0; second < 900; second++) {
    // Second 0 looks back to second -1, which the tracks extrapolate, so a moving boat has her
    // full speed from the first report.
    const [[north, east], [lastNorth, lastEast]] = [track(second), track(second - 1)];
    const northward = destinationPoint(from.lat, from.lng, 0, north);
    const newest = { ...destinationPoint(northward.lat, northward.lng, 90, east), at: Date.now(), source: 'instruments' as const, accuracyM: null };
    const knots = Math.hypot(north - lastNorth, east - lastEast) / KN;
    // A row's own `speed` replaces the one derived from the track, even when it is 0. The course
    // stays 0 also while she tacks or swings.
    useBoat.setState({ newest, position: newest, course: 0, speed: speed?.(second) ?? knots });
    vi.advanceTimersByTime(1000);
  }
  // Any other reason for an unavailable watch still counts as watched. `answers` holds just the
  // columns not destructured by name, so a new input column must be named there.
  expect({
    lies: useRestingPlace.getState().place !== null,
    aground: useGroundingDetection.getState().detected,
    watched: ![collision.tooSlow, collision.atAnchor].includes(useCollisions.getState().unavailableReason as never),
  }).toEqual(answers);
}); // biome-ignore format: a table
