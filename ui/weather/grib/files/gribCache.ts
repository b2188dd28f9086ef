import type { DBSchema } from 'idb';
import * as v from 'valibot';
import { objectDatabase } from '../../../../common/objectDatabase';
import type { Box } from '../../../../common/sphere';
import { HOUR_MS } from '../../../../common/utcTime';
import { recordCopies } from '../../../core/store/recordCopies';
import { GRIB_FIELDS, type GribFile, gribBounds, gribStepValidTimeMs } from '../decode/gribFile';
import { storedFilesInUse } from './filesInUse';

/** The cache of GRIB files on this computer, from which they are restored after a restart. */

/** Counted from the end of the forecast. */
const GRIB_CACHE_MAX_AGE_H = 48;
const GRIB_CACHE_MAX_ENTRIES = 20;

/** A file's entry in the list of cached files. */
export interface GribCacheEntry {
  id: string;
  filename: string;
  /** Epoch ms. */
  importedAt: number;
  /** The run of the first step, epoch ms. */
  referenceTime: number;
  lastForecastHour: number;
  timeStepCount: number;
  /** Nodes of the first step. */
  pointCount: number;
  parameters: string[];
  bounds: Box;
  /** Bytes. */
  size: number;
  /** The sailor has taken it out of use. It only comes back when he loads it. */
  isRemoved?: boolean;
}

/** Entries and file contents are stored apart, so that the list is read without the contents. */
interface GribCacheSchema extends DBSchema {
  entries: { key: string; value: GribCacheEntry };
  gribs: { key: string; value: { id: string; grib: unknown } };
}

const copies = recordCopies({
  kind: 'gribs',
  open: objectDatabase<GribCacheSchema>('brivanta-grib-cache', (db) => {
    db.createObjectStore('entries', { keyPath: 'id' });
    db.createObjectStore('gribs', { keyPath: 'id' });
  }),
  ids: (db) => db.getAllKeys('entries'),
  ranges: (id) => [
    ['entries', id, id],
    ['gribs', id, id],
  ],
});
const openCache = copies.open;

const GribGridRecord = v.object({
  rows: v.number(),
  columns: v.number(),
  firstLat: v.number(),
  firstLng: v.number(),
  latStep: v.number(),
  lngStep: v.number(),
});
const GribTimeStepRecord = v.pipe(
  v.object({
    referenceTime: v.number(),
    forecastHour: v.number(),
    model: v.optional(v.string()),
    member: v.optional(v.number()),
    grid: GribGridRecord,
    fields: v.partial(v.object(v.entriesFromList(GRIB_FIELDS, v.instance(Float32Array)))),
    runs: v.optional(v.partial(v.object(v.entriesFromList(GRIB_FIELDS, v.number())))),
  }),
  v.check(({ grid, fields }) =>
    Object.values(fields).every((values) => values.length === grid.rows * grid.columns),
  ),
);
const GribFileRecord = v.object({
  filename: v.string(),
  timeSteps: v.array(GribTimeStepRecord),
  parameters: v.array(v.string()),
  ensembleSize: v.optional(v.number()),
  fetchedAt: v.optional(v.number()),
  isIncomplete: v.optional(v.boolean()),
});

const lastValidMs = ({ referenceTime, lastForecastHour }: GribCacheEntry) =>
  referenceTime + lastForecastHour * HOUR_MS;

/** Whether a file's forecast has ended. */
export const isGribExpired = (entry: GribCacheEntry, now: number) => lastValidMs(entry) < now;

/** The bytes that a file's values take. Two fields can share one array. */
export const gribBytes = ({ timeSteps }: GribFile): number =>
  [...new Set(timeSteps.flatMap(({ fields }) => Object.values(fields)))].reduce(
    (bytes, values) => bytes + values.byteLength,
    0,
  );

function entryFor(file: GribFile, now: number): Omit<GribCacheEntry, 'id'> {
  const { filename, timeSteps, parameters } = file;
  const first = timeSteps[0];
  const last = timeSteps.at(-1);
  return {
    filename,
    importedAt: now,
    referenceTime: first?.referenceTime ?? now,
    // Steps can come from different runs, so the hours are counted from the first step's run.
    lastForecastHour: first && last ? (gribStepValidTimeMs(last) - first.referenceTime) / HOUR_MS : 0,
    timeStepCount: timeSteps.length,
    pointCount: first ? first.grid.rows * first.grid.columns : 0,
    parameters,
    bounds: first ? gribBounds(first) : { south: 0, west: 0, north: 0, east: 0 },
    size: gribBytes(file),
  };
}

/** The same for all copies of a file, which a sailor can open twice, but not for another one of its name. */
export const fingerprintOf = (entry: Omit<GribCacheEntry, 'id'>) =>
  JSON.stringify([
    entry.filename,
    entry.referenceTime,
    entry.lastForecastHour,
    entry.timeStepCount,
    entry.size,
    entry.bounds,
  ]);
export const gribFingerprint = (file: GribFile) => fingerprintOf(entryFor(file, 0));

const newId = (now: number) => `grib_${now}_${Math.random().toString(36).slice(2, 8)}`;

/**
 * Stores a file and its entry from the worker that has decoded it, because copying the values would block the page. Resolves when
 * they are copied: the worker can then transfer the file to the page. `stored` resolves later, with the id, when they are written.
 */
export async function storeGrib(grib: GribFile, now = Date.now()): Promise<{ stored: Promise<string> }> {
  const id = newId(now);
  const write = (await openCache()).transaction(['entries', 'gribs'], 'readwrite');
  const puts = [
    write.objectStore('gribs').put({ id, grib }),
    write.objectStore('entries').put({ ...entryFor(grib, now), id }),
  ];
  return { stored: Promise.all([...puts, write.done]).then(() => id) };
}

/** The id under which the worker stores a file by `storeGrib`; null if it doesn't. Set by `parseGribInWorker`. */
export const storedIds = new WeakMap<GribFile, Promise<string | null>>();

/**
 * Adds a file to the cache from the page, then evicts old ones. If the worker has stored the contents already, by `storeGrib`, only
 * the entry is written.
 */
export async function saveGribToCache(grib: GribFile, now = Date.now()): Promise<GribCacheEntry> {
  const storedId = await storedIds.get(grib);
  const entry = { ...entryFor(grib, now), id: storedId ?? newId(now) };
  const write = (await openCache()).transaction(['entries', 'gribs'], 'readwrite');
  const gribs = write.objectStore('gribs');
  const isStored = (await gribs.getKey(entry.id)) !== undefined;
  await Promise.all([
    write.objectStore('entries').put(entry),
    isStored || gribs.put({ id: entry.id, grib }),
    write.done,
  ]);
  await copies.copy(entry.id);
  // A failure to evict old files doesn't matter to the caller.
  pruneGribCache(now).catch((error) => console.warn('[grib-cache] prune failed', error));
  return entry;
}

/** All entries, the newest import first. */
export async function listCachedGribs(): Promise<GribCacheEntry[]> {
  const entries = await (await openCache()).getAll('entries');
  return entries.sort((a, b) => b.importedAt - a.importedAt);
}

/** Reads a file's contents; null if they are gone or unreadable. */
export async function loadCachedGrib(id: string): Promise<GribFile | null> {
  const record = await (await openCache()).get('gribs', id);
  const checked = v.safeParse(GribFileRecord, record?.grib);
  return checked.success ? checked.output : null;
}

/** Changes a file's entry, if there still is one. */
export async function markCachedGrib(id: string, change: Pick<GribCacheEntry, 'isRemoved'>): Promise<void> {
  const write = (await openCache()).transaction('entries', 'readwrite');
  const entry = await write.store.get(id);
  if (entry) await write.store.put({ ...entry, ...change });
  await write.done;
  if (entry) await copies.copy(id);
}

/** Removes a file's entry. Its contents stay until the next start, for an undo. */
export async function unlistCachedGrib(id: string): Promise<void> {
  await (await openCache()).delete('entries', id);
  await copies.remove(id);
}

/** Undoes `unlistCachedGrib`. */
export async function listCachedGribAgain(entry: GribCacheEntry): Promise<void> {
  const write = (await openCache()).transaction(['entries', 'gribs'], 'readwrite');
  const contentKey = await write.objectStore('gribs').getKey(entry.id);
  if (contentKey !== undefined) await write.objectStore('entries').put(entry);
  await write.done;
  await copies.copy(entry.id);
}

/** Deletes contents without an entry. Called when the program starts. */
export async function deleteUnlistedGribs(): Promise<void> {
  const write = (await openCache()).transaction(['entries', 'gribs'], 'readwrite');
  const listedIds = new Set(await write.objectStore('entries').getAllKeys());
  const contentIds = await write.objectStore('gribs').getAllKeys();
  const unlistedIds = contentIds.filter((id) => !listedIds.has(id));
  await Promise.all([...unlistedIds.map((id) => write.objectStore('gribs').delete(id)), write.done]);
}

export async function deleteCachedGrib(id: string): Promise<void> {
  const write = (await openCache()).transaction(['entries', 'gribs'], 'readwrite');
  await Promise.all([
    write.objectStore('entries').delete(id),
    write.objectStore('gribs').delete(id),
    write.done,
  ]);
  await copies.remove(id);
}

/** Evicts forecasts that ended more than two days ago, and the oldest imports when there are too many, except those in use. */
export async function pruneGribCache(now = Date.now()): Promise<void> {
  const entries = await listCachedGribs();
  const oldestEndMs = now - GRIB_CACHE_MAX_AGE_H * HOUR_MS;
  const idsInUse = new Set(storedFilesInUse.read().map(({ id }) => id));
  const keptEntries = entries
    .filter((entry) => lastValidMs(entry) >= oldestEndMs)
    .filter(({ id }, i) => i < GRIB_CACHE_MAX_ENTRIES || idsInUse.has(id));
  for (const entry of entries) if (!keptEntries.includes(entry)) await deleteCachedGrib(entry.id);
}
