import { normalizeAngle360, radToDeg } from '../../../common/angles';
import { headingOf, type InstrumentSnapshot } from './instrumentSnapshot';
import { isNew, presentMovement } from './readingAge';
import { msToKnots } from './units';

/**
 * The true wind by the boat's instruments: knots, and degrees it comes from. A boat that measures only the apparent one has
 * it reckoned from that, its heading and its speed through the water. Null unless they tell it now.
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
  const onBoard = {
    speed: present('speedApparent', speedApparent),
    angle: present('angleApparent', angleApparent),
  };
  const direction = present('directionTrue', directionTrue);
  const isMeasured = measured.speed !== null && (direction ?? measured.angle) !== null;
  const { speed, angle } = isMeasured ? measured : withoutHeadwind(onBoard, movement.speedThroughWater);
  const from = direction ?? (heading === null || angle === null ? null : heading + angle);
  if (speed === null || from === null) return null;
  return { speedKn: msToKnots(speed), fromDeg: normalizeAngle360(radToDeg(from)) };
}

/** Speed, and angle from the bow in radians, to port negative. */
interface WindOnBoard {
  speed: number | null;
  angle: number | null;
}

/** The wind over the water, of which the boat feels its own headwind as a part. */
function withoutHeadwind({ speed, angle }: WindOnBoard, throughWater: number | null): WindOnBoard {
  if (speed === null || angle === null || throughWater === null) return { speed: null, angle: null };
  const ahead = speed * Math.cos(angle) - throughWater;
  const abeam = speed * Math.sin(angle);
  return { speed: Math.hypot(ahead, abeam), angle: Math.atan2(abeam, ahead) };
}
