import { normalizeAngle360, radToDeg } from '../../../common/angles';
import type { LatLng } from '../../../common/sphere';
import { type Boat, type BoatPosition, positionNow } from '../../core/session/useBoat';
import { headingOf, type InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { isNew, presentMovement } from '../signalk/readingAge';
import { ifKnown, msToKnots } from '../signalk/units';

/** Where this computer is, by its own word, and how it moves: degrees true, and knots. */
export interface DeviceFix extends LatLng {
  at: number;
  accuracyM: number;
  course: number | null;
  speed: number | null;
}

const POSITION = 'navigation.position';

/** Whether the instruments tell where the boat is now. */
export const hasLivePosition = (data: InstrumentSnapshot | null, now: number): boolean =>
  data?.connected === true && data.navigation.position !== null && isNew(data.seenAt, POSITION, now);

/**
 * Position and movement from the instruments, or from this computer where they don't know. Each has its own age: an old
 * position is still told, because the boat is somewhere near, an old heading or speed isn't.
 */
export function boatNow(
  data: InstrumentSnapshot | null,
  fix: DeviceFix | null,
  now: number,
): Omit<Boat, 'isSimulated'> {
  const told = toldPosition(data, now);
  const isLive = hasLivePosition(data, now);
  const isYoung = data !== null && isNew(data.seenAt, POSITION, now);
  const usesFix = fix !== null && !isLive && (!told || fix.accuracyM < driftM(told, now));
  const own: BoatPosition | null = fix && {
    lat: fix.lat,
    lng: fix.lng,
    at: fix.at,
    source: 'device',
    accuracyM: fix.accuracyM,
  };
  const position = usesFix ? own : told;
  const navigation = data && presentMovement(data.navigation, data.seenAt, now);
  const movement = usesFix && positionNow({ newest: own }, now) ? fix : null;
  const degrees = (radians: number) => normalizeAngle360(radToDeg(radians));
  return {
    position,
    // Also when the connection has just gone: in a flood or a fire that comes before the call for help.
    newest: isYoung && !usesFix ? told : own,
    heading: ifKnown(navigation && headingOf(navigation), degrees),
    course: ifKnown(navigation?.courseOverGround, degrees) ?? movement?.course ?? null,
    speed: ifKnown(navigation?.speedOverGround, msToKnots) ?? movement?.speed ?? null,
    speedThroughWater: ifKnown(navigation?.speedThroughWater, msToKnots),
  };
}

function toldPosition(data: InstrumentSnapshot | null, now: number): BoatPosition | null {
  if (!data?.navigation.position) return null;
  const { latitude: lat, longitude: lng } = data.navigation.position;
  return { lat, lng, at: data.seenAt[POSITION] ?? now, source: 'instruments', accuracyM: null };
}

/** Ten knots: faster than most boats sail. */
export const FAST_MPS = 5;

/**
 * How far the boat may have sailed since its instruments told a position. A computer without a GPS receiver guesses its
 * position from the network, often miles off. Such a guess is used only once the boat may be farther from the old
 * position than the guess is inaccurate.
 */
const driftM = ({ at }: BoatPosition, now: number) => (FAST_MPS * (now - at)) / 1000;
