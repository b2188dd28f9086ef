/*
 * Tests that a backup survives the way from export to import, and that an import which can't
 * succeed leaves the data as they were. The tests run against an in-memory IndexedDB and a
 * simulated storage with little room. Most of them start from `createBackup`, damage the file or
 * the surroundings, import it and compare what is stored afterwards. The forecast tests fill the
 * database twice, once for the backup and once for what is on board when it is restored.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SavedCopy, SavedTexts } from '../../../common/savedTexts';
import { openOfflineDb, putOfflineWeather } from '../../core/store/offlineDb';
import { stubStorage } from '../../core/store/storageForTests';
import { transientKey } from '../../core/store/storedValue';
import { backupFile, exportOfflineData, importOfflineData, readBackupFile } from './backup';

let storage: Map<string, string>;

beforeEach(async () => {
  // The small room lets a test run out of storage with short texts.
  storage = stubStorage({ room: 1000 });
  const db = await openOfflineDb();
  // The in-memory database outlives a single test, so records of the one before would otherwise
  // end up in the next backup.
  await Promise.all((['weather', 'logbook', 'offlineSnapshots'] as const).map((store) => db.clear(store)));
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/** Stores small values, a forecast and a log entry, and returns the backup. */
async function createBackup() {
  // Of these four texts only the first belongs in a backup: the others are a secret, a temporary
  // state and a key without the program's prefix.
  localStorage.setItem('brivanta-saved-routes', '[1]');
  localStorage.setItem('brivanta-shom-api-key', 'secret');
  localStorage.setItem(transientKey('brivanta-mob'), '{}');
  localStorage.setItem('other-program', 'x');
  await putOfflineWeather('amp', { areas: 3 });
  await (await openOfflineDb()).put('logbook', { id: 'l1', timestamp: 5, sog: 6.2 });
  return exportOfflineData();
}

test('a backup contains and restores the user’s data, but no API keys, no current alarms and no foreign data', async () => {
  // Passing through JSON gives a separate copy that can be changed, and shows that these data
  // survive as plain JSON.
  const backup = JSON.parse(JSON.stringify(await createBackup()));
  expect(backup.localStorage).toEqual({ 'brivanta-saved-routes': '[1]' });
  storage.clear();
  await (await openOfflineDb()).clear('logbook');
  // Planted after the export, because keys are filtered on the way in as well: a file may hold
  // keys that an export would never write.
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
      // The last two texts need 900 + 200 characters, more than the room of 1000. The routes come
      // first, so they are already overwritten when the room runs out.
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
  // This text has 604 characters. Together with the 900 of the backup's track it exceeds the room,
  // so old and new texts can't lie side by side while the restore is undone.
  localStorage.setItem('brivanta-saved-routes', `["${'x'.repeat(600)}"]`);
  localStorage.setItem('brivanta-restoring', 'true'); // an earlier one was interrupted, and the sailor is still told
  damage(backup);
  // The time of export differs between two exports of the same data, so it is cut out before
  // comparing.
  const before = JSON.stringify(await exportOfflineData()).replace(/"exportedAt":"[^"]*"/, '');
  // The first two cases fail in the check, before anything is written. Only the third gets as far
  // as writing and has to be undone.
  await expect(importOfflineData(backup)).rejects.toThrow();
  expect(JSON.stringify(await exportOfflineData()).replace(/"exportedAt":"[^"]*"/, '')).toBe(before);
  expect(storage.get('brivanta-restoring')).toBe('true');
});

// The browser's database refuses the logs in each row, so the host's copy decides. Routes `[1]`
// with the log `l1` mean restored; `[2]` without logs means undone.
test.each([
  { disk: 'has room for the host’s copy only', freeBytes: 1e9, isFull: false, routes: '[1]', logs: ['l1'] },
  { disk: 'fills up meanwhile', freeBytes: 1e9, isFull: true, routes: '[2]', logs: [] },
  { disk: 'is too full from the start', freeBytes: 500, isFull: false, routes: '[2]', logs: [] },
])('on a disk that $disk, a backup is restored with its logs or not at all', async (row) => {
  const backup = await createBackup();
  localStorage.setItem('brivanta-saved-routes', '[2]');
  await (await openOfflineDb()).clear('logbook');
  const copied: SavedTexts = {};
  // A variable of its own, because the simulated host reads it at each write and the test changes
  // it later.
  let { isFull } = row;
  const savedLogs: SavedCopy = {
    read: async () => ({ change: 1000 }), // as new as the database
    write: async (_change, texts) => {
      if (isFull) throw new Error('ENOSPC');
      Object.assign(copied, texts);
    },
  };
  // Reports plenty of room in the browser, so that only the disk of the host can be the limit.
  vi.stubGlobal('navigator', { storage: { estimate: async () => ({ usage: 0, quota: 1e9 }) } });
  vi.stubGlobal('desktopBridge', { isDesktop: true, savedLogs, freeDiskBytes: async () => row.freeBytes });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The real method is taken before it is replaced; otherwise the replacement would call itself.
  const { transaction } = IDBDatabase.prototype;
  vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementation(function (
    this: IDBDatabase,
    stores,
    mode,
  ) {
    // `stores` may be one name or a list, and `flat` handles both. Reading the logs and writing
    // the other stores still work.
    if (mode === 'readwrite' && [stores].flat().includes('logbook'))
      throw new Error('The connection is closing');
    return transaction.call(this, stores, mode);
  });
  vi.resetModules(); // the page starts anew, in the desktop program
  // Imported again here, because the module loaded at the top was set up without the desktop
  // bridge.
  const restored = (await import('./backup')).importOfflineData(backup);
  if (row.logs.length) await restored;
  else await expect(restored).rejects.toThrow();
  // With room again, a change left over from the failed restore could now reach the host's copy,
  // and the last check would find it.
  isFull = false;
  await (await import('../../core/store/logStore')).changeLogs([]); // what a restore has failed to write isn't written later
  expect(storage.get('brivanta-saved-routes')).toBe(row.routes);
  expect(Object.keys(copied)).toEqual(row.logs.map((id) => `logbook/${id}`));
});

/** The records of a forecast fetched at `fetchedAt`, as `storeArea` writes them. */
const forecast = (fetchedAt: number, ...winds: number[]) => [
  { key: 'brest', data: { fetchedAt, grid: { times: new Float64Array([1e12 + 0.5]) } } },
  { key: 'brest/windSpeed', data: new Float32Array(winds) },
];

/** Stores a forecast in place of the earlier one. */
async function storeForecast(records: ReturnType<typeof forecast>) {
  const db = await openOfflineDb();
  await db.clear('weather');
  for (const record of records) await db.put('weather', record);
}
const storedForecast = async () => (await openOfflineDb()).getAll('weather');

/**
 * Fetched at 1, before `withWaves` at 2, so it counts as the older forecast.
 */
const old = forecast(1, 12.3);
/**
 * NaN, a third and an empty array are values that plain JSON would lose or change. They must come
 * back as the same typed arrays.
 */
const withWaves = [
  ...forecast(2, 25, Number.NaN, 1 / 3),
  { key: 'brest/windWaves', data: new Float32Array(0) },
];

// In the second row the backup (3) is newer than the forecast on board (2) and has no waves. The
// old waves must go too, or they would pass for part of the new forecast. In the third row 1 is
// older than 2, so nothing changes.
test.each([
  ['restored where there is none', [], withWaves, withWaves],
  ['restored over an older one', withWaves.slice(0, 3), forecast(3, 7), forecast(3, 7)],
  ['not restored over a newer one', withWaves, old, withWaves],
])('the forecast of a backup is %s, with all its records', async (_, onBoard, saved, expected) => {
  // First the backup's forecast is stored and exported, then the one that is on board at the
  // restore takes its place.
  await storeForecast(saved);
  const file = await backupFile(await exportOfflineData());
  await storeForecast(onBoard);
  await importOfflineData(await readBackupFile(file));
  expect(await storedForecast()).toEqual(expected);
});

test('a backup of an earlier version is restored without its forecasts, whose values are unusable', async () => {
  await storeForecast(withWaves);
  // `JSON.stringify` writes a typed array as an object with the keys "0", "1" and so on, which is
  // how such a file looks. `createBackup` also adds the record `amp`.
  const plainFile = new Blob([JSON.stringify(await createBackup())]);
  await storeForecast(old);
  await importOfflineData(await readBackupFile(plainFile));
  // The forecast in the file (2) is newer than `old` (1), yet is skipped for its unusable wind.
  // `amp` has no field records and isn't on board, so it is restored.
  expect(await storedForecast()).toMatchObject([{ key: 'amp' }, ...old]);
});

test('a damaged backup, one of a newer version and a foreign file are refused, each with its reason', async () => {
  const backup = await createBackup();
  const file = new Uint8Array(await (await backupFile(backup)).arrayBuffer());
  const plainText = JSON.stringify(backup);
  // One bit changed or the end cut off spoils the compressed file. Shortened plain text still
  // starts like a backup and so counts as damaged, not foreign. Version 2 lacks `weather`, but is
  // reported as newer, since version and time are enough to tell. `null` becomes an empty object
  // and is refused as foreign.
  const refusals: [content: BlobPart, reason: string][] = [
    [file.with(file.length >> 1, (file[file.length >> 1] ?? 0) ^ 1), 'damaged'],
    [file.slice(0, -9), 'damaged'],
    [plainText.slice(0, -9), 'damaged'],
    ['{"version":1,"checksum":"811c9dc5"}', 'damaged'],
    [JSON.stringify({ ...backup, logbook: [{ timestamp: 5 }] }), 'damaged'],
    [JSON.stringify({ ...backup, version: 2, weather: undefined }), 'Unsupported export version'],
    ['{"type":"FeatureCollection","features":[]}', 'isn’t a backup'],
    ['null', 'isn’t a backup'],
    ['%PDF-1.7', 'isn’t a backup'],
  ];
  for (const [content, reason] of refusals) {
    // Some files fail while being read and others only in the check of the import. The chain
    // treats both alike.
    const restored = readBackupFile(new Blob([content])).then(importOfflineData);
    await expect(restored).rejects.toThrow(reason);
  }
});
