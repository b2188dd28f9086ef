import { HOUR_MS } from '../../../common/utcTime';
import { hoursIn, type Moment } from '../../core/session/useShown';
import type { WeatherField, WeatherGrid } from '../passage/weatherGrid';

/** The values of all nodes at one hour, NaN where unknown; null if the grid doesn't have that hour. One with a single time has it always. */
export function seriesAt(
  { times, series, rows, columns }: WeatherGrid,
  field: WeatherField,
  timeMs: number,
): Float32Array | null {
  const hour = times.length === 1 ? 0 : times.indexOf(Math.round(timeMs / HOUR_MS) * HOUR_MS);
  const nodes = rows * columns;
  return hour < 0 ? null : (series[field]?.subarray(hour * nodes, (hour + 1) * nodes) ?? null);
}

/**
 * The values of an hour, or the worst of a day. Where only some hours of a day are known, and the worst of them isn't serious, the worst of
 * the day is unknown.
 */
export function worstAt(
  grid: WeatherGrid,
  field: WeatherField,
  moment: Moment,
  worst: 'highest' | 'lowest',
  isSerious: (value: number) => boolean,
): Float32Array | null {
  if (moment.span === 'hour' || grid.times.length === 1) return seriesAt(grid, field, moment.at);
  const hours = hoursIn(moment).map((timeMs) => seriesAt(grid, field, timeMs));
  const [first] = hours.filter((hour) => hour !== null);
  if (!first) return null;
  return first.map((_, node) => {
    const values = hours.map((hour) => hour?.[node] ?? Number.NaN);
    const known = values.filter((value) => !Number.isNaN(value));
    const value = worst === 'highest' ? Math.max(...known) : Math.min(...known);
    return known.length === values.length || (known.length > 0 && isSerious(value)) ? value : Number.NaN;
  });
}
