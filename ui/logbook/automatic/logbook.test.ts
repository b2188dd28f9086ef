import 'fake-indexeddb/auto';
import { expect, test } from 'vitest';
import { openLogs } from '../../core/store/logStore';
import { readLogbook } from './logbook';

test('a backup may bring entries that tell little: what they lack is unknown, and one without a place is none', async () => {
  const db = await openLogs();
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
