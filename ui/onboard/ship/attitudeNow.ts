import { presentMovement } from '../signalk/readingAge';
import { known, normalizeAngle360, radToDeg } from '../signalk/units';
import { useInstruments } from '../signalk/useInstruments';

export interface Attitude {
  /** Where the bow points, in degrees true. */
  heading: number | null;
  /** Degrees, to starboard positive. */
  heel: number | null;
}

/** As the instruments tell it now. A compass whose variation nobody knows tells no true heading. */
export function attitudeNow(now: number): Attitude {
  const { data } = useInstruments.getState();
  if (!data?.connected) return { heading: null, heel: null };
  const { headingTrue, headingMagnetic, magneticVariation, heel } = presentMovement(
    data.navigation,
    data.seenAt,
    now,
  );
  const corrected = known(magneticVariation, (variation) =>
    known(headingMagnetic, (magnetic) => magnetic + variation),
  );
  return {
    heading: known(headingTrue ?? corrected, (radians) => normalizeAngle360(radToDeg(radians))),
    heel: known(heel, radToDeg),
  };
}
