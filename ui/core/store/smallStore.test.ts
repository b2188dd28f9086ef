/*
 * Runs the small store against a stubbed localStorage and a fake IndexedDB, and checks that either
 * side can make good what the other has lost. Each call of `start` plays a page load: module state
 * is new, while `page` and the database carry over within a test. Setting `disk.isFull` makes the
 * second copy refuse writes.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import type { SavedCopy } from '../../../common/savedTexts';
import { stubStorage } from './storageForTests';

let page: Map<string, string>;
let disk: { isFull: boolean };

/** Starts the page with fresh modules, as after a reload. */
async function start() {
  vi.resetModules();
  const { browserCopy } = await import('./savedCopy');
  const store = await import('./smallStore');
  const copy: SavedCopy = {
    read: browserCopy.read,
    async write(...change) {
      if (disk.isFull) throw new Error('ENOSPC');
      await browserCopy.write(...change);
    },
  };
  await store.openSmallStore(copy);
  return store;
}

const appEntries = () => Object.fromEntries([...page].filter(([key]) => key.startsWith('brivanta-')));

beforeEach(() => {
  page = stubStorage();
  disk = { isFull: false };
  // A new factory gives each test an empty database, so no revision of an earlier test counts as
  // newer.
  vi.stubGlobal('indexedDB', new IDBFactory());
  vi.spyOn(console, 'error').mockImplementation(() => {});
});

test('the second copy of the stored values restores them after the browser has emptied its storage or lost the last writes', async () => {
  page.set('brivanta-before', 'kept before there was a copy');
  const store = await start();
  store.writeText('brivanta-routes', 'Brest');
  store.writeText('brivanta-zones', 'Ushant');
  // Holds revision 2. The two changes below raise it to 4, so the next start finds the second copy
  // newer and restores from it, including the removal of the zones.
  const earlier = new Map(page);
  store.writeText('brivanta-routes', 'Horta');
  store.removeText('brivanta-zones');
  await store.flushSecondCopy();
  const last = appEntries();
  for (const leftover of [new Map(), earlier]) {
    page.clear();
    for (const [key, text] of leftover) page.set(key, text);
    await start();
    expect(appEntries()).toEqual(last);
  }
});

test('a write that the second copy refuses is reported, and repeated at the next start', async () => {
  const store = await start();
  const states: string[] = [];
  store.subscribeSavingState((state) => states.push(state));
  store.writeText('brivanta-routes', 'Brest');
  await store.flushSecondCopy();
  disk.isFull = true;
  store.writeText('brivanta-routes', 'Horta');
  await expect(store.flushSecondCopy()).rejects.toThrow();
  // The first state comes from subscribing; the successful flush adds none, because only changes
  // are passed on.
  expect(states).toEqual(['saved', 'refused']);

  disk.isFull = false;
  // localStorage is at revision 2 and the copy still at 1, so opening queues a full write, which
  // the flush awaits.
  await (await start()).flushSecondCopy();
  expect(appEntries()).toEqual({ 'brivanta-routes': 'Horta' });
  page.clear();
  await start();
  expect(appEntries()).toEqual({ 'brivanta-routes': 'Horta' });
});
