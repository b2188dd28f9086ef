import { DAY_MS, HOUR_MS } from '../../../common/utcTime';

/** One moment for everything on the chart, told as a day from today and an hour, in UTC. */
export interface ForecastClock {
  /** Midnight UTC of the day that `forecastDay` counts from, in epoch milliseconds. */
  today: number;
  forecastDay: number;
  /** Null stands for the whole day. */
  forecastHour: number | null;
}

/** What the chart shows: one hour, or the whole UTC day. */
export interface ChartTime {
  startMs: number;
  hours: 1 | 24;
}

export function chartTimeOf(todayMs: number, day: number, hour: number | null): ChartTime {
  const startMs = todayMs + day * DAY_MS;
  return hour === null ? { startMs, hours: 24 } : { startMs: startMs + hour * HOUR_MS, hours: 1 };
}
