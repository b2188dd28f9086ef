import { normalizeAngle360, radToDeg } from '../../../common/angles';
import type { LatLng } from '../../../common/sphere';
import { type Boat, type BoatPosition, positionNow } from '../../core/session/useBoat';
import { headingOf, type InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { currentMovement } from '../signalk/readingAge';
import { hasOnlyTransponder } from '../signalk/receiverFix';
import { ifKnown, msToKnots } from '../signalk/units';

/** Position and movement of this computer: degrees true and knots. */
export interface DeviceFix extends LatLng {
  timeMs: number;
  accuracyM: number;
  course: number | null;
  speed: number | null;
}

const POSITION = 'navigation.position';

/** Whether the instruments are connected and report the boat's current position. */
export const hasLivePosition = (data: InstrumentSnapshot | null, now: number, isAtRest: boolean): boolean =>
  data?.connected === true && positionNow({ newest: positionIn(data, now, isAtRest) }, now) !== null;

/**
 * Returns the boat's position and movement. Values that its instruments lack come from this computer. An old position is still
 * returned, because the boat is somewhere near it. An old heading or speed is null. `isAtRest` tells whether she lies at anchor or at
 * a berth.
 */
export function boatNow(
  data: InstrumentSnapshot | null,
  fix: DeviceFix | null,
  now: number,
  isAtRest = false,
): Omit<Boat, 'isSimulated'> {
  const instrumentPosition = positionIn(data, now, isAtRest);
  const isLive = hasLivePosition(data, now, isAtRest);
  const isRecent = positionNow({ newest: instrumentPosition }, now) !== null;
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

/** At rest an AIS transponder reports its position every three minutes. One of the reports may be lost. */
const TRANSPONDER_AT_REST_MS = 6 * 60_000;

function positionIn(data: InstrumentSnapshot | null, now: number, isAtRest: boolean): BoatPosition | null {
  if (!data?.navigation.position) return null;
  const { latitude: lat, longitude: lng } = data.navigation.position;
  const isRare = isAtRest && data.connected && hasOnlyTransponder(data, now);
  return {
    lat,
    lng,
    at: data.seenAt[POSITION] ?? now,
    source: 'instruments',
    accuracyM: null,
    ...(isRare && { currentForMs: TRANSPONDER_AT_REST_MS }),
  };
}

/** Speed of a fast boat, about ten knots. */
export const FAST_MPS = 5;

/**
 * Distance that the boat may have sailed since its instruments last reported a position. A computer without a GPS receiver
 * estimates its position from the network, often miles off. Such an estimate is used only once its error is smaller than this
 * distance.
 */
const maxDriftM = ({ at }: BoatPosition, now: number) => (FAST_MPS * (now - at)) / 1000;
