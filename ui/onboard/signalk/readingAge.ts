import { formatReadingAge } from '../../core/i18n/durations';
import type { BoatReadings, NavigationReadings } from './instrumentSnapshot';

/** How long a value to steer by counts as the present one. */
export const QUICK_MS = 30_000;
/** The same for what changes slowly. */
export const SLOW_MS = 10 * 60_000;

/** Values to steer by are old after half a minute. */
const QUICK = /^(navigation|steering|environment\.(wind|depth))\./;
const SLOW = /^(environment\.(water|outside)|electrical|tanks)\./;

/** These are sent once, or only when they change, so they never count as old. */
const LASTING = /^(navigation\.magneticVariation|electrical\..*\.name|tanks\..*\.capacity)$/;

/** The age, as text, of each value that is no longer new, by its Signal K path. */
export type Ages = Readonly<Record<string, string>>;

export const NO_AGES: Ages = {};

export function oldReadings(seenAt: BoatReadings['seenAt'], now: number): Ages {
  const old = Object.entries(seenAt).flatMap(([path, at]) => {
    const age = Math.abs(now - at); // after the clock was set back, too, nobody knows that a value is new
    if (age <= QUICK_MS || LASTING.test(path)) return [];
    return QUICK.test(path) || (SLOW.test(path) && age > SLOW_MS) ? [[path, formatReadingAge(age)]] : [];
  });
  return old.length ? Object.fromEntries(old) : NO_AGES;
}

/**
 * Whether a value to steer by is still new. Values of a demonstration have no time and are always new. One from the
 * future isn't: the clock has been set back, and nobody knows how old it is.
 */
export const isNew = (seenAt: BoatReadings['seenAt'], path: string, now: number, limitMs = QUICK_MS) =>
  Math.abs(now - (seenAt[path] ?? now)) <= limitMs;

/** The age of a value to steer by, as text; undefined while it is new. */
export const ageWhenOld = (at: number, now: number) =>
  now - at > QUICK_MS ? formatReadingAge(now - at) : undefined;

/** The readings with old ones set to null: the heading of a broken compass must not be shown as the present one. */
export function presentMovement(
  navigation: NavigationReadings,
  seenAt: BoatReadings['seenAt'],
  now: number,
  limitMs = QUICK_MS,
): NavigationReadings {
  const present = (path: string, value: number | null) =>
    isNew(seenAt, `navigation.${path}`, now, limitMs) ? value : null;
  return {
    ...navigation,
    speedOverGround: present('speedOverGround', navigation.speedOverGround),
    courseOverGround: present('courseOverGroundTrue', navigation.courseOverGround),
    headingMagnetic: present('headingMagnetic', navigation.headingMagnetic),
    headingTrue: present('headingTrue', navigation.headingTrue),
    speedThroughWater: present('speedThroughWater', navigation.speedThroughWater),
    heel: present('attitude', navigation.heel),
  };
}

/** The Signal K path from which the snapshot takes its depth. */
export const depthPath = (seenAt: BoatReadings['seenAt']) =>
  `environment.depth.${'environment.depth.belowKeel' in seenAt ? 'belowKeel' : 'belowTransducer'}`;
