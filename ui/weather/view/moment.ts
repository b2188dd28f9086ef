import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { Shown } from '../../core/session/useShown';
import type { WeatherField, WeatherGrid } from '../passage/weatherGrid';

/** An hour, or a whole UTC day from its midnight on. */
export type Moment = Pick<Shown, 'at' | 'span'>;

/** The values of all nodes at one of the grid's own hours; null where it has none for that time. */
function hourOf({ times, series, rows, columns }: WeatherGrid, field: WeatherField, at: number) {
  const hour = times.length === 1 ? 0 : times.indexOf(Math.round(at / HOUR_MS) * HOUR_MS);
  const nodes = rows * columns;
  return hour < 0 ? null : (series[field]?.subarray(hour * nodes, (hour + 1) * nodes) ?? null);
}

/**
 * A field without a direction as a chart draws it: one value a node, NaN where none is known. Of a day the mean, or its
 * highest. A grid with a single moment, as of a file, speaks for whatever moment was asked.
 */
export function seriesAt(
  grid: WeatherGrid,
  field: WeatherField,
  { at, span }: Moment,
  ofDay: 'mean' | 'highest' = 'mean',
): Float32Array | null {
  if (span === 'hour' || grid.times.length === 1) return hourOf(grid, field, at);
  const hours = Array.from({ length: DAY_MS / HOUR_MS }, (_, hour) =>
    hourOf(grid, field, at + hour * HOUR_MS),
  ).filter((hour) => hour !== null);
  return (
    hours[0]?.map((_, node) => {
      const values = hours.map((hour) => hour[node] as number).filter((value) => !Number.isNaN(value));
      if (values.length === 0) return Number.NaN;
      return ofDay === 'highest'
        ? Math.max(...values)
        : values.reduce((sum, value) => sum + value, 0) / values.length;
    }) ?? null
  );
}
