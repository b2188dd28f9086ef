import 'fake-indexeddb/auto';
import { beforeEach, expect, test } from 'vitest';
import { openOfflineDb, putOfflineWeather } from '../../core/store/offlineDb';
import { stubStorage } from '../../core/store/storageForTests';
import { transientKey } from '../../core/store/storedValue';
import { backupFile, exportOfflineData, importOfflineData, readBackupFile } from './backup';

let storage: Map<string, string>;

beforeEach(async () => {
  storage = stubStorage({ room: 1000 });
  const db = await openOfflineDb();
  await Promise.all((['weather', 'logbook', 'offlineSnapshots'] as const).map((store) => db.clear(store)));
});

/** Stores small values, a forecast and a log entry, and returns the backup. */
async function createBackup() {
  localStorage.setItem('brivanta-saved-routes', '[1]');
  localStorage.setItem('brivanta-shom-api-key', 'secret');
  localStorage.setItem(transientKey('brivanta-mob'), '{}');
  localStorage.setItem('other-program', 'x');
  await putOfflineWeather('amp', { areas: 3 });
  await (await openOfflineDb()).put('logbook', { id: 'l1', timestamp: 5, sog: 6.2 });
  return exportOfflineData();
}

test('a backup contains and restores the user’s data, but no API keys, no current alarms and no foreign data', async () => {
  const backup = JSON.parse(JSON.stringify(await createBackup()));
  expect(backup.localStorage).toEqual({ 'brivanta-saved-routes': '[1]' });
  storage.clear();
  await (await openOfflineDb()).clear('logbook');
  backup.localStorage['foreign-key'] = 'x';
  await importOfflineData(backup);
  expect([storage.get('brivanta-saved-routes'), storage.get('foreign-key')]).toEqual(['[1]', undefined]);
  expect(await (await openOfflineDb()).get('logbook', 'l1')).toMatchObject({ sog: 6.2 });
});

test.each<[string, (backup: Record<string, unknown>) => void]>([
  ['is of another version', (backup) => Object.assign(backup, { version: 2 })],
  ['has a record without its key', (backup) => Object.assign(backup, { logbook: [{ timestamp: 5 }] })],
  [
    'is too large for the storage',
    (backup) => {
      const texts = {
        'brivanta-saved-routes': '[]',
        'brivanta-track': 'x'.repeat(900),
        'brivanta-more': 'x'.repeat(200),
      };
      Object.assign(backup, { localStorage: texts });
    },
  ],
])('importing a backup that %s fails and changes nothing', async (_, damage) => {
  const backup = { ...(await createBackup()) };
  localStorage.setItem('brivanta-saved-routes', `["${'x'.repeat(600)}"]`);
  damage(backup);
  const before = JSON.stringify(await exportOfflineData()).replace(/"exportedAt":"[^"]*"/, '');
  await expect(importOfflineData(backup)).rejects.toThrow();
  expect(JSON.stringify(await exportOfflineData()).replace(/"exportedAt":"[^"]*"/, '')).toBe(before);
});

test('a backup with a wrong checksum is refused, one without a checksum is read', async () => {
  const backup = await createBackup();
  const file = backupFile(backup);
  expect(readBackupFile(file)).toEqual(backup);
  expect(() => readBackupFile(file.replace('6.2', '6.3'))).toThrow('damaged');
  expect(readBackupFile(JSON.stringify(backup))).toEqual(backup);
});
