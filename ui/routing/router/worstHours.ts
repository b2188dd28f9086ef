import { placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { WeatherGrid } from '../../weather/passage/weatherGrid';
import { type RoutedRoute, type RoutePoint, trackOf } from '../isochroneResult';
import { NO_SEA, safetyScore, safetyWithWorst } from '../scores';

/**
 * A step is sailed in the weather of its middle, and can be hours long. So that no gale falls between two steps, a route
 * also counts what it meets as each begins and at every full hour, for which forecasts are made.
 */
export function withWorstHours(route: RoutedRoute, grid: WeatherGrid): RoutedRoute {
  const track = trackOf(route);
  let { maxWind, maxGust, maxWave } = route;
  let worstHour = route.safetyScore;
  for (const [i, to] of track.slice(1).entries()) {
    const from = track[i] as RoutePoint;
    for (let time = from.time; time < to.time; time = (Math.floor(time / HOUR_MS) + 1) * HOUR_MS) {
      const { lat, lng } = placeOnLeg(from, to, (time - from.time) / (to.time - from.time));
      const wind = grid.getWindAt(lat, lng, time);
      const waves = grid.getWavesAt(lat, lng, time);
      maxWind = Math.max(maxWind, wind?.speed ?? 0);
      maxGust = Math.max(maxGust, wind?.gust ?? 0);
      maxWave = Math.max(maxWave, waves?.height ?? 0);
      if (wind) worstHour = Math.min(worstHour, safetyScore(wind, waves ?? NO_SEA));
    }
  }
  const score = safetyWithWorst(route.safetyScore, maxWind, maxWave, worstHour);
  return { ...route, maxWind, maxGust, maxWave, safetyScore: score };
}
