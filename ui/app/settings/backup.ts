import * as v from 'valibot';
import { LOGS, openLogs } from '../../core/store/logStore';
import {
  announceRestore,
  flushSecondCopy,
  readText,
  removeText,
  savedKeys,
  writeText,
} from '../../core/store/smallStore';
import { isSecret, isTransientKey, sealStorage } from '../../core/store/storedValue';

/** Whether a stored text belongs in a backup. Secrets don't, nor does temporary state such as a current alarm. */
const belongsInBackup = (key: string) =>
  key.startsWith('brivanta-') && !isSecret(key) && !isTransientKey(key);

/** The IndexedDB stores that belong in a backup. */
const RECORDS = ['weather', ...LOGS, 'offlineSnapshots'] as const;

const OfflineBackup = v.object({
  version: v.literal(1, 'Unsupported export version'),
  exportedAt: v.string(),
  localStorage: v.record(v.string(), v.string()),
  weather: v.array(v.looseObject({ key: v.string() })),
  logbook: v.array(v.looseObject({ id: v.string() })),
  officialLogs: v.optional(v.array(v.looseObject({ id: v.string() })), []),
  officialLogEntries: v.optional(v.array(v.looseObject({ id: v.string() })), []),
  snapshots: v.array(v.looseObject({ id: v.string() })),
});
export type OfflineBackup = v.InferOutput<typeof OfflineBackup>;

/** Collects the data of a backup. Throws if any store can't be read, because the backup would be incomplete. */
export async function exportOfflineData(): Promise<OfflineBackup> {
  const texts = savedKeys()
    .filter(belongsInBackup)
    .map((key) => [key, readText(key) ?? '']);
  const db = await openLogs();
  const [weather, logbook, officialLogs, officialLogEntries, snapshots] = await Promise.all([
    db.getAll('weather'),
    db.getAll('logbook'),
    db.getAll('officialLogs'),
    db.getAll('officialLogEntries'),
    db.getAll('offlineSnapshots'),
  ]);
  return {
    version: 1,
    exportedAt: new Date().toISOString(),
    localStorage: Object.fromEntries(texts),
    weather,
    logbook,
    officialLogs,
    officialLogEntries,
    snapshots,
  };
}

/** The FNV-1a hash of a text: detects any single changed character. */
function checksumOf(text: string): string {
  let sum = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) sum = Math.imul(sum ^ text.charCodeAt(i), 0x01000193);
  return (sum >>> 0).toString(16);
}

/** The text of a backup file: JSON with a checksum. */
export const backupFile = (backup: OfflineBackup): string =>
  JSON.stringify({ ...backup, checksum: checksumOf(JSON.stringify(backup)) }, null, 2);

/** Parses a backup file. Throws if its checksum is wrong. Files of earlier versions have none. */
export function readBackupFile(text: string): unknown {
  const { checksum, ...backup } = JSON.parse(text);
  if (checksum !== undefined && checksum !== checksumOf(JSON.stringify(backup))) {
    throw new Error('The backup is damaged');
  }
  return backup;
}

/**
 * Restores a backup completely or, if anything fails, not at all. Blocks further writes to the storage, because the page still
 * holds the old state and would write it back. The caller must reload the page.
 */
export async function importOfflineData(file: unknown): Promise<void> {
  const { localStorage: texts, snapshots: offlineSnapshots, ...otherStores } = v.parse(OfflineBackup, file);
  const records = { ...otherStores, offlineSnapshots };
  const restored = Object.entries(texts).filter(([key]) => belongsInBackup(key));
  const before = restored.map(([key]) => [key, readText(key)] as const);
  const unseal = sealStorage();
  try {
    for (const [key, text] of restored) writeText(key, text);
    await flushSecondCopy();
    const write = (await openLogs()).transaction([...RECORDS, 'changes'] as const, 'readwrite');
    const changes = write.objectStore('changes');
    await Promise.all([
      ...RECORDS.flatMap((store) => records[store].map((record) => write.objectStore(store).put(record))),
      // The higher revision makes the next start replace the host's copy of the logs, which is now outdated.
      changes.get('logs').then((last = 0) => changes.put(last + 1, 'logs')),
      write.done,
    ]);
    announceRestore();
  } catch (error) {
    // Removes all new texts first: otherwise there may be no room for the old ones.
    for (const [key] of before) removeText(key);
    for (const [key, text] of before) if (text !== null) writeText(key, text);
    unseal();
    throw error;
  }
}
