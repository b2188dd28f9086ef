import { normalizeAngle360, radToDeg } from '../../../common/angles';
import { headingOf, type InstrumentSnapshot } from './instrumentSnapshot';
import { isNew, presentMovement } from './readingAge';
import { msToKnots } from './units';

/**
 * The true wind by the boat's instruments: speed in knots, and the direction that it comes from. When the boat sends only the
 * apparent wind, the true one is computed with its heading and its speed through the water. Null when readings are missing
 * or old.
 */
export function trueWind(
  data: InstrumentSnapshot | null,
  now: number,
): { speedKn: number; fromDeg: number } | null {
  if (!data?.connected) return null;
  const { speedTrue, directionTrue, angleTrue, speedApparent, angleApparent } = data.environment.wind;
  const present = (name: string, value: number | null) =>
    isNew(data.seenAt, `environment.wind.${name}`, now) ? value : null;
  const movement = presentMovement(data.navigation, data.seenAt, now);
  const heading = headingOf(movement);
  const measured = { speed: present('speedTrue', speedTrue), angle: present('angleTrueWater', angleTrue) };
  const apparent = {
    speed: present('speedApparent', speedApparent),
    angle: present('angleApparent', angleApparent),
  };
  const direction = present('directionTrue', directionTrue);
  const isMeasured = measured.speed !== null && (direction ?? measured.angle) !== null;
  const { speed, angle } = isMeasured ? measured : fromApparent(apparent, movement.speedThroughWater);
  const from = direction ?? (heading === null || angle === null ? null : heading + angle);
  if (speed === null || from === null) return null;
  return { speedKn: msToKnots(speed), fromDeg: normalizeAngle360(radToDeg(from)) };
}

interface RelativeWind {
  speed: number | null;
  /** Radians from the bow, negative to port. */
  angle: number | null;
}

/** The true wind: the apparent wind without the headwind of the boat's own speed. */
function fromApparent({ speed, angle }: RelativeWind, speedThroughWater: number | null): RelativeWind {
  if (speed === null || angle === null || speedThroughWater === null) return { speed: null, angle: null };
  const ahead = speed * Math.cos(angle) - speedThroughWater;
  const abeam = speed * Math.sin(angle);
  return { speed: Math.hypot(ahead, abeam), angle: Math.atan2(abeam, ahead) };
}
