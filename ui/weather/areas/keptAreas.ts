/*
 * Keeps forecast areas in the offline database, one record for each box, and restores them.
 * Writing reduces the grid to a summary that can be stored; reading checks each record's shape
 * before it rebuilds the grid.
 */
import * as v from 'valibot';
import { DAY_MS } from '../../../common/utcTime';
import { openOfflineDb } from '../../core/store/offlineDb';
import { StoredBox } from '../../core/store/storedBox';
import {
  type WeatherGridSummary,
  weatherGridFromSummary,
  weatherGridTransferSummary,
} from '../passage/weatherGrid';
import type { ForecastArea } from './forecastArea';

/** Fetched areas outlast a restart, also without a network. */

const PREFIX = 'brivanta-forecast-area:';
/**
 * Counted from the time of storing, not of fetching, so keeping an area again extends it.
 */
const KEPT_MS = 7 * DAY_MS;

/**
 * Loose, so that fields not listed here, such as `timeRange` and `seaEndMs`, survive the check.
 * Each series needs one value per node and hour: 3 rows, 4 columns and 48 hours make 576.
 */
const Grid = v.pipe(
  v.looseObject({
    bounds: StoredBox,
    latStep: v.number(),
    lngStep: v.number(),
    rows: v.number(),
    columns: v.number(),
    times: v.instance(Float64Array),
    series: v.record(v.string(), v.instance(Float32Array)),
  }),
  v.check(({ rows, columns, times, series }) =>
    Object.values(series).every(({ length }) => length === rows * columns * times.length),
  ),
);
/**
 * Unlike the grid, this drops unlisted fields, so a new field of `ForecastArea` must be added here
 * to be restored.
 */
const Area = v.object({
  box: StoredBox,
  grid: Grid,
  atSea: v.array(v.number()),
  fetchedAt: v.number(),
  seaProblem: v.nullable(v.string()),
  isForLater: v.optional(v.boolean(), false),
});

/**
 * The corners alone identify a record: a newer forecast for the same box replaces the older one.
 */
const keyOf = ({ box: { south, west, north, east } }: ForecastArea) =>
  PREFIX + [south, west, north, east].join();

export async function keepArea(area: ForecastArea): Promise<void> {
  const data = { ...area, grid: weatherGridTransferSummary(area.grid) };
  const storedAt = Date.now();
  await (await openOfflineDb()).put('weather', {
    key: keyOf(area),
    data,
    storedAt,
    expiresAt: storedAt + KEPT_MS,
  });
}

export async function forgetArea(area: ForecastArea): Promise<void> {
  await (await openOfflineDb()).delete('weather', keyOf(area));
}

/** What another version has kept in another shape is left out. */
export async function keptAreas(): Promise<ForecastArea[]> {
  const range = IDBKeyRange.bound(PREFIX, `${PREFIX}\uffff`);
  const records = await (await openOfflineDb()).getAll('weather', range);
  return records.flatMap(({ data }) => {
    const kept = v.safeParse(Area, data);
    if (!kept.success) return [];
    const grid = weatherGridFromSummary(kept.output.grid as unknown as WeatherGridSummary);
    return [{ ...kept.output, grid }];
  });
}
