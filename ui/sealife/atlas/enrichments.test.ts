/*
 * Checks the cache of species texts against an IndexedDB in memory, which this import installs as
 * a global. Both tests write to the same storage key, so each uses species numbers of its own.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { DAY_MS } from '../../../common/utcTime';
import { kvUpdate } from '../../core/store/keyValueStore';
import { getEnrichment, setEnrichment } from './enrichments';

/**
 * 61 characters, so it passes the minimum of 50.
 */
const LONG = 'Sea bass take live sand eels at dusk, near rocks and in surf.';

test('texts written at the same time are all kept for thirty days, but not one that was cut short', async () => {
  const now = Date.parse('2026-12-24T12:00Z');
  // The writes overlap on purpose: if each read the stored object and wrote it back separately,
  // the last would erase the others.
  await Promise.all([
    setEnrichment(1, 'en', LONG, now),
    setEnrichment(1, 'fr', `${LONG} (fr)`, now),
    setEnrichment(2, 'en', LONG.slice(0, 49), now), // a complete text has at least 50 letters
  ]);
  expect(await getEnrichment(1, 'en', now)).toBe(LONG);
  expect(await getEnrichment(1, 'fr', now)).toBe(`${LONG} (fr)`);
  expect(await getEnrichment(2, 'en', now)).toBeNull();
  expect(await getEnrichment(1, 'en', now + 31 * DAY_MS)).toBeNull();
});

test('a damaged entry or a failing store loses none of the other texts', async () => {
  await setEnrichment(3, 'en', LONG);
  // Writes past `setEnrichment`, which couldn't produce a text that is a number.
  await kvUpdate('brivanta-species-enrichments', (stored) => ({
    ...(stored as object),
    '4-en': { text: 4 },
  }));
  expect(await getEnrichment(3, 'en')).toBe(LONG);

  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Makes the read within the update fail, so nothing may be written.
  const broken = vi.spyOn(IDBObjectStore.prototype, 'get').mockImplementation(() => {
    throw new DOMException('broken', 'UnknownError');
  });
  expect(await setEnrichment(5, 'en', LONG)).toBe(false);
  broken.mockRestore();
  expect(await getEnrichment(3, 'en')).toBe(LONG);
});
