import { utcMs } from '../../../common/utcTime';
import type { DailyWind, ForecastPoint } from '../../core/net/forecastPoint';
import { momentOfDay } from '../../core/session/useShown';
import { useAlertThresholds } from '../alertThresholds';
import { spotOfForecast } from '../chart/weatherSpot';

const DAYS = 7;

interface DayAhead {
  /** UTC, as "2026-12-20". */
  date: string;
  /** Null, as the waves, where too few hours are known to call the day calm. */
  wind: DailyWind | null;
  highestM: number | null;
}

/** The wind and the highest waves of each day of a forecast, of today in the hours left. */
export function weekAhead(
  forecast: ForecastPoint,
  nowMs = Date.now(),
  limits = useAlertThresholds.getState().thresholds,
): DayAhead[] {
  return forecast.days.slice(0, DAYS).map(({ date }) => {
    const spot = spotOfForecast(forecast, momentOfDay(utcMs(`${date}T00:00`), nowMs), limits);
    const wind = spot?.wind?.span === 'day' ? spot.wind : null;
    return { date, wind, highestM: spot?.sea?.waveHeight ?? null };
  });
}
