import { haversineNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { BoatPosition, BoatReadings, ReceiverPosition, ReceiverState } from './instrumentSnapshot';
import { STEERING_MAX_AGE_MS } from './readingAge';

// Decides which values of a satellite receiver are taken. One that has lost its satellites repeats its last position, and a
// spoofed one reports a wrong position with a good fix. A source is the `$source` of a receiver.

export const FIX_QUALITY = 'navigation.gnss.methodQuality';

/** The Signal K paths of the values that depend on the fix, and their fields in the readings. */
const RECEIVER_FIELDS = {
  'navigation.position': 'position',
  'navigation.speedOverGround': 'speedOverGround',
  'navigation.courseOverGroundTrue': 'courseOverGround',
} as const;
type ReceiverPath = keyof typeof RECEIVER_FIELDS;

export const isReceiverPath = (path: string): path is ReceiverPath => Object.hasOwn(RECEIVER_FIELDS, path);

const NO_FIX = /^(no |error|estimated|manual|simulat)/i;

/** Whether a reported quality means a fix, of any satellite system; null when it says nothing about it. */
export function fixIn(quality: unknown): boolean | null {
  const modes = typeof quality === 'object' ? Object.values(quality ?? {}) : [quality];
  const words = modes.filter((mode) => typeof mode === 'string');
  return words.length > 0 ? words.some((word) => !NO_FIX.test(word)) : null;
}

/** A receiver that has reported nothing yet. It counts as one with a fix, since many never report a quality. */
const NEW_RECEIVER: ReceiverState = {
  qualityAt: null,
  hasFix: true,
  checkpoint: null,
  position: null,
  isImplausible: false,
};

const isRecent = (timeMs: number, now: number) => Math.abs(now - timeMs) <= STEERING_MAX_AGE_MS;

const withReceiver = (readings: BoatReadings, source: string, receiver: ReceiverState): BoatReadings => ({
  ...readings,
  receivers: { ...readings.receivers, [source]: receiver },
});

/** The readings after a receiver has reported the quality of its fix. Without a fix, its last values are rolled back. */
export function afterFixQuality(
  readings: BoatReadings,
  source: string,
  hasFix: boolean,
  reportedAt: number,
  now: number,
): BoatReadings {
  const isGood = hasFix && isRecent(reportedAt, now);
  const next = isGood ? readings : rolledBack(readings, source);
  const receiver = next.receivers[source] ?? NEW_RECEIVER;
  return withReceiver(next, source, { ...receiver, qualityAt: reportedAt, hasFix: isGood, checkpoint: null });
}

/**
 * The readings before a receiver's next values are taken: saves a checkpoint, because its quality may be reported after
 * them. A quality that isn't renewed counts as a lost fix. Some servers drop the sentence that says "no fix" when it
 * contains nothing else, and pass on the last position as a new one.
 */
export function beforeReceiverValues(readings: BoatReadings, source: string, now: number): BoatReadings {
  const receiver = readings.receivers[source] ?? NEW_RECEIVER;
  const { qualityAt, hasFix, checkpoint } = receiver;
  if (!hasFix) return readings;
  if (qualityAt !== null && !isRecent(qualityAt, now))
    return afterFixQuality(readings, source, false, qualityAt, now);
  if (checkpoint && isRecent(checkpoint.since, now)) return readings;
  const { navigation, seenAt, sources } = readings;
  return withReceiver(readings, source, {
    ...receiver,
    checkpoint: { since: now, navigation, seenAt, sources },
  });
}

const FASTEST_KN = 100;
/** Error of a receiver that has just found its satellites. */
const ERROR_NM = 2;

/**
 * A position after a leap is ignored for no longer than this. A spoofed receiver may report the same wrong position for
 * hours, but by then the watches have woken the crew.
 */
const MAX_IGNORED_MS = 3 * 60_000;

const isWithinReach = (from: BoatPosition, to: BoatPosition, passedMs: number) =>
  haversineNm(from.latitude, from.longitude, to.latitude, to.longitude) <=
  ERROR_NM + (FASTEST_KN * Math.abs(passedMs)) / HOUR_MS;

/**
 * The readings after a receiver has reported a position (null for an impossible one), before the position itself is taken.
 * One that no boat can have reached is ignored until it has been reported for as long as the position before the leap,
 * since either of them may be the wrong one. A leap back to the position before is accepted at once.
 */
export function afterReceiverPosition(
  readings: BoatReadings,
  source: string,
  reported: BoatPosition | null,
  now: number,
): BoatReadings {
  const receiver = readings.receivers[source] ?? NEW_RECEIVER;
  if (!reported) return withReceiver(readings, source, { ...receiver, position: null, isImplausible: true });
  const { latitude, longitude } = reported;
  const last = receiver.position;
  const since = last && isWithinReach(last, reported, now - last.at) ? last.since : now;
  const position: ReceiverPosition = { latitude, longitude, at: now, since };

  const accepted = acceptedPosition(readings, now);
  // The boat must have got there by the time of the first report. It can't have sailed there after a leap.
  const isReached =
    !accepted || isWithinReach(accepted, reported, (since > accepted.at ? since : now) - accepted.at);
  const beforeLeap = readings.positionBeforeLeap;
  const isLeapBack =
    !isReached &&
    beforeLeap !== null &&
    isWithinReach(beforeLeap, reported, now - beforeLeap.at) &&
    provenMs(beforeLeap) >= provenMs(accepted);
  const isImplausible = !isReached && !isLeapBack && Math.abs(now - since) < provenMs(accepted);

  const next = withReceiver(readings, source, { ...receiver, position, isImplausible });
  if (isImplausible || !hasFix(next, source) || (accepted && isReached)) return next;
  return isLeapBack
    ? { ...next, positionSince: beforeLeap.since, positionBeforeLeap: null }
    : { ...next, positionSince: since, positionBeforeLeap: accepted };
}

/** The boat's position in the readings, with its time. */
function acceptedPosition(
  { navigation, seenAt, positionSince }: BoatReadings,
  now: number,
): ReceiverPosition | null {
  const at = seenAt['navigation.position'] ?? now;
  return navigation.position && { ...navigation.position, at, since: positionSince ?? at };
}

/** For how long a position was reported without a leap; 0 for one that the boat's server has only stored. */
const provenMs = ({ at, since }: ReceiverPosition) => Math.min(MAX_IGNORED_MS, Math.max(0, at - since));

/** Whether the values of a receiver can be taken. */
export const hasFix = ({ receivers }: BoatReadings, source: string): boolean => {
  const { hasFix, isImplausible } = receivers[source] ?? NEW_RECEIVER;
  return hasFix && !isImplausible;
};

/** Restores the values of a receiver from its checkpoint, when its fix was last known to be good. */
function rolledBack(readings: BoatReadings, source: string): BoatReadings {
  const checkpoint = readings.receivers[source]?.checkpoint;
  if (!checkpoint) return readings;
  const navigation = { ...readings.navigation };
  const seenAt = { ...readings.seenAt };
  const sources = { ...readings.sources };
  const paths = Object.keys(RECEIVER_FIELDS) as ReceiverPath[];
  for (const path of paths.filter((path) => readings.sources[path] === source)) {
    const field = RECEIVER_FIELDS[path];
    Object.assign(navigation, { [field]: checkpoint.navigation[field] });
    restoreKey(seenAt, checkpoint.seenAt, path);
    restoreKey(sources, checkpoint.sources, path);
  }
  return { ...readings, navigation, seenAt, sources };
}

function restoreKey<T>(record: Record<string, T>, saved: Readonly<Record<string, T>>, key: string) {
  const value = saved[key];
  if (value === undefined) delete record[key];
  else record[key] = value;
}

/** Whether the boat's position comes from a receiver that reports when it loses its satellites. */
export const reportsFixQuality = ({ receivers, sources }: BoatReadings): boolean =>
  receivers[sources['navigation.position'] ?? '']?.qualityAt != null;
