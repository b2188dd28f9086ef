import type { WeatherLookUps } from '../../weather/passage/weatherGrid';
import { type RoutedRoute, trackOf } from '../isochroneResult';
import { momentsOn } from './momentsOn';

/** A step is sailed in the weather of its middle, so a route also counts what it meets as each begins and between. */
export function withWorstHours(route: RoutedRoute, weather: WeatherLookUps): RoutedRoute {
  let { maxWind, maxGust, maxWave } = route;
  for (const { lat, lng, time } of momentsOn(trackOf(route))) {
    const wind = weather.getWindAt(lat, lng, time);
    maxWind = Math.max(maxWind, wind?.speed ?? 0);
    maxGust = Math.max(maxGust, wind?.gust ?? 0);
    maxWave = Math.max(maxWave, weather.getWavesAt(lat, lng, time)?.height ?? 0);
  }
  return { ...route, maxWind, maxGust, maxWave };
}
