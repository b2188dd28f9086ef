import { DAY_MS, HOUR_MS } from '../../../common/utcTime';

/** What the chart shows: one hour, or the whole UTC day. */
export interface ChartTime {
  startMs: number;
  hours: 1 | 24;
}

export function chartTimeOf(todayMs: number, day: number, hour: number | null): ChartTime {
  const startMs = todayMs + day * DAY_MS;
  return hour === null ? { startMs, hours: 24 } : { startMs: startMs + hour * HOUR_MS, hours: 1 };
}
