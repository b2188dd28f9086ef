import type { WeatherLookUps } from '../../weather/passage/weatherGrid';
import type { SafetyLimits } from '../isochroneConfig';
import { type RoutedRoute, trackOf } from '../isochroneResult';
import { gustOrEstimate } from '../scores';
import { hourlyMoments } from './hourlyMoments';
import type { RoutingTask } from './routingTask';
import { isTooRough } from './sailing';

/**
 * The limits with which the search finds a way that stays within the sailor's limits in the forecast, too: lower by as much as this
 * route exceeds them there. Null if it doesn't. For a boat under way they hold from the first hour in which she is within them.
 */
export function limitsForForecast(
  route: RoutedRoute,
  forecast: WeatherLookUps,
  { config, searchLimits, isUnderWay }: Pick<RoutingTask, 'config' | 'searchLimits' | 'isUnderWay'>,
): SafetyLimits | null {
  const { safetyLimits } = config;
  const hours = Array.from(hourlyMoments(trackOf(route)), ({ lat, lng, time }) => {
    const wind = forecast.getWindAt(lat, lng, time) ?? { speed: 0, gust: null };
    return { wind, waves: forecast.getWavesAt(lat, lng, time) };
  });
  const isRough = (hour: (typeof hours)[number]) => isTooRough(hour, safetyLimits);
  const firstFair = isUnderWay ? hours.findIndex((hour) => !isRough(hour)) : 0;
  const roughHours = hours.slice(firstFair).filter(isRough);
  if (firstFair < 0 || roughHours.length === 0) return null;
  const lowered = (limit: keyof SafetyLimits, amountIn: (hour: (typeof hours)[number]) => number) => {
    const worst = Math.max(safetyLimits[limit], ...roughHours.map(amountIn));
    return ((searchLimits ?? safetyLimits)[limit] * safetyLimits[limit]) / worst;
  };
  return {
    maxWindKts: lowered('maxWindKts', ({ wind }) => wind.speed),
    maxGustKts: lowered('maxGustKts', ({ wind }) => gustOrEstimate(wind)),
    maxWaveM: lowered('maxWaveM', ({ waves }) => waves?.height ?? 0),
  };
}
