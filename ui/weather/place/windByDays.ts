import { maxBy } from '../../../common/maxBy';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { AlertThresholds } from '../alertThresholds';
import type { WeatherHour } from '../at/weatherAt';

/** Time between two columns of the table. */
export const STEP_H = 3;
const DAYS = 3;

/** The strongest wind and gust within a table's cell, in knots, and where that wind comes from. */
export interface WindCell {
  speedKn: number;
  fromDeg: number;
  gustKn: number | null;
}

export interface WindDay {
  /** Midnight by the table's clock. */
  timeMs: number;
  /** A cell for every three hours. Null once they have passed, and where too little is known to call them calm. */
  cells: (WindCell | null)[];
}

function cellOf(hours: readonly WeatherHour[], limits: AlertThresholds): WindCell | null {
  const strongest = maxBy(hours, ({ wind }) => wind?.value.speed)?.wind?.value;
  if (!strongest) return null;
  const gustKn = maxBy(hours, ({ wind }) => wind?.value.gust)?.wind?.value.gust ?? null;
  const isWithin = strongest.speed < limits.windSpeedWarn && (gustKn ?? 0) < limits.windGustWarn;
  if (isWithin && hours.some(({ wind }) => wind === null)) return null;
  return { speedKn: strongest.speed, fromDeg: strongest.direction, gustKn };
}

/** The wind of the coming three days on a clock with this offset from UTC, today included unless its last hours have begun. */
export function windByDays(
  hours: readonly WeatherHour[],
  nowMs: number,
  offsetMs: number,
  limits: AlertThresholds,
): WindDay[] {
  const today = Math.floor((nowMs + offsetMs + STEP_H * HOUR_MS) / DAY_MS) * DAY_MS - offsetMs;
  return Array.from({ length: DAYS }, (_, day) => {
    const timeMs = today + day * DAY_MS;
    const cells = Array.from({ length: 24 / STEP_H }, (_cell, i) => {
      const fromMs = timeMs + i * STEP_H * HOUR_MS;
      const toMs = fromMs + STEP_H * HOUR_MS;
      if (toMs <= nowMs) return null;
      return cellOf(
        hours.filter((hour) => hour.timeMs >= fromMs && hour.timeMs < toMs),
        limits,
      );
    });
    return { timeMs, cells };
  });
}
