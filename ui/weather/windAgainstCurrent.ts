import { angleBetween } from '../../common/angles';

/**
 * Limits of each risk, the worst first: how directly the wind blows against the current, and the minimum speeds of wind and
 * current.
 */
const RISKS = [
  { risk: 'severe', withinDeg: 45, windKn: 15, currentKn: 1 },
  { risk: 'moderate', withinDeg: 60, windKn: 12, currentKn: 0.7 },
] as const;
export type SteepSeaRisk = (typeof RISKS)[number]['risk'];

/**
 * Angle by which the wind deviates from blowing directly against the current: 0° when it is dead against, 180° when it blows
 * with the current. Wind is given by where it comes from and current by where it flows to, so equal directions give 0°.
 */
export const oppositionAngle = (windFromDeg: number, currentTowardsDeg: number) =>
  angleBetween(windFromDeg, currentTowardsDeg);

/** Risk of a steep sea; null when wind and current aren't opposed, or too weak. */
export function windAgainstCurrentRisk(
  wind: { speed: number; direction: number },
  current: { velocity: number; direction: number },
): SteepSeaRisk | null {
  const oppositionDeg = oppositionAngle(wind.direction, current.direction);
  const match = RISKS.find(
    ({ withinDeg, windKn, currentKn }) =>
      oppositionDeg < withinDeg && wind.speed >= windKn && current.velocity >= currentKn,
  );
  return match?.risk ?? null;
}
