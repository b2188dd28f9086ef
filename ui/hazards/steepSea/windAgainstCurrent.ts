import { angleBetween } from '../../../common/angles';

/** The worst first: the wind blows so nearly against the stream, and both are at least so strong. */
const RISKS = [
  { risk: 'severe', withinDeg: 45, windKn: 15, currentKn: 1 },
  { risk: 'moderate', withinDeg: 60, windKn: 12, currentKn: 0.7 },
] as const;
export type SteepSeaRisk = (typeof RISKS)[number]['risk'];

/** Degrees between the wind and straight against the stream: the one is told by where it comes from, the other not. */
export const offOpposition = (windFromDeg: number, currentTowardsDeg: number) =>
  angleBetween(windFromDeg, currentTowardsDeg);

/** How steep the sea gets; null where wind and stream don't fight. */
export function windAgainstCurrentRisk(
  wind: { speed: number; direction: number },
  current: { velocity: number; direction: number },
): SteepSeaRisk | null {
  const off = offOpposition(wind.direction, current.direction);
  const found = RISKS.find(
    ({ withinDeg, windKn, currentKn }) =>
      off < withinDeg && wind.speed >= windKn && current.velocity >= currentKn,
  );
  return found?.risk ?? null;
}
