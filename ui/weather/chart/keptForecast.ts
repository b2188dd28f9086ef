import * as v from 'valibot';
import type { Box } from '../../../common/sphere';
import { getOfflineWeather, putOfflineWeather } from '../../core/store/offlineDb';
import { StoredBox } from '../../core/store/storedBox';
import type { GridPoint } from './weatherSpot';

/** A forecast for an area: the same hours at each of its points. */
export interface ForecastGrid {
  area: Box;
  stepDeg: number;
  points: GridPoint[];
  fetchedAt: number;
}

const KEY = 'brivanta-forecast-grid';

/** Hundreds of thousands of numbers: that they are lists is enough to know. */
const Numbers = v.custom<(number | null)[]>(Array.isArray);
const Series = v.record(v.string(), Numbers);
const Point = v.object({
  lat: v.number(),
  lng: v.number(),
  times: v.array(v.number()),
  values: Series,
  byModel: v.record(v.string(), Series),
  fetchedAt: v.number(),
});
const Grid = v.object({
  area: StoredBox,
  stepDeg: v.number(),
  points: v.array(v.object({ lat: v.number(), lng: v.number(), air: Point, sea: v.nullable(Point) })),
  fetchedAt: v.number(),
}) satisfies v.GenericSchema<unknown, ForecastGrid>;

/** The last area's forecast outlasts a restart, also without a network. */
export const keepForecast = (grid: ForecastGrid): Promise<void> => putOfflineWeather(KEY, grid);

/** Null when another area's forecast is kept, or none. */
export async function keptForecast(area: Box): Promise<ForecastGrid | null> {
  const kept = v.safeParse(Grid, await getOfflineWeather(KEY));
  return kept.success && isSameBox(kept.output.area, area) ? kept.output : null;
}

export function isSameBox(a: Box | null, b: Box | null): boolean {
  return a === b || (!!a && !!b && (['south', 'west', 'north', 'east'] as const).every((s) => a[s] === b[s]));
}
