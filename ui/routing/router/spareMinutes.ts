import { isShort, type RoutedRoute } from '../isochroneResult';
import { departureVerdict } from '../verdicts';
import { waitsOf } from '../waits';

/** A boat easily leaves so much later than planned. */
const LATER_MINUTES = 30;
const STEP_MINUTES = 10;

const isFreeOfDangers = (route: RoutedRoute) =>
  Object.keys(route.dangers ?? {}).length === 0 &&
  waitsOf(route).length === 0 &&
  departureVerdict(route.safetyScore, route.maxWind, route.maxWave) === 'GO';

/**
 * Adds to a passage through tidal streams how much later the boat may leave, if that is less than half an hour: in a strait the stream
 * can become dangerous within minutes. `sailLater` sails the same courses so many minutes later.
 */
export function withSpareMinutes(
  route: RoutedRoute,
  sailLater: (minutes: number) => RoutedRoute,
): RoutedRoute {
  const isFreeLater = (minutes: number) => isFreeOfDangers(sailLater(minutes));
  if (!isShort(route) || !isFreeOfDangers(route) || isFreeLater(LATER_MINUTES)) return route;
  let spareMinutes = 0;
  while (spareMinutes + STEP_MINUTES < LATER_MINUTES && isFreeLater(spareMinutes + STEP_MINUTES))
    spareMinutes += STEP_MINUTES;
  return { ...route, spareMinutes };
}
