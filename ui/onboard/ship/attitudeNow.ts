import { normalizeAngle360, radToDeg } from '../../../common/angles';
import { currentMovement } from '../signalk/readingAge';
import { ifKnown } from '../signalk/units';
import { useInstruments } from '../signalk/useInstruments';

export interface Attitude {
  /** Degrees true. */
  heading: number | null;
  /** Degrees, positive to starboard. */
  heel: number | null;
}

/** Maximum age of a reading. After a longer time the boat may have turned, and bearings taken from it would be wrong. */
const MAX_AGE_MS = 5000;

/** The boat's heading and heel now. A magnetic compass without variation gives no true heading. */
export function attitudeNow(now: number): Attitude {
  const { data } = useInstruments.getState();
  if (!data?.connected) return { heading: null, heel: null };
  const { headingTrue, headingMagnetic, magneticVariation, heel } = currentMovement(
    data.navigation,
    data.seenAt,
    now,
    MAX_AGE_MS,
  );
  const corrected = ifKnown(magneticVariation, (variation) =>
    ifKnown(headingMagnetic, (magnetic) => magnetic + variation),
  );
  return {
    heading: ifKnown(headingTrue ?? corrected, (radians) => normalizeAngle360(radToDeg(radians))),
    heel: ifKnown(heel, radToDeg),
  };
}
