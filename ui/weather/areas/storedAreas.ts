import * as v from 'valibot';
import { DAY_MS } from '../../../common/utcTime';
import { StoredMessage } from '../../core/i18n/storedMessage';
import { openOfflineDb } from '../../core/store/offlineDb';
import { recordCopies } from '../../core/store/recordCopies';
import { StoredBox } from '../../core/store/storedBox';
import {
  type WeatherGridSummary,
  weatherGridFromSummary,
  weatherGridTransferSummary,
} from '../passage/weatherGrid';
import type { ForecastArea } from './forecastArea';

/** Stores fetched areas in IndexedDB, so that they are available after a restart without a network. */

const PREFIX = 'brivanta-forecast-area:';
const LIFETIME_MS = 7 * DAY_MS;

const Values = v.instance(Float32Array);
const StoredGrid = v.looseObject({
  bounds: StoredBox,
  latStep: v.number(),
  lngStep: v.number(),
  rows: v.number(),
  columns: v.number(),
  times: v.instance(Float64Array),
  /** Stored here by earlier versions only. Now each field has a record of its own. */
  series: v.optional(v.record(v.string(), Values), {}),
});
const StoredArea = v.object({
  box: StoredBox,
  grid: StoredGrid,
  atSea: v.array(v.number()),
  fetchedAt: v.number(),
  seaProblem: v.nullable(StoredMessage),
  isForLater: v.optional(v.boolean(), false),
});

const keyOf = ({ box: { south, west, north, east } }: ForecastArea) =>
  PREFIX + [south, west, north, east].join();

/** Key of one field's record. It sorts after the key of its area. */
const fieldKey = (key: string, field: string) => `${key}/${field}`;
const allAreas = () => IDBKeyRange.bound(PREFIX, `${PREFIX}\uffff`);
const fieldsOf = (key: string) => IDBKeyRange.bound(fieldKey(key, ''), fieldKey(key, '\uffff'));

/** The host's copies of the areas: at sea there is no other forecast. */
export const areaCopies = recordCopies({
  kind: 'forecasts',
  open: openOfflineDb,
  ids: async (db) => (await db.getAllKeys('weather', allAreas())).filter((key) => !key.includes('/')),
  ranges: (key) => [
    ['weather', key, key],
    ['weather', fieldKey(key, ''), fieldKey(key, '\uffff')],
  ],
});

/** Stores an area, in place of an earlier one of the same box. */
export async function storeArea(area: ForecastArea): Promise<void> {
  const { series, ...grid } = weatherGridTransferSummary(area.grid);
  const key = keyOf(area);
  const storedAt = Date.now();
  const times = { storedAt, expiresAt: storedAt + LIFETIME_MS };
  const { store, done } = (await openOfflineDb()).transaction('weather', 'readwrite');
  const write = async () => {
    await store.delete(fieldsOf(key));
    await store.put({ key, data: { ...area, grid }, ...times });
    // The page freezes while the database copies a record, so the fields aren't written together.
    for (const [field, data] of Object.entries(series))
      await store.put({ key: fieldKey(key, field), data, ...times });
  };
  await Promise.all([write(), done]);
  await areaCopies.copy(key);
}

export async function deleteStoredArea(area: ForecastArea): Promise<void> {
  const key = keyOf(area);
  const { store, done } = (await openOfflineDb()).transaction('weather', 'readwrite');
  await Promise.all([store.delete(key), store.delete(fieldsOf(key)), done]);
  await areaCopies.remove(key);
}

/** Reads all stored areas. Records that another version has stored in another shape are skipped. */
export async function readStoredAreas(): Promise<ForecastArea[]> {
  const areasByKey = new Map<string, v.InferOutput<typeof StoredArea>>();
  const { store } = (await areaCopies.open()).transaction('weather');
  for (let record = await store.openCursor(allAreas()); record; record = await record.continue()) {
    const [key = '', field] = record.key.split('/');
    const { data } = record.value;
    if (field === undefined) {
      const area = v.safeParse(StoredArea, data);
      if (area.success) areasByKey.set(key, area.output);
    } else if (v.is(Values, data)) {
      const area = areasByKey.get(key);
      if (area) area.grid.series[field] = data;
    }
  }
  return [...areasByKey.values()].flatMap((area) => {
    const { rows, columns, times, series } = area.grid;
    const isWhole = Object.values(series).every(({ length }) => length === rows * columns * times.length);
    if (!isWhole || !series.windSpeed) return [];
    return [{ ...area, grid: weatherGridFromSummary(area.grid as unknown as WeatherGridSummary) }];
  });
}
