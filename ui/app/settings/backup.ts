import * as v from 'valibot';
import { type OfflineStoreSchema, openOfflineDb } from '../../core/store/offlineDb';
import {
  readText,
  removeText,
  savedKeys,
  secondCopySaved,
  tellRestored,
  writeText,
} from '../../core/store/smallStore';
import { isPassing, isSecret, sealStorage } from '../../core/store/storedValue';

const isOurs = (key: string) => key.startsWith('brivanta-') && !isSecret(key) && !isPassing(key);

const OfflineBackup = v.object({
  version: v.literal(1, 'Unsupported export version'),
  exportedAt: v.string(),
  localStorage: v.record(v.string(), v.string()),
  weather: v.array(v.looseObject({ key: v.string() })),
  logbook: v.array(v.looseObject({ id: v.string() })),
  snapshots: v.array(v.looseObject({ id: v.string() })),
});
export type OfflineBackup = v.InferOutput<typeof OfflineBackup>;

/** Everything the sailor has entered, logged and computed. A store that can't be read fails the whole. */
export async function exportOfflineData(): Promise<OfflineBackup> {
  const texts = savedKeys()
    .filter(isOurs)
    .map((key) => [key, readText(key) ?? '']);
  const db = await openOfflineDb();
  const [weather, logbook, snapshots] = await Promise.all([
    db.getAll('weather'),
    db.getAll('logbook'),
    db.getAll('offlineSnapshots'),
  ]);
  return {
    version: 1,
    exportedAt: new Date().toISOString(),
    localStorage: Object.fromEntries(texts),
    weather,
    logbook,
    snapshots,
  };
}

/**
 * Puts a backup back, all of it or nothing. The running page still holds the old state: it writes nothing more, and
 * must be loaded anew.
 */
export async function importOfflineData(file: unknown): Promise<void> {
  const { localStorage: texts, weather, logbook, snapshots } = v.parse(OfflineBackup, file);
  const restored = Object.entries(texts).filter(([key]) => isOurs(key));
  const before = restored.map(([key]) => [key, readText(key)] as const);
  const unseal = sealStorage();
  try {
    for (const [key, text] of restored) writeText(key, text);
    await secondCopySaved();
    const write = (await openOfflineDb()).transaction(
      ['weather', 'logbook', 'offlineSnapshots'],
      'readwrite',
    );
    const put = <Store extends 'weather' | 'logbook' | 'offlineSnapshots'>(store: Store, records: object[]) =>
      records.map((record) => write.objectStore(store).put(record as OfflineStoreSchema[Store]['value']));
    await Promise.all([
      ...put('weather', weather),
      ...put('logbook', logbook),
      ...put('offlineSnapshots', snapshots),
      write.done,
    ]);
    tellRestored();
  } catch (error) {
    // First out with the new, or a full store has no room for the old.
    for (const [key] of before) removeText(key);
    for (const [key, text] of before) if (text !== null) writeText(key, text);
    unseal();
    throw error;
  }
}
