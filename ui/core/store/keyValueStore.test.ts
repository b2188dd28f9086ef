/*
 * Checks the key-value store against an in-memory IndexedDB. The tests share one database and run
 * in order: the last one reads the value that the second has stored.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { kvClearAll, kvGet, kvSet } from './keyValueStore';

test('records are kept until they are cleared', async () => {
  const record = { fetchedAt: 1, list: [{ name: 'Delphinus delphis' }] };
  expect(await kvGet('species')).toBeNull();
  expect(await kvSet('species', record)).toBe(true);
  expect(await kvGet('species')).toEqual(record);
  await kvClearAll();
  expect(await kvGet('species')).toBeNull();
});

test('kvSet returns false when a value could not be stored', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  // A function can't be cloned into IndexedDB, so this write fails without a full disk.
  expect(await kvSet('function', () => 1)).toBe(false);
  expect(logged).toHaveBeenCalledWith('[idb] set failed', 'function', expect.anything());
  expect(await kvSet('next', 1)).toBe(true);
});

test('after a failed opening the next operation opens the store again', async () => {
  // Without fresh modules the connection opened by the earlier tests would be reused, and `open`
  // wouldn't be called.
  vi.resetModules();
  const open = vi.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
    throw new Error('private window');
  });
  const store = await import('./keyValueStore');
  expect(await store.kvGet('next')).toBeNull();
  expect(await store.kvGet('next')).toBe(1); // stored by the test before
  open.mockRestore();
});
