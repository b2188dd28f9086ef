import { normalizeAngle360, radToDeg } from '../../../common/angles';
import { headingOf, type InstrumentSnapshot } from './instrumentSnapshot';
import { currentMovement, isNew } from './readingAge';
import { msToKnots } from './units';

/**
 * Returns the true wind from the boat's instruments: its speed in knots, and the direction that it comes from. When the boat
 * sends only the apparent wind, the true one is computed with its heading and its speed through the water. Null when readings
 * are missing or old.
 */
export function trueWind(
  data: InstrumentSnapshot | null,
  now: number,
): { speedKn: number; fromDeg: number } | null {
  if (!data?.connected) return null;
  const { speedTrue, directionTrue, angleTrue, speedApparent, angleApparent } = data.environment.wind;
  const ifRecent = (name: string, value: number | null) =>
    isNew(data.seenAt, `environment.wind.${name}`, now) ? value : null;
  const movement = currentMovement(data.navigation, data.seenAt, now);
  const heading = headingOf(movement);
  const measured = { speed: ifRecent('speedTrue', speedTrue), angle: ifRecent('angleTrueWater', angleTrue) };
  const apparent = {
    speed: ifRecent('speedApparent', speedApparent),
    angle: ifRecent('angleApparent', angleApparent),
  };
  const direction = ifRecent('directionTrue', directionTrue);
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

/** Computes the true wind: the apparent wind without the headwind that the boat's own speed causes. */
function fromApparent({ speed, angle }: RelativeWind, speedThroughWater: number | null): RelativeWind {
  if (speed === null || angle === null || speedThroughWater === null) return { speed: null, angle: null };
  const ahead = speed * Math.cos(angle) - speedThroughWater;
  const abeam = speed * Math.sin(angle);
  return { speed: Math.hypot(ahead, abeam), angle: Math.atan2(abeam, ahead) };
}
