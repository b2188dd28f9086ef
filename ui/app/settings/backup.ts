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

const isOurs = (key: string) => key.startsWith('brivanta-') && !isSecret(key) && !isTransientKey(key);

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

/** Everything the sailor has entered, logged and computed. A store that can't be read fails the whole. */
export async function exportOfflineData(): Promise<OfflineBackup> {
  const texts = savedKeys()
    .filter(isOurs)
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

/** FNV-1a: any single changed letter gives another sum. */
function checksumOf(text: string): string {
  let sum = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) sum = Math.imul(sum ^ text.charCodeAt(i), 0x01000193);
  return (sum >>> 0).toString(16);
}

export const backupFile = (backup: OfflineBackup): string =>
  JSON.stringify({ ...backup, checksum: checksumOf(JSON.stringify(backup)) }, null, 2);

/** Throws for a damaged file: its routes would take the place of sound ones. Earlier versions wrote no checksum. */
export function readBackupFile(text: string): unknown {
  const { checksum, ...backup } = JSON.parse(text);
  if (checksum !== undefined && checksum !== checksumOf(JSON.stringify(backup))) {
    throw new Error('The backup is damaged');
  }
  return backup;
}

/**
 * Puts a backup back, all of it or nothing. The running page still holds the old state: it writes nothing more, and
 * must be loaded anew.
 */
export async function importOfflineData(file: unknown): Promise<void> {
  const { localStorage: texts, snapshots: offlineSnapshots, ...others } = v.parse(OfflineBackup, file);
  const records = { ...others, offlineSnapshots };
  const restored = Object.entries(texts).filter(([key]) => isOurs(key));
  const before = restored.map(([key]) => [key, readText(key)] as const);
  const unseal = sealStorage();
  try {
    for (const [key, text] of restored) writeText(key, text);
    await flushSecondCopy();
    const write = (await openLogs()).transaction([...RECORDS, 'changes'] as const, 'readwrite');
    const changes = write.objectStore('changes');
    await Promise.all([
      ...RECORDS.flatMap((store) => records[store].map((record) => write.objectStore(store).put(record))),
      // By its number the host's copy of the logs is found to be older at the next start, and written anew.
      changes.get('logs').then((last = 0) => changes.put(last + 1, 'logs')),
      write.done,
    ]);
    announceRestore();
  } catch (error) {
    // First out with the new, or a full store has no room for the old.
    for (const [key] of before) removeText(key);
    for (const [key, text] of before) if (text !== null) writeText(key, text);
    unseal();
    throw error;
  }
}
