/*
 * Checks that the logs survive when either of their two copies is lost, full or unreadable. The
 * browser's database is an in-memory one, while the host's copy is a real file in a temporary
 * folder, reached through a stubbed `desktopBridge`. Tests call `start` again to imitate a reload,
 * replace `indexedDB` to imitate an eviction, and flip two switches to make the host fail. The
 * file stays the same throughout a test, so whatever reappears in an empty database came from it.
 */
import 'fake-indexeddb/auto';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { forceCloseDatabase } from 'fake-indexeddb';
import { unwrap } from 'idb';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SavedCopy } from '../../../common/savedTexts';
import { openSavedTexts } from '../../../host/savedTexts';
import { stubStorage } from './storageForTests';

let folder: string;
let host: ReturnType<typeof openSavedTexts>;
let isFull: boolean;
let isUnreadable: boolean;

beforeEach(async () => {
  stubStorage();
  // A new factory has no databases, so each test begins with an empty one.
  vi.stubGlobal('indexedDB', new IDBFactory());
  vi.spyOn(console, 'error').mockImplementation(() => {});
  folder = await mkdtemp(join(tmpdir(), 'brivanta-logs-'));
  host = openSavedTexts(join(folder, 'logs.jsonl'));
  isFull = false;
  isUnreadable = false;
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await host.close();
  await rm(folder, { recursive: true });
});

/** Starts the page with fresh modules, as after a reload. */
async function start() {
  // Drops the state that the log store keeps in its module, such as the changes refused by the
  // host. After a reload only the two copies are left.
  vi.resetModules();
  const savedLogs: SavedCopy = {
    // The switches are read at each call, so a test can flip them after `start`.
    read: (revision) => (isUnreadable ? Promise.reject(new Error('EIO')) : host.read(revision)),
    write: (...change) => (isFull ? Promise.reject(new Error('ENOSPC')) : host.write(...change)),
  };
  vi.stubGlobal('desktopBridge', { isDesktop: true, savedLogs });
  const { changeLogs, openLogs } = await import('./logStore');
  const write = (...ids: string[]) =>
    changeLogs(ids.map((id) => ({ log: 'logbook', id, record: { id, timestamp: id } })));
  const remove = (id: string) => changeLogs([{ log: 'logbook', id, record: null }]);
  const { useProblems } = await import('./problems');
  const problems = () => useProblems.getState().problems.map(({ id }) => id);
  const storedIds = async () => (await openLogs()).getAllKeys('logbook');
  return { write, remove, problems, storedIds };
}

test('after the browser has evicted its database, the host’s copy restores the entries, but not removed ones', async () => {
  const { write, remove } = await start();
  await write('monday', 'tuesday');
  await remove('monday');
  await write('wednesday');
  // The empty database is at revision 0, so the host sends its texts. Monday's is null, which
  // keeps the removed entry from coming back.
  vi.stubGlobal('indexedDB', new IDBFactory());
  expect(await (await start()).storedIds()).toEqual(['tuesday', 'wednesday']);
});

test('an entry that the host refuses is reported, and sent again with the next entry or at the next start', async () => {
  const first = await start();
  isFull = true;
  expect(await first.write('monday')).toBe(true); // the database has it
  expect(first.problems()).toEqual(['logs']); // the host's copy lacks an entry
  isFull = false;
  expect(await first.write('tuesday')).toBe(true);
  expect(first.problems()).toEqual([]);
  isFull = true;
  await first.write('wednesday');
  isFull = false;
  // The database is at revision 3 and the host still at 2, so opening the logs sends the host all
  // records.
  await (await start()).storedIds();
  vi.stubGlobal('indexedDB', new IDBFactory());
  expect(await (await start()).storedIds()).toEqual(['monday', 'tuesday', 'wednesday']);
});

test('no entry is lost when the host’s copy is full or unreadable at the start', async () => {
  const first = await start();
  await first.write('monday');
  isFull = true;
  await first.write('tuesday');
  const second = await start();
  expect(await second.storedIds()).toEqual(['monday', 'tuesday']);
  expect(second.problems()).toEqual(['logs']);
  isFull = false;
  expect(await second.write('wednesday')).toBe(true);
  expect(second.problems()).toEqual([]);
  vi.stubGlobal('indexedDB', new IDBFactory());
  expect(await (await start()).storedIds()).toEqual(['monday', 'tuesday', 'wednesday']);

  isUnreadable = true;
  const third = await start();
  expect(await third.write('thursday')).toBe(true);
  expect(third.problems()).toEqual(['logs-copy']); // the host's copy can't be read
  isUnreadable = false;
  // Thursday is only in the database, whose higher revision keeps the older host copy from
  // replacing it.
  expect(await (await start()).storedIds()).toHaveLength(4);
});

test('an entry written while the browser’s database is closed is kept by the host, and restored when the database opens empty', async () => {
  const { write, problems, storedIds } = await start();
  await write('monday');
  const open = vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new Error('Internal error');
  });
  // Imported after `start`, which resets the modules; this way it is the instance, and the
  // connection, that the log store uses.
  const { openOfflineDb } = await import('./offlineDb');
  forceCloseDatabase(unwrap(await openOfflineDb()) as never);
  expect(await write('tuesday')).toBe(true);
  expect(problems()).toEqual([]);
  open.mockRestore();
  vi.stubGlobal('indexedDB', new IDBFactory());
  // Opening the empty database first restores Monday and Tuesday from the host, and then Wednesday
  // is added.
  expect(await write('wednesday')).toBe(true);
  expect(await storedIds()).toEqual(['monday', 'tuesday', 'wednesday']);
});
