import type { BoatReadings, ReceiverState } from './instrumentSnapshot';
import { SLOW_MAX_AGE_MS, STEERING_MAX_AGE_MS } from './readingAge';

// Decides whether a GPS receiver has a fix. One that has lost its satellites repeats its last position. A source is the `$source` of
// a receiver.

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
  isVoid: null,
  checkpoint: null,
  hasPosition: true,
  position: null,
  movesAt: null,
  isImplausible: false,
};

export const isRecent = (timeMs: number, now: number) => Math.abs(now - timeMs) <= STEERING_MAX_AGE_MS;

export const withReceiver = (
  readings: BoatReadings,
  source: string,
  receiver: ReceiverState,
): BoatReadings => ({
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

/**
 * Notes whether an NMEA sentence marks its position as void. The server passes on the position without the mark, so the sentence itself
 * is needed, which it sends before the values.
 */
export function afterSentence(readings: BoatReadings, sentence: string): BoatReadings {
  const [, talker, status] = /^\$(..)RMC,[^,]*,([AV])/.exec(sentence) ?? [];
  if (talker === undefined) return readings;
  const isVoid = status === 'V';
  if (readings.voidSentences[talker] === isVoid) return readings;
  return { ...readings, voidSentences: { ...readings.voidSentences, [talker]: isVoid } };
}

/** Returns the readings after a receiver's RMC sentence. `isVoid` is null if the server sends only the values. */
export function afterFixStatus(readings: BoatReadings, source: string, isVoid: boolean | null): BoatReadings {
  const receiver = readings.receivers[source] ?? NEW_RECEIVER;
  if (isVoid === receiver.isVoid) return readings;
  // At the start of a connection, the server's stored values come before any sentence.
  const next = isVoid && receiver.isVoid === null ? rolledBack(readings, source) : readings;
  return withReceiver(next, source, { ...receiver, isVoid });
}

/** Whether a receiver has lost its satellites. */
export const isLost = ({ qualityAt, hasFix, isVoid, hasPosition }: ReceiverState): boolean =>
  !hasPosition || (qualityAt === null ? isVoid === true : !hasFix);

/** Whether the values of a receiver are accepted: it has a fix, doesn't hang, and its position is plausible. */
export const acceptsValuesOf = ({ receivers }: Pick<BoatReadings, 'receivers'>, source: string): boolean => {
  const receiver = receivers[source] ?? NEW_RECEIVER;
  return !isLost(receiver) && !receiver.isImplausible && !receiver.position?.isHung;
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

/**
 * Whether the boat's own AIS transponder is her only receiver: no other has reported a position in the last ten minutes. At anchor it
 * does so every three minutes.
 */
export const hasOnlyTransponder = ({ receivers, transponder }: BoatReadings, now: number): boolean =>
  transponder !== null &&
  Object.entries(receivers).every(
    ([source, { position }]) =>
      source === transponder || !position || Math.abs(now - position.timeMs) > SLOW_MAX_AGE_MS,
  );

/** Whether the boat's position comes from a receiver that reports when it loses its satellites. */
export const reportsFixQuality = ({ receivers, sources }: BoatReadings): boolean => {
  const { qualityAt, isVoid } = receivers[sources[POSITION] ?? ''] ?? NEW_RECEIVER;
  return qualityAt !== null || isVoid !== null;
};
