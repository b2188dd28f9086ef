import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Passage } from '../../routing/passage/simulatePassage';
import { type LoadedWeather, type WeatherValue, weatherAt } from '../../weather/at/weatherAt';

/** An hour of the passage for which a new forecast is clearly worse than the previous one. */
export interface RouteWeatherAlert extends LatLng {
  waypointIndex: number;
  timeMs: number;
  type: 'wind_increase' | 'pressure_drop';
  severity: 'danger' | 'warning';
  /** Knots or hectopascals. */
  value: number;
  previousValue: number;
  /** Fetch time of the forecast that showed the change. The alert ends when that forecast is replaced. */
  fetchedAt: number | null;
}

/**
 * Changes between two forecasts are reported only above these values, in knots and hectopascals. They don't depend on the
 * sailor's limits.
 */
export const ROUTE_ALERT_THRESHOLDS = { windIncrease: 10, pressureDrop: 5 };

/**
 * The largest rise of the wind and the largest drop of the pressure on the passage, compared with an earlier forecast.
 */
export function worsenedSince(
  earlier: LoadedWeather,
  { moments }: Pick<Passage, 'moments'>,
): RouteWeatherAlert[] {
  const largest = new Map<RouteWeatherAlert['type'], RouteWeatherAlert>();
  for (const { lat, lng, timeMs, legIndex, weather } of moments) {
    const earlierWeather = weatherAt(earlier, { lat, lng }, timeMs);
    const compare = <T>(
      type: RouteWeatherAlert['type'],
      [now, before]: [WeatherValue<T> | null, WeatherValue<T> | null],
      amountIn: (value: T) => number,
      threshold: number,
    ) => {
      // Values of two sources differ even in unchanged weather.
      if (!now || !before || now.source !== before.source || now.fetchedAt === before.fetchedAt) return;
      const value = amountIn(now.value);
      const previousValue = amountIn(before.value);
      const change = type === 'wind_increase' ? value - previousValue : previousValue - value;
      const largestSoFar = largest.get(type);
      const largestChange = largestSoFar ? Math.abs(largestSoFar.value - largestSoFar.previousValue) : 0;
      if (change <= Math.max(threshold, largestChange)) return;
      const severity = change > 2 * threshold ? 'danger' : 'warning';
      const place = { lat, lng, timeMs, waypointIndex: legIndex };
      largest.set(type, { ...place, type, severity, value, previousValue, fetchedAt: now.fetchedAt });
    };
    const { windIncrease, pressureDrop } = ROUTE_ALERT_THRESHOLDS;
    compare('wind_increase', [weather.wind, earlierWeather.wind], ({ speed }) => speed, windIncrease);
    compare('pressure_drop', [weather.pressure, earlierWeather.pressure], (hPa) => hPa, pressureDrop);
  }
  return [...largest.values()];
}

/** Whether the hour of a change isn't over yet, and no newer forecast has replaced the one that showed it. */
export function isStillForecast(change: RouteWeatherAlert, onHand: LoadedWeather, nowMs: number): boolean {
  const { wind, pressure } = weatherAt(onHand, change, change.timeMs);
  const newest = change.type === 'wind_increase' ? wind : pressure;
  return change.timeMs >= nowMs - HOUR_MS && newest?.fetchedAt === change.fetchedAt;
}
