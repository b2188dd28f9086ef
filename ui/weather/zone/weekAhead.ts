import { utcMs } from '../../../common/utcTime';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import { momentOfDay } from '../../core/session/useShown';
import type { AlertThresholds } from '../alertThresholds';
import { spotOfForecast, windOf } from '../chart/weatherSpot';

const DAYS = 7;

/**
 * The strongest wind and the highest waves of each day, of today in the hours left. Null where too few hours are known to call the day
 * calm.
 */
export function weekAhead(forecast: ForecastPoint, limits: AlertThresholds, nowMs: number) {
  return forecast.days.slice(0, DAYS).map(({ date }) => {
    const spot = spotOfForecast(forecast, momentOfDay(utcMs(`${date}T00:00`), nowMs), limits);
    return { date, wind: spot && windOf(spot), waveM: spot?.sea?.waveHeight ?? null };
  });
}
