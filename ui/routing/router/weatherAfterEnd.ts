import { HOUR_MS } from '../../../common/utcTime';
import type { WeatherLookUps } from '../../weather/passage/weatherGrid';
import type { SafetyLimits } from '../isochroneConfig';
import { type Moment, type RoutedRoute, wayOf } from '../isochroneResult';
import { type Conditions, type ConditionsLookup, conditionsIn, isTooRough } from './sailing';

/**
 * Number of hours after the end of a route for which the weather is checked. Later weather doesn't count, because by
 * then the crew has a newer forecast.
 */
const LOOKAHEAD_HOURS = 72;

/**
 * The conditions at the end point of a route for each hour after the arrival. Hours with unknown weather are left out.
 */
export function weatherToCome(
  { lat, lng, time }: Moment,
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
const HOURS_TO_FIND_BERTH = 12;

/** Sets `roughAfterHours` on a route that arrives shortly before weather beyond the limits. */
export function withWeatherAfterArrival(
  route: RoutedRoute,
  weather: WeatherLookUps,
  limits: SafetyLimits,
): RoutedRoute {
  const end = wayOf(route).at(-1);
  const toCome = end
    ? weatherToCome(end, end.time + HOURS_TO_FIND_BERTH * HOUR_MS, conditionsIn(weather))
    : [];
  const rough = toCome.find(({ conditions }) => isTooRough(conditions, limits));
  const { roughAfterHours = Number.POSITIVE_INFINITY } = route;
  return rough ? { ...route, roughAfterHours: Math.min(rough.hour, roughAfterHours) } : route;
}
