import { normalizeAngle360, radToDeg } from '../../../common/angles';
import { presentMovement } from '../signalk/readingAge';
import { ifKnown } from '../signalk/units';
import { useInstruments } from '../signalk/useInstruments';

export interface Attitude {
  /** Where the bow points, in degrees true. */
  heading: number | null;
  /** Degrees, to starboard positive. */
  heel: number | null;
}

/** Longest age of a reading: in more time a boat has turned, and all that is seen from it seems to stand elsewhere. */
const PRESENT_MS = 5000;

/** As the instruments tell it now. A compass whose variation nobody knows tells no true heading. */
export function attitudeNow(now: number): Attitude {
  const { data } = useInstruments.getState();
  if (!data?.connected) return { heading: null, heel: null };
  const { headingTrue, headingMagnetic, magneticVariation, heel } = presentMovement(
    data.navigation,
    data.seenAt,
    now,
    PRESENT_MS,
  );
  const corrected = ifKnown(magneticVariation, (variation) =>
    ifKnown(headingMagnetic, (magnetic) => magnetic + variation),
  );
  return {
    heading: ifKnown(headingTrue ?? corrected, (radians) => normalizeAngle360(radToDeg(radians))),
    heel: ifKnown(heel, radToDeg),
  };
}
