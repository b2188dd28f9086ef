import { maxBy } from '../../../common/maxBy';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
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
  /** Midnight UTC. */
  timeMs: number;
  /** A cell for every three hours. Null where nothing is known, and once they have passed. */
  cells: (WindCell | null)[];
}

function cellOf(hours: readonly WeatherHour[]): WindCell | null {
  const strongest = maxBy(hours, ({ wind }) => wind?.value.speed)?.wind?.value;
  if (!strongest) return null;
  const gust = maxBy(hours, ({ wind }) => wind?.value.gust)?.wind?.value.gust;
  return { speedKn: strongest.speed, fromDeg: strongest.direction, gustKn: gust ?? null };
}

/** The wind of the coming three UTC days, today included unless its last hours have begun. */
export function windByDays(hours: readonly WeatherHour[], nowMs: number): WindDay[] {
  const today = Math.floor((nowMs + STEP_H * HOUR_MS) / DAY_MS) * DAY_MS;
  return Array.from({ length: DAYS }, (_, day) => {
    const timeMs = today + day * DAY_MS;
    const cells = Array.from({ length: 24 / STEP_H }, (_cell, i) => {
      const fromMs = timeMs + i * STEP_H * HOUR_MS;
      const toMs = fromMs + STEP_H * HOUR_MS;
      if (toMs <= nowMs) return null;
      return cellOf(hours.filter((hour) => hour.timeMs >= fromMs && hour.timeMs < toMs));
    });
    return { timeMs, cells };
  });
}
