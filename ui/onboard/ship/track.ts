import { haversineMeters, initialBearingDeg, type LatLng } from '../../../common/sphere';
import { type Boat, type BoatPosition, finePosition } from '../../core/session/useBoat';
import { msToKnots } from '../signalk/units';

/** The boat's last positions of one source, from which her speed and course are computed if nothing measures them. */
export interface Track {
  /** Each with the time at which it was first reported, the newest last. */
  positions: readonly BoatPosition[];
  /** Whether she has moved since the program's start. Until then nothing tells a boat at rest from one without a speed. */
  hasMoved: boolean;
}

export const NO_TRACK: Track = { positions: [], hasMoved: false };

const TRACK_MS = 3 * 60_000;
const TRACK_STEP_MS = 5000;
/** Minimum time over which speed and course are computed: at five knots the errors of a receiver then hardly matter. */
const MIN_MOVEMENT_MS = 30_000;
/** Least error to allow for: at a berth, positions wander farther than good receivers admit. Instruments report none. */
const MIN_ERROR_M = 15;
/** A receiver that has lost its satellites can repeat its last position for so long. Until then the boat counts as sailing on. */
const REPEATED_MS = 45_000;
/** In each half of the time she must have covered this share of the distance. A position that leaps covers all of it at once. */
const MIN_HALF_SHARE = 0.25;

/**
 * Adds the boat's present position to her track. A rough one, which the computer gets from its network once the GPS is lost, stays
 * the same while she sails on, so it doesn't count.
 */
export function nextTrack(before: Track, boat: Pick<Boat, 'newest'>, now: number): Track {
  const position = finePosition(boat, now);
  const last = before.positions.at(-1);
  if (!position || (last && last.lat === position.lat && last.lng === position.lng)) return before;
  const kept = before.positions.filter(
    ({ at, source }) => source === position.source && at < position.at && position.at - at <= TRACK_MS,
  );
  const [beforeLast, replaced] = kept.slice(-2);
  if (beforeLast && replaced && replaced.at - beforeLast.at < TRACK_STEP_MS) kept.pop();
  const positions = [...kept, position];
  return { positions, hasMoved: before.hasMoved || movementOn(positions) !== null };
}

/** Speed and course of a boat that has moved farther than the errors of her positions; null if she hasn't. */
function movementOn(positions: readonly BoatPosition[]): { speed: number; course: number } | null {
  const to = positions.at(-1);
  const errorM = ({ accuracyM }: BoatPosition) => Math.max(MIN_ERROR_M, accuracyM ?? 0);
  const metres = (a: LatLng, b: LatLng) => haversineMeters(a.lat, a.lng, b.lat, b.lng);
  const from =
    to &&
    positions.findLast(
      (from) => to.at - from.at >= MIN_MOVEMENT_MS && metres(from, to) > errorM(from) + errorM(to),
    );
  if (!from) return null;
  const middle = positions.findLast(({ at }) => at <= (from.at + to.at) / 2) ?? from;
  const halves = [metres(from, middle), metres(middle, to)] as const;
  const sailedM = halves[0] + halves[1];
  if (Math.min(...halves) < MIN_HALF_SHARE * sailedM) return null;
  return {
    speed: msToKnots((sailedM / (to.at - from.at)) * 1000),
    course: initialBearingDeg(from.lat, from.lng, to.lat, to.lng),
  };
}

/** Adds the speed and course that nothing measures, from the boat's track. */
export function withMovement(
  boat: Omit<Boat, 'isSimulated'>,
  { positions, hasMoved }: Track,
  now: number,
): Omit<Boat, 'isSimulated'> {
  const last = positions.at(-1);
  if (!hasMoved || !last || !finePosition(boat, now) || (boat.speed !== null && boat.course !== null))
    return boat;
  const movement = Math.abs(now - last.at) <= REPEATED_MS ? movementOn(positions) : null;
  return {
    ...boat,
    speed: boat.speed ?? movement?.speed ?? 0,
    course: boat.course ?? movement?.course ?? null,
  };
}
