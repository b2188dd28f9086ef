import { haversineMeters, haversineNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type {
  BoatReadings,
  ReceiverPosition,
  ReceiverState,
  ReportedPosition,
  SignalKPosition,
} from './instrumentSnapshot';
import { currentMovement, SLOW_MAX_AGE_MS, STEERING_MAX_AGE_MS } from './readingAge';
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
export const NEW_RECEIVER: ReceiverState = {
  qualityAt: null,
  hasFix: true,
  checkpoint: null,
  position: null,
  movesAt: null,
  isImplausible: false,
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
  const movesAt = msToKnots(speed) >= MOVING_KN ? now : null;
  return withReceiver(readings, source, { ...receiver, movesAt });
}

const HELD_MS = 60_000;
/** Distance that two working receivers may be apart. */
const RECEIVERS_APART_M = 50;
/** From this speed over ground on, the boat is under way. Some receivers hold their position below 2.3 knots, as if she lay still. */
const UNDER_WAY_KN = 2.8;
/**
 * More than the stream in which boats lie at anchor or at a berth, which their logs show as speed. A boat that has just come to rest is
 * seldom in one so strong.
 */
const FASTER_THAN_STREAM_KN = 6;
const FASTER_THAN_STREAM_AT_STOP_KN = 3.5;

const metresBetween = (from: SignalKPosition, to: SignalKPosition) =>
  haversineMeters(from.latitude, from.longitude, to.latitude, to.longitude);

/**
 * Whether something shows that the boat moves while a receiver repeats its position: its own speed, the way that another receiver has
 * made away from there, or the log. A log also shows the stream past a boat that lies still.
 */
function seemsToMove(
  readings: BoatReadings,
  source: string,
  repeated: ReportedPosition,
  now: number,
): boolean {
  const { speedThroughWater } = currentMovement(readings.navigation, readings.seenAt, now);
  const movesAt = readings.receivers[source]?.movesAt ?? null;
  return (
    msToKnots(speedThroughWater ?? 0) >=
      (repeated.isFromUnderWay ? FASTER_THAN_STREAM_AT_STOP_KN : FASTER_THAN_STREAM_KN) ||
    (movesAt !== null && isRecent(movesAt, now)) ||
    Object.entries(repeated.othersThen).some(([other, from]) => {
      const to = readings.receivers[other]?.position;
      return (
        to &&
        acceptsValuesOf(readings, other) &&
        Math.min(metresBetween(from, to), metresBetween(repeated, to)) > RECEIVERS_APART_M
      );
    })
  );
}

/** Where the other receivers are, by their `$source`. One that is silent may be far from its last position. */
const placesOfOthers = ({ receivers }: BoatReadings, source: string, now: number) =>
  Object.fromEntries(
    Object.entries(receivers).flatMap(([other, { position }]) =>
      position && other !== source && isRecent(position.timeMs, now)
        ? [[other, { latitude: position.latitude, longitude: position.longitude }]]
        : [],
    ),
  );

/**
 * Returns a receiver's repeated position. The receiver hangs when it has repeated it to the last digit for a minute while the boat
 * moved all the time. Without a sign of that she may lie still, because some receivers then hold their position. One that hung under
 * way hangs until its position changes, even if she stops. Another one counts again once nothing moves, if it is near the boat's last
 * position.
 */
function afterRepetition(
  readings: BoatReadings,
  source: string,
  last: ReportedPosition,
  accepted: ReceiverPosition | null,
  now: number,
): Pick<ReportedPosition, 'heldMs' | 'isHung'> {
  const isMoving = seemsToMove(readings, source, last, now);
  const passedMs = Math.max(0, now - last.timeMs);
  // Nobody knows whether she moved during a longer silence: the program may have been off.
  const heldMs = last.isHung || (isMoving && passedMs < HELD_MS) ? last.heldMs + passedMs : 0;
  const isElsewhere = !accepted || metresBetween(accepted, last) > RECEIVERS_APART_M;
  const staysHung = last.isHung && (last.isFromUnderWay || isElsewhere);
  return { heldMs, isHung: staysHung || (isMoving && heldMs >= HELD_MS) };
}

/** A receiver can get another `$source` when it is plugged in again. If it hangs, it begins with the position that it had. */
const positionUnderOtherName = ({ receivers }: BoatReadings, { latitude, longitude }: SignalKPosition) =>
  Object.values(receivers).find(
    ({ position }) => position?.latitude === latitude && position.longitude === longitude,
  )?.position;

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
  const last = receiver.position ?? positionUnderOtherName(readings, reported);
  const silentMs = last ? now - last.timeMs : 0;
  const isFollowed = last && silentMs < SLOW_MAX_AGE_MS && isWithinReach(last, reported, silentMs);
  const since = isFollowed ? last.since : now;
  const isRepeated = last?.latitude === latitude && last.longitude === longitude;
  const accepted = acceptedPosition(readings, now);
  const { speedOverGround } = currentMovement(readings.navigation, readings.seenAt, now);
  const isUnderWay = msToKnots(speedOverGround ?? 0) >= UNDER_WAY_KN;
  const position: ReportedPosition = {
    latitude,
    longitude,
    timeMs: now,
    since,
    isFromUnderWay: isUnderWay || (isRepeated && last.isFromUnderWay),
    othersThen: { ...placesOfOthers(readings, source, now), ...(isRepeated && last.othersThen) },
    ...(isRepeated ? afterRepetition(readings, source, last, accepted, now) : { heldMs: 0, isHung: false }),
  };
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

  const next = withReceiver(readings, source, { ...receiver, position, isImplausible });
  if (position.isHung && (accepted ? readings.sources[POSITION] === source : position.isFromUnderWay))
    return {
      ...next,
      navigation: accepted ? next.navigation : { ...next.navigation, position: { latitude, longitude } },
      seenAt: { ...next.seenAt, [POSITION]: now - position.heldMs },
      sources: { ...next.sources, [POSITION]: source },
    };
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
  const { hasFix, isImplausible, position } = receivers[source] ?? NEW_RECEIVER;
  return hasFix && !isImplausible && !position?.isHung;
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
