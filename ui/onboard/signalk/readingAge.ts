import { formatReadingAge } from '../../core/i18n/durations';
import type { BoatReadings, NavigationReadings } from './instrumentSnapshot';

/** Age above which a reading counts as old if the boat is steered by it. */
export const STEERING_MAX_AGE_MS = 30_000;
/** Age above which a reading counts as old if it changes slowly. */
export const SLOW_MAX_AGE_MS = 10 * 60_000;

const STEERING_PATHS = /^(navigation|steering|environment\.(wind|depth))\./;
const SLOW_PATHS = /^(environment\.(water|outside)|electrical|tanks)\./;
/** Readings that are sent once, or only when they change. They never count as old. */
const LASTING_PATHS = /^(navigation\.magneticVariation|electrical\..*\.name|tanks\..*\.capacity)$/;

/** The ages of old readings as text ("45 s"), by their Signal K path. New readings are left out. */
export type Ages = Readonly<Record<string, string>>;

export const NO_AGES: Ages = {};

/** The old readings, each with its age. */
export function oldReadings(seenAt: BoatReadings['seenAt'], now: number): Ages {
  const old = Object.entries(seenAt).flatMap(([path, seenMs]) => {
    const age = Math.abs(now - seenMs); // a time in the future shows that the clock was set back: the age is unknown
    if (age <= STEERING_MAX_AGE_MS || LASTING_PATHS.test(path)) return [];
    return STEERING_PATHS.test(path) || (SLOW_PATHS.test(path) && age > SLOW_MAX_AGE_MS)
      ? [[path, formatReadingAge(age)]]
      : [];
  });
  return old.length ? Object.fromEntries(old) : NO_AGES;
}

/**
 * Whether a reading is recent enough to steer by. Readings of a demonstration have no time, and always count as recent. A
 * reading with a time in the future doesn't: the clock was set back, so its age is unknown.
 */
export const isNew = (
  seenAt: BoatReadings['seenAt'],
  path: string,
  now: number,
  limitMs = STEERING_MAX_AGE_MS,
) => Math.abs(now - (seenAt[path] ?? now)) <= limitMs;

/** The age of a reading as text; undefined while it is recent enough to steer by. */
export function ageWhenOld(measuredMs: number, now: number): string | undefined {
  const age = Math.abs(now - measuredMs); // the time can be in the future, see `oldReadings`
  return age > STEERING_MAX_AGE_MS ? formatReadingAge(age) : undefined;
}

/**
 * Returns the readings with old ones set to null, so that the last heading of a broken compass isn't taken for the current one.
 * The position and the variation stay, whatever their age.
 */
export function currentMovement(
  navigation: NavigationReadings,
  seenAt: BoatReadings['seenAt'],
  now: number,
  limitMs = STEERING_MAX_AGE_MS,
): NavigationReadings {
  const ifRecent = (path: string, value: number | null) =>
    isNew(seenAt, `navigation.${path}`, now, limitMs) ? value : null;
  return {
    ...navigation,
    speedOverGround: ifRecent('speedOverGround', navigation.speedOverGround),
    courseOverGround: ifRecent('courseOverGroundTrue', navigation.courseOverGround),
    headingMagnetic: ifRecent('headingMagnetic', navigation.headingMagnetic),
    headingTrue: ifRecent('headingTrue', navigation.headingTrue),
    speedThroughWater: ifRecent('speedThroughWater', navigation.speedThroughWater),
    heel: ifRecent('attitude', navigation.heel),
  };
}

/** The Signal K path of the displayed depth: below the keel if the boat sends that, otherwise below the transducer. */
export const depthPath = (seenAt: BoatReadings['seenAt']) =>
  `environment.depth.${'environment.depth.belowKeel' in seenAt ? 'belowKeel' : 'belowTransducer'}`;
