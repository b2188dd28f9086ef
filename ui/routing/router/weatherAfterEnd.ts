import { HOUR_MS } from '../../../common/utcTime';
import type { SafetyLimits } from '../isochroneConfig';
import type { RoutedRoute, RoutePoint } from '../isochroneResult';
import { type Conditions, type ConditionsLookup, isTooRough } from './sailing';

/**
 * Number of hours after the end of a route for which the weather is checked. Later weather doesn't count, because by
 * then the crew has a newer forecast.
 */
const LOOKAHEAD_HOURS = 72;

/**
 * The conditions at the end point of a route for each hour after the arrival. Hours with unknown weather are left out.
 */
export function weatherToCome(
  { lat, lng, time }: RoutePoint,
  forecastEndMs: number,
  conditionsAt: ConditionsLookup,
): { hour: number; conditions: Conditions }[] {
  const hours = Math.min(LOOKAHEAD_HOURS, Math.floor((forecastEndMs - time) / HOUR_MS));
  return Array.from({ length: Math.max(0, hours) }, (_, i) => i + 1).flatMap((hour) => {
    const conditions = conditionsAt(lat, lng, time + hour * HOUR_MS);
    return conditions ? [{ hour, conditions }] : [];
  });
}

/** Hours after the planned arrival in which the boat may still be at sea, because she is late or finds no berth. */
const LATE_HOURS = 12;

/** Sets `roughAfterHours` on a route that arrives shortly before weather beyond the limits. */
export function withWeatherAfterArrival(
  route: RoutedRoute,
  forecastEndMs: number,
  conditionsAt: ConditionsLookup,
  limits: SafetyLimits,
): RoutedRoute {
  const end = route.points.at(-1);
  const toCome = end ? weatherToCome(end, forecastEndMs, conditionsAt) : [];
  const rough = toCome.find(({ hour, conditions }) => hour <= LATE_HOURS && isTooRough(conditions, limits));
  return rough ? { ...route, roughAfterHours: rough.hour } : route;
}
