import { HOUR_MS } from '../../../common/utcTime';
import type { DangerMet } from '../../routing/passage/dangersMet';
import type { Passage, PassageMoment } from '../../routing/passage/simulatePassage';
import { type AlertThresholds, limitsAt, TROPICS_DEG } from '../../weather/alertThresholds';
import type { WeatherHere } from '../../weather/at/weatherAt';
import { windWithGusts } from '../../weather/comfort';
import { figuresOf, reachedLimits, shareOfDangerLimit } from '../../weather/reachedLimits';

export type Comfort = 'good' | 'moderate' | 'rough' | 'dangerous';

/** The first class whose wind or wave height is exceeded applies. */
const COMFORT_SCALE: readonly { comfort: Comfort; windKn: number; wavesM: number }[] = [
  { comfort: 'dangerous', windKn: 40, wavesM: 4 },
  { comfort: 'rough', windKn: 25, wavesM: 2.5 },
  { comfort: 'moderate', windKn: 15, wavesM: 1.5 },
];

const comfortClass = (knots: number, metres: number): Comfort =>
  COMFORT_SCALE.find(({ windKn, wavesM }) => knots > windKn || metres > wavesM)?.comfort ?? 'good';

/** Comfort class of an hour; null unless wind and sea are both known. */
export const comfortOf = ({ wind, sea }: WeatherHere): Comfort | null =>
  wind && sea && comfortClass(windWithGusts(wind.value), sea.value.height);

export type TimelineAlert =
  'alertStorm' | 'alertGale' | 'alertHighSeas' | 'alertRoughSeas' | 'alertLowPressure';

/** Alerts at fixed thresholds, which their texts name. They don't depend on the sailor's own limits. */
export function timelineAlerts({ wind, sea, pressure }: WeatherHere, lat: number): TimelineAlert[] {
  const alerts: TimelineAlert[] = [];
  if (wind && wind.value.speed > 25) alerts.push(wind.value.speed > 33 ? 'alertStorm' : 'alertGale');
  if (sea && sea.value.height > 2.5) alerts.push(sea.value.height > 4 ? 'alertHighSeas' : 'alertRoughSeas');
  if (pressure && pressure.value < 1000 && Math.abs(lat) < TROPICS_DEG) alerts.push('alertLowPressure');
  return alerts;
}

/** The weather at a waypoint when the boat is there, or in the worst hour of the leg that begins at it. */
export interface RouteWeatherSample extends PassageMoment {
  waypointIndex: number;
  /** Whether the sample is an hour on the leg, and not its waypoint: the worst one, or one with a danger. */
  isOnTheWay: boolean;
  /** Whether it is the worst hour of the leg. */
  isWorst: boolean;
  /** The dangers of the verdict that the boat meets there. */
  dangers: DangerMet['danger'][];
}

/**
 * Returns a sample for each waypoint, one for the worst hour of a leg if it is worse than both ends of the leg, and one for each
 * danger that the boat meets elsewhere.
 */
export function buildRouteWeatherTimeline(
  { firstLeg, legs, moments, arrivalMs }: Passage,
  limits: AlertThresholds,
  dangers: readonly DangerMet[],
): RouteWeatherSample[] {
  const strain = ({ weather }: PassageMoment) => shareOfDangerLimit(figuresOf(weather), limits);
  const waypoints = [...legs.map(({ startMs }) => startMs), arrivalMs].flatMap(
    (reachedMs) => moments.find(({ timeMs }) => timeMs >= reachedMs) ?? [],
  );
  const samples = waypoints.flatMap((waypoint, waypointIndex): RouteWeatherSample[] => {
    const next = waypoints[waypointIndex + 1];
    const worst = legs[waypointIndex]?.worst;
    const isWorse = next && worst && strain(worst) > Math.max(strain(waypoint), strain(next));
    return [
      { ...waypoint, waypointIndex, isOnTheWay: false, isWorst: false, dangers: [] },
      ...(isWorse ? [{ ...worst, waypointIndex, isOnTheWay: true, isWorst: true, dangers: [] }] : []),
    ];
  });
  for (const { danger, met } of dangers) {
    const sample = samples.find(({ timeMs }) => Math.abs(timeMs - met.timeMs) < HOUR_MS);
    if (sample) sample.dangers.push(danger);
    else
      samples.push({
        ...met,
        waypointIndex: met.legIndex - firstLeg,
        isOnTheWay: true,
        isWorst: false,
        dangers: [danger],
      });
  }
  return samples.sort((a, b) => a.timeMs - b.timeMs);
}

/** Whether a sample has a danger, or weather that reaches a fixed threshold or one of the sailor's limits. */
export const isMarked = ({ dangers, weather, lat }: RouteWeatherSample, limits: AlertThresholds): boolean =>
  dangers.length > 0 ||
  timelineAlerts(weather, lat).length > 0 ||
  reachedLimits(figuresOf(weather), limitsAt(limits, lat)).length > 0;
