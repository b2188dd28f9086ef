import { angleBetween } from '../../../common/angles';
import type { AnswerState } from '../../core/net/answer';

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

interface Known {
  /** Of what the forecast says of each. */
  wind: AnswerState['phase'];
  current: AnswerState['phase'];
  /** How many races are judged. */
  races: number;
  /** At some places there is a stream, and no wind to judge it by. */
  hasWindless: boolean;
  /** Of some races the stream isn't known. */
  hasUnknown: boolean;
}

/** What is missing to judge the whole view: a chart without marks would read as a quiet sea. */
export function lackOf({ wind, current, races, hasWindless, hasUnknown }: Known) {
  if (wind === 'loading' || current === 'loading') return null;
  if (wind === 'nothing') return 'noWind';
  if (current === 'nothing') return races > 0 ? 'racesOnly' : 'noCurrent';
  if (hasWindless && wind === 'ready') return 'partly';
  return hasUnknown ? 'noRaces' : null;
}
