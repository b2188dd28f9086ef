import { haversineMeters, haversineNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type {
  BoatReadings,
  ReceiverPosition,
  ReceiverState,
  ReportedPosition,
  SignalKPosition,
} from './instrumentSnapshot';
import { STEERING_MAX_AGE_MS } from './readingAge';
import { msToKnots } from './units';

// Decides which values of a GPS receiver are accepted. A receiver that has lost its satellites repeats its last position, one
// that hangs does so with its last speed, and one with a spoofed signal reports a wrong position with a good fix. A source is the
// `$source` of a receiver.

export const FIX_QUALITY = 'navigation.gnss.methodQuality';
const POSITION = 'navigation.position';

/** The Signal K paths of the values that depend on the fix, and their fields in the readings. */
const RECEIVER_FIELDS = {
  [POSITION]: 'position',
  'navigation.speedOverGround': 'speedOverGround',
  'navigation.courseOverGroundTrue': 'courseOverGround',
} as const;
type ReceiverPath = keyof typeof RECEIVER_FIELDS;

export const isReceiverPath = (path: string): path is ReceiverPath => Object.hasOwn(RECEIVER_FIELDS, path);

const NO_FIX = /^(no |error|estimated|manual|simulat)/i;

/** Whether a reported quality means that at least one satellite system has a fix. Null if it contains no quality. */
export function fixIn(quality: unknown): boolean | null {
  const modes = typeof quality === 'object' ? Object.values(quality ?? {}) : [quality];
  const qualities = modes.filter((mode) => typeof mode === 'string');
  return qualities.length > 0 ? qualities.some((text) => !NO_FIX.test(text)) : null;
}

/** A receiver that has reported nothing yet. It counts as one with a fix, since many never report a quality. */
const NEW_RECEIVER: ReceiverState = {
  qualityAt: null,
  hasFix: true,
  checkpoint: null,
  position: null,
  movesAt: null,
  isImplausible: false,
  isHung: false,
};

const isRecent = (timeMs: number, now: number) => Math.abs(now - timeMs) <= STEERING_MAX_AGE_MS;

const withReceiver = (readings: BoatReadings, source: string, receiver: ReceiverState): BoatReadings => ({
  ...readings,
  receivers: { ...readings.receivers, [source]: receiver },
});

/**
 * Returns the readings after a receiver has reported the quality of its fix. Without a fix, its last values are rolled back.
 */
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
 * Prepares the readings for a receiver's next values: saves a checkpoint, because the quality of its fix may be reported after
 * them. Without new quality reports, the fix counts as lost after a while: some servers drop a sentence that contains only "no
 * fix", and pass on the last position as a new one.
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

const MOVING_KN = 1;

/** Returns the readings after a receiver has reported a speed in metres a second. Doesn't store it as the boat's. */
export function afterReceiverSpeed(
  readings: BoatReadings,
  source: string,
  speed: number,
  now: number,
): BoatReadings {
  const receiver = readings.receivers[source] ?? NEW_RECEIVER;
  const movesAt = msToKnots(speed) >= MOVING_KN ? now : receiver.movesAt;
  return withReceiver(readings, source, { ...receiver, movesAt });
}

const HELD_MS = 60_000;
/** Distance that two working receivers may be apart. */
const RECEIVERS_APART_M = 50;

/**
 * Whether a receiver hangs: it has repeated its position to the last digit for a minute, while its own speed or another receiver
 * shows that the boat moves. Without such a sign she may lie still, because some receivers then hold their position. Once the other
 * one is silent, it counts again only if it is near the place that the other one reported last.
 */
function isHanging(
  { receivers }: BoatReadings,
  source: string,
  position: ReportedPosition,
  accepted: ReceiverPosition | null,
  now: number,
): boolean {
  if (now - position.changedAt < HELD_MS) return false;
  const { latitude, longitude } = position;
  const isElsewhere =
    accepted !== null &&
    haversineMeters(accepted.latitude, accepted.longitude, latitude, longitude) > RECEIVERS_APART_M;
  return (
    (receivers[source]?.isHung === true && isElsewhere) ||
    Object.keys(receivers).some((other) => {
      const { movesAt } = receivers[other] ?? NEW_RECEIVER;
      return (
        movesAt !== null &&
        isRecent(movesAt, now) &&
        (other === source || acceptsValuesOf({ receivers }, other))
      );
    })
  );
}

const FASTEST_KN = 100;
/** Possible error of a receiver that has just found its satellites. */
const ERROR_NM = 2;

/**
 * Maximum time for which a position is ignored after a leap. Then it is accepted, even though a spoofed signal can give the
 * same wrong position for hours: by then the anchor alarm or another watch has woken the crew.
 */
const MAX_IGNORED_MS = 3 * 60_000;

const isWithinReach = (from: SignalKPosition, to: SignalKPosition, passedMs: number) =>
  haversineNm(from.latitude, from.longitude, to.latitude, to.longitude) <=
  ERROR_NM + (FASTEST_KN * Math.abs(passedMs)) / HOUR_MS;

/**
 * Returns the readings after a receiver has reported a position (null for an impossible one). Decides whether the position is
 * plausible, but doesn't store it as the boat's. A position that no boat can have reached is ignored until it has been reported
 * for as long as the one before the leap, because either of them can be wrong. A leap back to the earlier position is accepted
 * at once, unless the later one was reported for longer.
 */
export function afterReceiverPosition(
  readings: BoatReadings,
  source: string,
  reported: SignalKPosition | null,
  now: number,
): BoatReadings {
  const receiver = readings.receivers[source] ?? NEW_RECEIVER;
  if (!reported) return withReceiver(readings, source, { ...receiver, position: null, isImplausible: true });
  const { latitude, longitude } = reported;
  const last = receiver.position;
  const since = last && isWithinReach(last, reported, now - last.timeMs) ? last.since : now;
  const isRepeated = last?.latitude === latitude && last.longitude === longitude;
  const changedAt = isRepeated ? last.changedAt : now;
  const position: ReportedPosition = { latitude, longitude, timeMs: now, since, changedAt };
  const movesAt = last && !isRepeated ? now : receiver.movesAt;

  const accepted = acceptedPosition(readings, now);
  // Only the time until the first report of the new position counts. Otherwise the boat would seem to have had time to sail
  // there once the position had been repeated for long enough.
  const isReached =
    !accepted || isWithinReach(accepted, reported, (since > accepted.timeMs ? since : now) - accepted.timeMs);
  const beforeLeap = readings.positionBeforeLeap;
  const isLeapBack =
    !isReached &&
    beforeLeap !== null &&
    isWithinReach(beforeLeap, reported, now - beforeLeap.timeMs) &&
    provenMs(beforeLeap) >= provenMs(accepted);
  const isImplausible = !isReached && !isLeapBack && Math.abs(now - since) < provenMs(accepted);
  const isHung = isHanging(readings, source, position, accepted, now);

  const next = withReceiver(readings, source, { ...receiver, position, movesAt, isImplausible, isHung });
  if (isHung && readings.sources[POSITION] === source)
    return { ...next, seenAt: { ...readings.seenAt, [POSITION]: changedAt } }; // the boat was there until then
  if (!acceptsValuesOf(next, source) || (accepted && isReached)) return next;
  return isLeapBack
    ? { ...next, positionSince: beforeLeap.since, positionBeforeLeap: null }
    : { ...next, positionSince: since, positionBeforeLeap: accepted };
}

/** Returns the boat's position in the readings, with its time. */
function acceptedPosition(
  { navigation, seenAt, positionSince }: BoatReadings,
  now: number,
): ReceiverPosition | null {
  const timeMs = seenAt[POSITION] ?? now;
  return navigation.position && { ...navigation.position, timeMs, since: positionSince ?? timeMs };
}

/**
 * Returns the time during which a position was reported without a leap, at most `MAX_IGNORED_MS`. 0 for a position from the
 * server's cache, which was measured before `since`, the time when it arrived.
 */
const provenMs = ({ timeMs, since }: ReceiverPosition) =>
  Math.min(MAX_IGNORED_MS, Math.max(0, timeMs - since));

/** Whether the values of a receiver are accepted: it has a fix, doesn't hang, and its position is plausible. */
export const acceptsValuesOf = ({ receivers }: Pick<BoatReadings, 'receivers'>, source: string): boolean => {
  const { hasFix, isImplausible, isHung } = receivers[source] ?? NEW_RECEIVER;
  return hasFix && !isImplausible && !isHung;
};

/** Restores a receiver's values from its checkpoint, which was saved when its fix was last known to be good. */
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
