import { HOUR_MS } from '../../../common/utcTime';
import type { SafetyLimits } from '../isochroneConfig';
import type { RoutedRoute, RoutePoint } from '../isochroneResult';
import { safetyWithWorst } from '../verdicts';
import { type Conditions, isTooRough, type LookAround } from './sailing';

/** Help, or another forecast, is there by then. */
const LOOKED_AHEAD_HOURS = 72;

/** Hour by hour where the boat is left, as far as it is known. */
export function weatherToCome(
  { lat, lng, time }: RoutePoint,
  until: number,
  conditionsAt: LookAround,
): { hour: number; at: Conditions }[] {
  const hours = Math.min(LOOKED_AHEAD_HOURS, Math.floor((until - time) / HOUR_MS));
  return Array.from({ length: Math.max(0, hours) }, (_, i) => i + 1).flatMap((hour) => {
    const at = conditionsAt(lat, lng, time + hour * HOUR_MS);
    return at ? [{ hour, at }] : [];
  });
}

/** A route that ends at sea leaves the boat in what comes over its end, so its figures count that too. */
export function withWeatherToCome(route: RoutedRoute, until: number, conditionsAt: LookAround): RoutedRoute {
  const end = route.points.at(-1);
  if (!end) return route;
  const toCome = weatherToCome(end, until, conditionsAt);
  const most = (known: number, of: (at: Conditions) => number) =>
    Math.max(known, ...toCome.map(({ at }) => of(at)));
  const maxWind = most(route.maxWind, ({ wind }) => wind.speed);
  const maxWave = most(route.maxWave, ({ waves }) => waves?.height ?? 0);
  const stronger = toCome.find(({ at }) => maxWind > route.maxWind && at.wind.speed === maxWind);
  const safety = Math.min(route.safetyScore, ...toCome.map(({ at }) => at.safety));
  return {
    ...route,
    maxWind,
    ...(stronger && {
      windiest: { lat: end.lat, lng: end.lng, time: end.time + stronger.hour * HOUR_MS },
    }),
    maxGust: most(route.maxGust, ({ wind }) => wind.gust ?? 0),
    maxWave,
    safetyScore: safetyWithWorst(safety, maxWind, maxWave),
  };
}

/** Margin for a late arrival, or for a harbour without a berth: the boat is then still at sea. */
const LATE_HOURS = 12;

/** A route that arrives shortly before weather beyond the limits says so. */
export function withWeatherAfterArrival(
  route: RoutedRoute,
  until: number,
  conditionsAt: LookAround,
  limits: SafetyLimits,
): RoutedRoute {
  const end = route.points.at(-1);
  const toCome = end ? weatherToCome(end, until, conditionsAt) : [];
  const rough = toCome.find(({ hour, at }) => hour <= LATE_HOURS && isTooRough(at, limits));
  return rough ? { ...route, roughAfterHours: rough.hour } : route;
}
