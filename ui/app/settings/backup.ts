import type { IDBPObjectStore, StoreNames } from 'idb';
import * as v from 'valibot';
import { checksumOf } from '../../../common/checksumOf';
import { breather } from '../../core/breather';
import { TextError } from '../../core/i18n/textError';
import { defineTexts } from '../../core/i18n/texts';
import { desktopBridge } from '../../core/net/desktopBridge';
import { LOGS, openLogs, restoreLogs } from '../../core/store/logStore';
import type { OfflineStoreSchema } from '../../core/store/offlineDb';
import { compress, decompress, parseRecord, recordText } from '../../core/store/recordText';
import {
  announceRestore,
  flushSecondCopy,
  readText,
  removeText,
  savedKeys,
  writeText,
} from '../../core/store/smallStore';
import { isSecret, isTransientKey, sealStorage } from '../../core/store/storedValue';
import { ensureRoom } from '../../offline/storageSpace';
import { resultCopies } from '../../routing/storedResults';
import { areaCopies } from '../../weather/areas/storedAreas';
import { markRestore, RESTORE_MARK, unmarkRestore, withRestoreLock } from './interruptedRestore';

/** Whether a stored text belongs in a backup. Secrets don't, nor does temporary state such as a current alarm. */
const belongsInBackup = (key: string) =>
  key.startsWith('brivanta-') && !isSecret(key) && !isTransientKey(key);

const Records = v.array(v.looseObject({ id: v.string() }));
const Forecast = v.looseObject({ key: v.string(), data: v.unknown() });
type Forecast = v.InferOutput<typeof Forecast>;

const OfflineBackup = v.object({
  version: v.literal(1),
  exportedAt: v.string(),
  localStorage: v.record(v.string(), v.string()),
  weather: v.array(Forecast),
  /** Backups of earlier versions don't have all logs. */
  ...v.entriesFromList(LOGS, v.optional(Records, [])),
  snapshots: Records,
});
export type OfflineBackup = v.InferOutput<typeof OfflineBackup>;

const refusals = defineTexts({
  damaged: [
    'The file is damaged: part of it is missing or has changed.',
    'Le fichier est endommagé : une partie manque ou a changé.',
  ],
  newer: [
    'Unsupported export version: a newer Brivanta has made this backup. Update this one first.',
    'Version non prise en charge : cette sauvegarde vient d’un Brivanta plus récent. Mettez d’abord celui-ci à jour.',
  ],
  foreign: ['This file isn’t a backup of Brivanta.', 'Ce fichier n’est pas une sauvegarde de Brivanta.'],
});

/** The file can't be restored, because it is damaged or no backup of this version. */
export class RefusedBackup extends TextError {}

/** Collects the data of a backup. Throws if any store can't be read, because the backup would be incomplete. */
export async function exportOfflineData(): Promise<OfflineBackup> {
  const texts = savedKeys()
    .filter(belongsInBackup)
    .map((key) => [key, readText(key) ?? '']);
  const db = await openLogs();
  const [weather, snapshots, logs] = await Promise.all([
    db.getAll('weather') as Promise<Forecast[]>,
    db.getAll('offlineSnapshots'),
    Promise.all(LOGS.map(async (log) => [log, await db.getAll(log)] as const)),
  ]);
  return {
    version: 1,
    exportedAt: new Date().toISOString(),
    localStorage: Object.fromEntries(texts),
    weather,
    ...(Object.fromEntries(logs) as Pick<OfflineBackup, (typeof LOGS)[number]>),
    snapshots,
  };
}

/** The backup's file: compressed JSON. Decompression detects damage. */
export async function backupFile(backup: OfflineBackup): Promise<Blob> {
  const breathe = breather();
  const fields: string[] = [];
  for (const [name, value] of Object.entries(backup)) {
    const texts: string[] = [];
    for (const item of [value].flat()) {
      await breathe();
      texts.push(recordText(item));
    }
    fields.push(`"${name}":${Array.isArray(value) ? `[${texts}]` : texts}`);
  }
  return compress(`{${fields}}`);
}

const GZIP_MARK = 0x1f;

/** Parses a backup file. Throws `RefusedBackup` if it is damaged or no backup. */
export async function readBackupFile(file: Blob): Promise<unknown> {
  const [firstByte] = new Uint8Array(await file.slice(0, 1).arrayBuffer());
  if (firstByte !== GZIP_MARK) return readPlainFile(await file.text());
  const text = await decompress(file).catch(() => {
    throw new RefusedBackup(refusals.damaged);
  });
  return parse(text);
}

function parse(text: string): unknown {
  try {
    return parseRecord(text);
  } catch {
    throw new RefusedBackup(text.startsWith('{"version":') ? refusals.damaged : refusals.foreign);
  }
}

/** Parses the file of an earlier version, which has a checksum, or one that the operating system has decompressed. */
function readPlainFile(text: string): unknown {
  const { checksum, ...backup } = Object(parse(text)) as Record<string, unknown>;
  if (checksum !== undefined && checksum !== checksumOf(JSON.stringify(backup)))
    throw new RefusedBackup(refusals.damaged);
  return backup;
}

/** Checks a parsed backup. Throws `RefusedBackup` if it can't be restored. */
function checked(file: unknown): OfflineBackup {
  const result = v.safeParse(OfflineBackup, file);
  if (result.success) return result.output;
  console.warn('[backup]', v.summarize(result.issues));
  if (!v.is(v.object({ version: v.number(), exportedAt: v.string() }), file))
    throw new RefusedBackup(refusals.foreign);
  throw new RefusedBackup(file.version > 1 ? refusals.newer : refusals.damaged);
}

/** Earlier versions wrote a typed array as an object: `{ "0": 12.5, "1": 13 }`. */
const isLostArray = (data: unknown) =>
  typeof data === 'object' &&
  data !== null &&
  !Array.isArray(data) &&
  !ArrayBuffer.isView(data) &&
  '0' in data;

type StoreName = StoreNames<OfflineStoreSchema>;
type ForecastStore = IDBPObjectStore<OfflineStoreSchema, StoreName[], 'weather', 'readwrite'>;

/** When a forecast was fetched, in epoch milliseconds. */
const fetchedMs = ({ data, storedAt }: Forecast) =>
  Number((data as { fetchedAt?: number } | null)?.fetchedAt ?? storedAt);

/**
 * Restores the forecasts that are newer than those on board. The forecast of an area is several records: "AREA" and one for each
 * field, "AREA/windSpeed". They are restored together, because wind and waves of different days would pass for one forecast.
 */
async function restoreForecasts(store: ForecastStore, records: readonly Forecast[]): Promise<void> {
  for (const forecast of records.filter(({ key }) => !key.includes('/'))) {
    const fields = records.filter(({ key }) => key.startsWith(`${forecast.key}/`));
    const onBoard = (await store.get(forecast.key)) as Forecast | undefined;
    if (
      fields.some(({ data }) => isLostArray(data)) ||
      (onBoard && fetchedMs(onBoard) >= fetchedMs(forecast))
    )
      continue;
    await store.delete(IDBKeyRange.bound(`${forecast.key}/`, `${forecast.key}/\uffff`));
    for (const record of [forecast, ...fields]) await store.put(record);
  }
}

/**
 * Room that a restore takes, as a multiple of its texts: the browser and the host each keep a copy, and write it anew now and then.
 * Without that room, the browser loses all its databases.
 */
const ROOM_FACTOR = 3;

/**
 * Restores a backup completely or, if anything fails, not at all; only its forecasts and routing results may then stay. Blocks
 * further writes to the storage, because the page still holds the old state and would write it back. The caller must reload the
 * page. After a power cut in the middle, the next start asks the sailor to restore the backup again.
 */
export async function importOfflineData(file: unknown): Promise<void> {
  const backup = checked(file);
  const { weather, snapshots, ...texts } = backup;
  if (desktopBridge()) await ensureRoom(ROOM_FACTOR * JSON.stringify(texts).length, 0);
  await withRestoreLock(() => restore(backup));
}

async function restore({ localStorage: texts, weather, snapshots, ...logs }: OfflineBackup): Promise<void> {
  const restored = Object.entries(texts).filter(([key]) => belongsInBackup(key));
  // The mark of an earlier, interrupted restore stays if this one fails.
  const changedKeys = [...restored.map(([key]) => key), RESTORE_MARK];
  const before = changedKeys.map((key) => [key, readText(key)] as const);
  const unseal = sealStorage();
  try {
    await markRestore();
    for (const [key, text] of restored) writeText(key, text);
    await flushSecondCopy();
    const write = (await openLogs()).transaction(['weather', 'offlineSnapshots'], 'readwrite', {
      durability: 'strict', // otherwise the mark could be gone before the records are on the disk
    });
    await Promise.all([
      restoreForecasts(write.objectStore('weather'), weather),
      ...snapshots.map((record) => write.objectStore('offlineSnapshots').put(record)),
      write.done,
    ]);
    // Last, because forecasts and routing results can be fetched and computed again, but a log can't.
    const changes = LOGS.flatMap((log) => logs[log].map((record) => ({ log, id: record.id, record })));
    if (!(await restoreLogs(changes))) throw new Error('The logs could not be written');
    // The next start makes new ones.
    await Promise.allSettled([areaCopies.removeAll(), resultCopies.removeAll()]);
    unmarkRestore();
    announceRestore();
  } catch (error) {
    // Removes all new texts first: otherwise there may be no room for the old ones.
    for (const [key] of before) removeText(key);
    for (const [key, text] of before) if (text !== null) writeText(key, text);
    unseal();
    throw error;
  }
}
