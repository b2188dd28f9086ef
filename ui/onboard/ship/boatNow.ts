import { normalizeAngle360, radToDeg } from '../../../common/angles';
import { haversineMeters, initialBearingDeg, type LatLng } from '../../../common/sphere';
import { type Boat, type BoatPosition, positionNow } from '../../core/session/useBoat';
import { headingOf, type InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { currentMovement, isNew } from '../signalk/readingAge';
import { ifKnown, msToKnots } from '../signalk/units';

type Movement = Omit<Boat, 'isSimulated'>;

/** Position and movement of this computer: degrees true and knots. */
export interface DeviceFix extends LatLng {
  timeMs: number;
  accuracyM: number;
  course: number | null;
  speed: number | null;
}

const POSITION = 'navigation.position';

/** Whether the instruments are connected and report the boat's current position. */
export const hasLivePosition = (data: InstrumentSnapshot | null, now: number): boolean =>
  data?.connected === true && data.navigation.position !== null && isNew(data.seenAt, POSITION, now);

/**
 * Returns the boat's position and movement. Values that its instruments lack come from this computer. An old position is still
 * returned, because the boat is somewhere near it. An old heading or speed is null.
 */
export function boatNow(data: InstrumentSnapshot | null, fix: DeviceFix | null, now: number): Movement {
  const instrumentPosition = positionIn(data, now);
  const isLive = hasLivePosition(data, now);
  const isRecent = data !== null && isNew(data.seenAt, POSITION, now);
  const usesFix =
    fix !== null && !isLive && (!instrumentPosition || fix.accuracyM < maxDriftM(instrumentPosition, now));
  const devicePosition: BoatPosition | null = fix && {
    lat: fix.lat,
    lng: fix.lng,
    at: fix.timeMs,
    source: 'device',
    accuracyM: fix.accuracyM,
  };
  const position = usesFix ? devicePosition : instrumentPosition;
  const navigation = data && currentMovement(data.navigation, data.seenAt, now);
  const movement = usesFix && positionNow({ newest: devicePosition }, now) ? fix : null;
  const degrees = (radians: number) => normalizeAngle360(radToDeg(radians));
  return {
    position,
    // Kept for a while after the connection is lost: in a flood or a fire, the instruments can fail before the distress call.
    newest: isRecent && !usesFix ? instrumentPosition : devicePosition,
    heading: ifKnown(navigation && headingOf(navigation), degrees),
    course: ifKnown(navigation?.courseOverGround, degrees) ?? movement?.course ?? null,
    speed: ifKnown(navigation?.speedOverGround, msToKnots) ?? movement?.speed ?? null,
    speedThroughWater: ifKnown(navigation?.speedThroughWater, msToKnots),
  };
}

function positionIn(data: InstrumentSnapshot | null, now: number): BoatPosition | null {
  if (!data?.navigation.position) return null;
  const { latitude: lat, longitude: lng } = data.navigation.position;
  return { lat, lng, at: data.seenAt[POSITION] ?? now, source: 'instruments', accuracyM: null };
}

/** Speed of a fast boat, about ten knots. */
export const FAST_MPS = 5;

/**
 * Distance that the boat may have sailed since its instruments last reported a position. A computer without a GPS receiver
 * estimates its position from the network, often miles off. Such an estimate is used only once its error is smaller than this
 * distance.
 */
const maxDriftM = ({ at }: BoatPosition, now: number) => (FAST_MPS * (now - at)) / 1000;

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

/** Adds the boat's present position to her track. */
export function nextTrack(before: Track, boat: Pick<Boat, 'newest'>, now: number): Track {
  const position = positionNow(boat, now);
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
export function withMovement(boat: Movement, { positions, hasMoved }: Track, now: number): Movement {
  const last = positions.at(-1);
  if (!hasMoved || !last || !positionNow(boat, now) || (boat.speed !== null && boat.course !== null))
    return boat;
  const movement = Math.abs(now - last.at) <= REPEATED_MS ? movementOn(positions) : null;
  return {
    ...boat,
    speed: boat.speed ?? movement?.speed ?? 0,
    course: boat.course ?? movement?.course ?? null,
  };
}
