/*
 * Tests reading and saving of the logbook against an IndexedDB in memory, which both tests share.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { openLogs } from '../../core/store/logStore';
import { appendLogEntry, readLogbook } from './logbook';

test('entries of a backup may lack values, which become null; one without a position is ignored', async () => {
  const db = await openLogs();
  // Written straight to the store, since `appendLogEntry` takes complete entries only.
  await db.put('logbook', {
    id: 'a',
    timestamp: '2026-06-12T10:00:00.000Z',
    lat: 48,
    lng: -5,
    pressure: '?',
  });
  await db.put('logbook', { id: 'b', timestamp: '2026-06-12T11:00:00.000Z' });
  expect(await readLogbook()).toEqual([
    expect.objectContaining({ id: 'a', lat: 48, heading: null, windSpeed: null, pressure: null, note: '' }),
  ]);
});

test('an entry that a full disk refuses is saved later, once there is room', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Only these two are faked, so that other timers, on which the database may depend, keep
  // running.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The disk is full', 'QuotaExceededError');
  });
  const unknown = { heading: null, speedKts: null, windSpeed: null, windDir: null, pressure: null };
  const entry = { id: 'c', timestamp: '2026-06-12T12:00:00.000Z', lat: 48, lng: -5, ...unknown, note: '' };
  expect(await appendLogEntry(entry)).toBe(false);
  // There must be room before the time advances, or the retry would be refused too.
  full.mockRestore();
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();
  // The timer doesn't wait for its `append`, so the test has to poll; the first test's entry is
  // still there.
  await vi.waitFor(async () => expect(await readLogbook()).toContainEqual(entry));
});
