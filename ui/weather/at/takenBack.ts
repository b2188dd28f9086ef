import { foldLongitude } from '../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../common/units';
import { HOUR_MS } from '../../../common/utcTime';
import type { WaveState } from '../passage/weatherGrid';
import { STEEP_FROM_M, waveSteepness } from '../seaState';
import { type Clock, isNewer, type PlaceAndTime } from './weatherAge';
import type { Reading, Witness } from './witnesses';

// What newer weather takes back: a gale that it doesn't have any more, and the waves that this would have raised.

/** Reads one thing, such as the pressure; null if the witness doesn't know it. */
export type Read<T> = (witness: Witness) => Reading<T> | null;

/** What two witnesses are compared by. */
interface Comparison<T> {
  read: Read<T>;
  /** Higher is worse. Without it, coarse weather takes nothing back between its values. */
  badness?: ((value: T) => number) | undefined;
  clock: Clock;
}

/** Share of a wind or a sea that is almost as bad. */
const ALMOST = 0.8;

/** What a witness says of one thing. */
interface Said<T> {
  witness: Witness;
  value: Reading<T>;
}

/**
 * Whether newer weather replaces what another witness says. Where this place and hour lie between the values of newer, coarser weather, it
 * takes back only a gale so large that it was also there where the newer weather has values. One that it has there, too, stays.
 */
export function isReplaced<T>(
  { witness, value: reading }: Said<T>,
  { witness: newerWitness, value: newer }: Said<T>,
  { read, badness, clock }: Comparison<T>,
): boolean {
  const { between, ...age } = newer;
  if (isNewer(newer, reading, clock)) return true;
  if (!between || !badness || !isNewer(age, reading, clock)) return false;
  const isAsBad = ({ value }: Reading<T>) => badness(value) >= ALMOST * badness(reading.value);
  const saidAt = ({ elsewhere }: Witness, at: PlaceAndTime) => {
    const there = elsewhere(at);
    return there && read(there);
  };
  const inGale = between.at.filter((at) => {
    const told = saidAt(witness, at);
    return told !== null && isAsBad(told);
  });
  if (inGale.length === 0) return false;
  if (isAsBad(newer)) return true;
  const now = inGale.flatMap((at) => saidAt(newerWitness, at) ?? []);
  return now.length > 0 && !now.some(isAsBad);
}

/** The witness whose newer wind has replaced that of another; undefined without any. */
export function witnessOfNewerWind(
  witness: Witness,
  near: readonly Witness[],
  clock: Clock,
): Witness | undefined {
  const read: Read<{ speed: number }> = ({ air }) => air().wind;
  const comparison = { read, badness: ({ speed }: { speed: number }) => speed, clock };
  const wind = read(witness);
  return near.find((other) => {
    const newer = wind && read(other);
    return newer && isReplaced({ witness, value: wind }, { witness: other, value: newer }, comparison);
  });
}

/** A wind of this share of another raises half its sea. */
const MUCH_LESS = 0.7;
/** The sea of an hour is that of the wind in these hours before it, from so far around. */
const RAISED_IN_HOURS = [0, 6, 12, 18, 24];
const RAISED_WITHIN_DEG = 1;

const hoursBefore = (at: PlaceAndTime) =>
  RAISED_IN_HOURS.map((hours) => ({ ...at, timeMs: at.timeMs - hours * HOUR_MS }));

const windAt = (witness: Witness, at: PlaceAndTime) => witness.elsewhere(at)?.air().wind?.value.speed;

/** The strongest wind of the last day, as a witness told it. */
const strongestTold = (witness: Witness, at: PlaceAndTime) =>
  Math.max(...hoursBefore(at).map((before) => windAt(witness, before) ?? 0));

/**
 * The strongest wind of the last day here and around, or the first one found that is `enoughKn`. Where the newer weather says nothing, as
 * before its run begins, the older stands.
 */
function strongestNow(older: Witness, newer: Witness, at: PlaceAndTime, enoughKn: number): number {
  const { lat, lng } = at;
  const lngDeg = RAISED_WITHIN_DEG / Math.cos((lat * Math.PI) / 180);
  const places = [
    at,
    { ...at, lat: lat + RAISED_WITHIN_DEG },
    { ...at, lat: lat - RAISED_WITHIN_DEG },
    { ...at, lng: foldLongitude(lng + lngDeg) },
    { ...at, lng: foldLongitude(lng - lngDeg) },
  ];
  let strongestKn = 0;
  for (const then of places.flatMap(hoursBefore)) {
    strongestKn = Math.max(strongestKn, windAt(newer, then) ?? windAt(older, then) ?? 0);
    if (strongestKn >= enoughKn) break;
  }
  return strongestKn;
}

const GRAVITY = 9.81;
/** Height over length of the waves in a fully grown sea. Younger ones are steeper, and a swell from far away is flatter. */
const GROWN_STEEPNESS = 1 / 40;

/** Whether a wind can have raised a sea: a fully grown one is 0.24 v²/g high. */
function isRaisedBy({ height, period = 0 }: WaveState, windKn: number): boolean {
  const grownM = (0.24 * (windKn / KNOTS_PER_MPS) ** 2) / GRAVITY;
  return height <= grownM && (period === 0 || waveSteepness(height, period).steepness >= GROWN_STEEPNESS);
}

/**
 * The sea that a witness tells, without the waves of a wind that newer weather has taken back: they decrease with it. The swell stays, because
 * it comes from elsewhere. Null if the sea is of that wind, and the swell below it unknown.
 */
export function seaThatStays(
  witness: Witness,
  near: readonly Witness[],
  at: PlaceAndTime,
  clock: Clock,
): Reading<WaveState> | null {
  const { sea } = witness.sea();
  if (!sea || sea.value.height < STEEP_FROM_M) return sea; // no danger, whoever is right about the wind
  const newer = witnessOfNewerWind(witness, near, clock);
  if (!newer) return sea;
  const toldKn = strongestTold(witness, at);
  const enoughKn = MUCH_LESS * toldKn;
  const nowKn = strongestNow(witness, newer, at, enoughKn);
  if (nowKn >= enoughKn) return sea;
  const { height, swellHeight, swell2Height = 0, windWaveHeight = height } = sea.value;
  if (swellHeight === undefined) return isRaisedBy(sea.value, toldKn) ? null : sea;
  const windWavesM = (windWaveHeight * nowKn) / toldKn;
  const left = Math.min(height, Math.hypot(swellHeight, swell2Height, windWavesM));
  return { ...sea, value: { ...sea.value, height: left, windWaveHeight: windWavesM } };
}
