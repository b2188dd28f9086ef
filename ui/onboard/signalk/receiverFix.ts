import { haversineNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { BoatPosition, BoatReadings, PlaceTold, ReceiverTold } from './instrumentSnapshot';
import { QUICK_MS } from './readingAge';

export const FIX_QUALITY = 'navigation.gnss.methodQuality';

/** What a satellite receiver works out together, and the field of each. */
const OF_RECEIVER = {
  'navigation.position': 'position',
  'navigation.speedOverGround': 'speedOverGround',
  'navigation.courseOverGroundTrue': 'courseOverGround',
} as const;
type OfReceiver = keyof typeof OF_RECEIVER;

export const isOfReceiver = (path: string): path is OfReceiver => Object.hasOwn(OF_RECEIVER, path);

const NO_FIX = /^(no |error|estimated|manual|simulat)/i;

/** Of several satellite systems one is enough. Null when nothing is said of a fix. */
export function tellsFix(quality: unknown): boolean | null {
  const modes = typeof quality === 'object' ? Object.values(quality ?? {}) : [quality];
  const words = modes.filter((mode) => typeof mode === 'string');
  return words.length > 0 ? words.some((word) => !NO_FIX.test(word)) : null;
}

const SILENT: ReceiverTold = { qualityAt: null, hasFix: true, before: null, place: null, isAstray: false };

const isRecent = (at: number, now: number) => Math.abs(now - at) <= QUICK_MS;

const withReceiver = (readings: BoatReadings, source: string, receiver: ReceiverTold): BoatReadings => ({
  ...readings,
  receivers: { ...readings.receivers, [source]: receiver },
});

/** The readings after a receiver has told the quality of its fix, at a time. */
export function afterQuality(
  readings: BoatReadings,
  source: string,
  hasFix: boolean,
  at: number,
  now: number,
): BoatReadings {
  const isGood = hasFix && isRecent(at, now);
  const next = isGood ? readings : takenBack(readings, source);
  const receiver = next.receivers[source] ?? SILENT;
  return withReceiver(next, source, { ...receiver, qualityAt: at, hasFix: isGood, before: null });
}

/**
 * The readings before a receiver's next values are taken. One that has told a quality must renew it: its server drops
 * the sentence that says "no fix" when nothing else stands in it, and passes on the last place as a new one.
 */
export function beforeValuesOf(readings: BoatReadings, source: string, now: number): BoatReadings {
  const receiver = readings.receivers[source] ?? SILENT;
  const { qualityAt, hasFix, before } = receiver;
  if (!hasFix) return readings;
  if (qualityAt !== null && !isRecent(qualityAt, now))
    return afterQuality(readings, source, false, qualityAt, now);
  if (before && isRecent(before.since, now)) return readings;
  const { navigation, seenAt, toldBy } = readings;
  return withReceiver(readings, source, { ...receiver, before: { since: now, navigation, seenAt, toldBy } });
}

const FASTEST_KN = 100;
/** A receiver that has just found its satellites may be a mile off. */
const ERROR_NM = 2;

/** A receiver that is deceived may tell the same wrong place for hours. By then the watches have woken the crew. */
const DISBELIEVED_MS = 3 * 60_000;

const isWithinReach = (from: BoatPosition, to: BoatPosition, passedMs: number) =>
  haversineNm(from.latitude, from.longitude, to.latitude, to.longitude) <=
  ERROR_NM + (FASTEST_KN * Math.abs(passedMs)) / HOUR_MS;

/**
 * The readings after a receiver has told a place, null for an impossible one, and before it is taken. A place that no
 * boat can have reached is disbelieved until it has been told for as long as the one before: the first may be the wrong
 * one. The way back from there is free.
 */
export function afterPlace(
  readings: BoatReadings,
  source: string,
  told: BoatPosition | null,
  now: number,
): BoatReadings {
  const receiver = readings.receivers[source] ?? SILENT;
  if (!told) return withReceiver(readings, source, { ...receiver, place: null, isAstray: true });
  const { latitude, longitude } = told;
  const last = receiver.place;
  const since = last && isWithinReach(last, told, now - last.at) ? last.since : now;
  const place: PlaceTold = { latitude, longitude, at: now, since };
  const known = placeKnown(readings, now);
  // Whoever leapt there hasn't sailed there since.
  const isReached = !known || isWithinReach(known, told, (since > known.at ? since : now) - known.at);
  const { left } = readings;
  const isBack =
    !isReached &&
    left !== null &&
    isWithinReach(left, told, now - left.at) &&
    provenMs(left) >= provenMs(known);
  const isAstray = !isReached && !isBack && Math.abs(now - since) < provenMs(known);
  const next = withReceiver(readings, source, { ...receiver, place, isAstray });
  if (isAstray || !hasFix(next, source) || (known && isReached)) return next;
  return isBack
    ? { ...next, placedSince: left.since, left: null }
    : { ...next, placedSince: since, left: known };
}

function placeKnown({ navigation, seenAt, placedSince }: BoatReadings, now: number): PlaceTold | null {
  const at = seenAt['navigation.position'] ?? now;
  return navigation.position && { ...navigation.position, at, since: placedSince ?? at };
}

/** None for a place that the boat's server only remembers. */
const provenMs = ({ at, since }: PlaceTold) => Math.min(DISBELIEVED_MS, Math.max(0, at - since));

export const hasFix = ({ receivers }: BoatReadings, source: string): boolean => {
  const { hasFix, isAstray } = receivers[source] ?? SILENT;
  return hasFix && !isAstray;
};

/** Without what a receiver has told since its fix was last known to be good: its quality comes after its places. */
function takenBack(readings: BoatReadings, source: string): BoatReadings {
  const before = readings.receivers[source]?.before;
  if (!before) return readings;
  const paths = (Object.keys(OF_RECEIVER) as OfReceiver[]).filter((path) => readings.toldBy[path] === source);
  const navigation = { ...readings.navigation };
  const seenAt = { ...readings.seenAt };
  const toldBy = { ...readings.toldBy };
  for (const path of paths) {
    const field = OF_RECEIVER[path];
    Object.assign(navigation, { [field]: before.navigation[field] });
    for (const [now, then] of [
      [seenAt, before.seenAt],
      [toldBy, before.toldBy],
    ] as const) {
      delete now[path];
      if (path in then) Object.assign(now, { [path]: then[path] });
    }
  }
  return { ...readings, navigation, seenAt, toldBy };
}

/** Whether the boat's position comes from a receiver that tells when it loses its satellites. */
export const isFixTold = ({ receivers, toldBy }: BoatReadings): boolean =>
  receivers[toldBy['navigation.position'] ?? '']?.qualityAt != null;
