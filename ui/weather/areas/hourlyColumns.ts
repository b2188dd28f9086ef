import { HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import type { PointSeries } from '../../core/net/manyPoints';
import { emptySeries } from '../passage/lattice';
import type { WeatherField, WeatherGridSummary } from '../passage/weatherGrid';

/** The hours of one field at one place: every `stride`-th value of a list, from index `first` on. */
export interface HourlyColumn {
  values: ArrayLike<number | null>;
  first: number;
  stride: number;
}

/** Looks up a field's hours at one place; null where the source lacks the field. */
export type ColumnOf = (field: WeatherField) => HourlyColumn | null;

export const hoursBetween = (fromMs: number, toMs: number) => Math.round((toMs - fromMs) / HOUR_MS);

/** The columns of one point from a service's series, counted from `startMs`. `names` are the service's names of the fields. */
export const columnsOfSeries =
  (
    pointSeries: PointSeries | undefined,
    names: Partial<Record<WeatherField, string>>,
    startMs: number,
  ): ColumnOf =>
  (field) => {
    const values = pointSeries?.values[names[field] ?? ''];
    if (!pointSeries || !values) return null;
    return { values, first: hoursBetween(pointSeries.times[0] ?? startMs, startMs), stride: 1 };
  };

/** Copies columns into the series of a grid, NaN where there is no value. A field without any value is left out. */
export async function seriesOfColumns(
  columns: readonly { node: number; columnOf: ColumnOf }[],
  fields: readonly WeatherField[],
  nodes: number,
  hours: number,
): Promise<WeatherGridSummary['series']> {
  const series: WeatherGridSummary['series'] = {};
  const breathe = breather();
  for (const field of fields) {
    await breathe();
    const data = emptySeries(hours * nodes);
    let hasValue = false;
    for (const { node, columnOf } of columns) {
      const column = columnOf(field);
      if (!column) continue;
      const { values, first, stride } = column;
      for (let hour = 0; hour < hours; hour++) {
        const value = values[first + hour * stride];
        if (value == null || Number.isNaN(value)) continue;
        data[hour * nodes + node] = value;
        hasValue = true;
      }
    }
    if (hasValue) series[field] = data;
  }
  return series;
}
