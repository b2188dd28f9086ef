import type { StreamTable } from '../ocean/streams/streamField';
import type { WeatherLookUps } from '../weather/passage/weatherGrid';
import { withBars } from './departures/barState';
import type { SafetyLimits } from './isochroneConfig';
import { type RoutedRoute, wayOf } from './isochroneResult';
import { lacksStreams } from './router/tidalStreams';
import { withWeatherAfterArrival } from './router/weatherAfterEnd';
import { withWorstHours } from './router/worstHours';

/**
 * Tells a route by its weather: the figures and dangers of every hour, and the bars that it crosses. With `limits`, weather beyond them
 * soon after the arrival is told too.
 */
export function toldRoute(
  route: RoutedRoute,
  weather: WeatherLookUps,
  { streams = null, limits = null }: { streams?: StreamTable | null; limits?: SafetyLimits | null },
): RoutedRoute {
  const onTheWay = {
    ...withWorstHours(route, weather, { streams }),
    ...(streams && lacksStreams(wayOf(route), streams) && { lacksStreams: true }),
  };
  return withBars(limits ? withWeatherAfterArrival(onTheWay, weather, limits) : onTheWay, weather);
}
