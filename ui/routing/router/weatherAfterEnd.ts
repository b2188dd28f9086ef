import { HOUR_MS } from '../../../common/utcTime';
import type { SafetyLimits } from '../isochroneConfig';
import type { RoutedRoute, RoutePoint } from '../isochroneResult';
import { cappedSafety, departureVerdict } from '../verdicts';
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

/** For a route that ends at sea: extends its figures to the weather at its end point in the following days. */
export function withWeatherToCome(
  route: RoutedRoute,
  forecastEndMs: number,
  conditionsAt: ConditionsLookup,
): RoutedRoute {
  const end = route.points.at(-1);
  if (!end) return route;
  const toCome = weatherToCome(end, forecastEndMs, conditionsAt);
  const maxWith = (maxOfRoute: number, valueIn: (conditions: Conditions) => number) =>
    Math.max(maxOfRoute, ...toCome.map(({ conditions }) => valueIn(conditions)));
  const maxWind = maxWith(route.maxWind, ({ wind }) => wind.speed);
  const maxWave = maxWith(route.maxWave, ({ waves }) => waves?.height ?? 0);
  const stronger = toCome.find(
    ({ conditions }) => maxWind > route.maxWind && conditions.wind.speed === maxWind,
  );
  const safety = Math.min(route.safetyScore, ...toCome.map(({ conditions }) => conditions.safety));
  const endsInGale = toCome.some(
    ({ conditions: { safety: hourSafety, wind, waves } }) =>
      departureVerdict(hourSafety, wind.speed, waves?.height ?? 0) === 'WAIT',
  );
  return {
    ...route,
    ...(endsInGale && { endsInGale }),
    maxWind,
    ...(stronger && {
      windiest: { lat: end.lat, lng: end.lng, time: end.time + stronger.hour * HOUR_MS },
    }),
    maxGust: maxWith(route.maxGust, ({ wind }) => wind.gust ?? 0),
    maxWave,
    safetyScore: cappedSafety(safety, maxWind, maxWave),
  };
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
