import { normalizeAngle360, radToDeg } from '../../../common/angles';
import { headingOf, type InstrumentSnapshot } from './instrumentSnapshot';
import { isNew, presentMovement } from './readingAge';
import { msToKnots } from './units';

/** The true wind by the boat's instruments: knots, and degrees it comes from. Null unless they tell it now. */
export function trueWind(
  data: InstrumentSnapshot | null,
  now: number,
): { speedKn: number; fromDeg: number } | null {
  if (!data?.connected) return null;
  const { speedTrue, directionTrue, angleTrue } = data.environment.wind;
  const present = (name: string, value: number | null) =>
    isNew(data.seenAt, `environment.wind.${name}`, now) ? value : null;
  const speed = present('speedTrue', speedTrue);
  const heading = headingOf(presentMovement(data.navigation, data.seenAt, now));
  const angle = present('angleTrueWater', angleTrue);
  const from =
    present('directionTrue', directionTrue) ?? (heading === null || angle === null ? null : heading + angle);
  if (speed === null || from === null) return null;
  return { speedKn: msToKnots(speed), fromDeg: normalizeAngle360(radToDeg(from)) };
}
