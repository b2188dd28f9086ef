import type { Passage, PassageMoment } from '../../routing/passage/reckonPassage';
import type { AlertThresholds } from '../../weather/alertThresholds';
import type { WeatherHere } from '../../weather/at/weatherAt';
import { figuresOf, strainOf } from '../../weather/reachedLimits';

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
  const strain = ({ weather }: PassageMoment) => strainOf(figuresOf(weather), limits);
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
