import type { WeatherLookUps } from '../../weather/passage/weatherGrid';
import { type RoutedRoute, trackOf } from '../isochroneResult';
import { NO_SEA, safetyScore } from '../scores';
import { cappedSafety } from '../verdicts';
import { hourlyMoments } from './hourlyMoments';

/**
 * Updates a route's extremes and safety score with the weather of every hour. The search itself looks up only the
 * middle of each step.
 */
export function withWorstHours(route: RoutedRoute, weather: WeatherLookUps): RoutedRoute {
  let { maxWind, maxGust, maxWave } = route;
  let worstHour = route.safetyScore;
  let lowestPressure = Number.POSITIVE_INFINITY;
  let windiest: RoutedRoute['windiest'];
  let maxWindSoFar = 0;
  for (const { lat, lng, time } of hourlyMoments(trackOf(route))) {
    const wind = weather.getWindAt(lat, lng, time);
    const waves = weather.getWavesAt(lat, lng, time);
    maxWind = Math.max(maxWind, wind?.speed ?? 0);
    if (wind && wind.speed > maxWindSoFar) {
      maxWindSoFar = wind.speed;
      windiest = { lat, lng, time };
    }
    maxGust = Math.max(maxGust, wind?.gust ?? 0);
    maxWave = Math.max(maxWave, waves?.height ?? 0);
    lowestPressure = Math.min(lowestPressure, weather.getPressureAt(lat, lng, time) ?? lowestPressure);
    if (wind) worstHour = Math.min(worstHour, safetyScore(wind, waves ?? NO_SEA));
  }
  const score = cappedSafety(route.safetyScore, maxWind, maxWave, worstHour);
  return {
    ...route,
    maxWind,
    maxGust,
    maxWave,
    safetyScore: score,
    ...(windiest && { windiest }),
    ...(Number.isFinite(lowestPressure) && { lowestPressure }),
  };
}
