import { HOUR_MS } from '../../../common/utcTime';
import type { Passage, PassageMoment } from '../../routing/passage/reckonPassage';
import type { AlertThresholds } from '../alertThresholds';
import type { WeatherHere } from '../at/weatherAt';
import { strainOf, toJudge } from '../passedLimits';

export type Comfort = 'good' | 'moderate' | 'rough' | 'dangerous';

/** What is above these knots or metres belongs to the class. */
const COMFORT_SCALE: readonly { comfort: Comfort; windKn: number; wavesM: number }[] = [
  { comfort: 'dangerous', windKn: 40, wavesM: 4 },
  { comfort: 'rough', windKn: 25, wavesM: 2.5 },
  { comfort: 'moderate', windKn: 15, wavesM: 1.5 },
];

const comfortClass = (knots: number, metres: number): Comfort =>
  COMFORT_SCALE.find(({ windKn, wavesM }) => knots > windKn || metres > wavesM)?.comfort ?? 'good';

/** Null when the wind or the sea isn't known: nothing is called good on half of the facts. */
export const comfortOf = ({ wind, sea }: WeatherHere): Comfort | null =>
  wind && sea && comfortClass(wind.value.speed, sea.value.height);

export type TimelineAlert =
  'alertStorm' | 'alertGale' | 'alertHighSeas' | 'alertRoughSeas' | 'alertLowPressure';

/** The texts name these bounds, so they aren't the sailor's own limits. */
export function timelineAlerts({ wind, sea, pressure }: WeatherHere): TimelineAlert[] {
  const alerts: TimelineAlert[] = [];
  if (wind && wind.value.speed > 25) alerts.push(wind.value.speed > 33 ? 'alertStorm' : 'alertGale');
  if (sea && sea.value.height > 2.5) alerts.push(sea.value.height > 4 ? 'alertHighSeas' : 'alertRoughSeas');
  if (pressure && pressure.value < 1000) alerts.push('alertLowPressure');
  return alerts;
}

/** A waypoint as the boat gets there, or the worst hour of the leg that begins at it. */
export interface RouteWeatherSample extends PassageMoment {
  waypointIndex: number;
  isOnTheWay: boolean;
}

/** The waypoints in their order, and between them the worst hour of each leg that is worse than its ends. */
export function buildRouteWeatherTimeline(
  { legs, moments, arrivalMs }: Passage,
  limits: AlertThresholds,
): RouteWeatherSample[] {
  const strain = ({ weather }: PassageMoment) => strainOf(toJudge(weather), limits);
  const waypoints = [...legs.map(({ startMs }) => startMs), arrivalMs].flatMap(
    (reachedMs) => moments.find(({ timeMs }) => timeMs >= reachedMs) ?? [],
  );
  return waypoints.flatMap((waypoint, waypointIndex) => {
    const next = waypoints[waypointIndex + 1];
    const worst = legs[waypointIndex]?.worst;
    const isWorse = next && worst && strain(worst) > Math.max(strain(waypoint), strain(next));
    return [
      { ...waypoint, waypointIndex, isOnTheWay: false },
      ...(isWorse ? [{ ...worst, waypointIndex, isOnTheWay: true }] : []),
    ];
  });
}

/** For how long on the way something isn't known, and from when. */
export interface Unknown {
  hours: number;
  fromMs: number;
}

export function unknownOnTheWay({ moments }: Passage, part: 'wind' | 'sea'): Unknown | null {
  const first = moments.find(({ weather }) => !weather[part]);
  if (!first) return null;
  const unknownMs = moments.reduce((sum, { weather, timeMs }, i) => {
    return weather[part] ? sum : sum + (moments[i + 1]?.timeMs ?? timeMs) - timeMs;
  }, 0);
  return { hours: unknownMs / HOUR_MS, fromMs: first.timeMs };
}

/** An arrow that points to where the wind blows. */
export function windFromArrow(fromDeg: number): string {
  return '↓↙←↖↑↗→↘'[Math.round(fromDeg / 45) % 8] ?? '';
}
