/*
 * Tests the official logbook from the formatting of angles and time zones to the stored voyages,
 * their corrections and planned watches. The store runs against an IndexedDB in memory. Tests that
 * use it import it dynamically, after the setup has replaced the storage, and read the voyages
 * back through the store instead of relying on what they passed in.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { stubStorage } from '../../core/store/storageForTests';
import { createOfficialLogEntry, formatLatDms, formatLngDms, lastWritten } from './officialLog';
import { printedTimeZone } from './printedTimeZone';

beforeEach(() => {
  // Makes each dynamic import load the store anew, so that no module state from the previous test
  // remains.
  vi.resetModules();
  stubStorage();
  // A new factory starts without any databases, so voyages from one test can't show up in the
  // next.
  vi.stubGlobal('indexedDB', new IDBFactory());
});

// Latitudes have unpadded degrees, longitudes three digits, and the sign only chooses the letter.
// 5.999999° is 5°59'59.9964", which would round to 60.0 seconds; the carry has to reach the
// degrees.
test.each([
  [43.5, `43°30'0.0"N`, `043°30'0.0"E`],
  [-5.25, `5°15'0.0"S`, `005°15'0.0"W`],
  [0, `0°00'0.0"N`, `000°00'0.0"E`],
  [5.999_999, `6°00'0.0"N`, `006°00'0.0"E`], // never 60.0"
  [null, '—', '—'],
])('the angle %s is written %s as latitude and %s as longitude', (degrees, lat, lng) => {
  expect([formatLatDms(degrees), formatLngDms(degrees)]).toEqual([lat, lng]);
});

// Paris changes its clocks between the two days, so both offsets are named in order. The second
// case has a single day and an offset that isn't a whole number of hours.
test('the printed time zone has both offsets if summer time begins during the voyage', () => {
  const days = ['2026-03-28T12:00Z', '2026-03-30T12:00Z'].map((text) => Date.parse(text));
  expect(printedTimeZone(days, 'Europe/Paris')).toBe('Heures : Europe/Paris, UTC+1, puis UTC+2');
  expect(printedTimeZone(days.slice(1), 'America/St_Johns')).toBe('Heures : America/St_Johns, UTC−2:30');
});

test('a new entry copies sail plan, engine and watch, but no measured values', () => {
  const first = {
    ...createOfficialLogEntry(1, 48, -5),
    engineHours: 1234.5,
    watch: 'B' as const,
    seaState: 4,
  };
  // A whole entry is passed as the previous one, yet the sea state of 4 must not come along.
  const next = createOfficialLogEntry(1, null, null, { ...first, sailPlan: 'reefed-2' });
  expect(next).toMatchObject({ sailPlan: 'reefed-2', engineHours: 1234.5, watch: 'B', seaState: null });
  expect(next).toMatchObject({ lat: null, lng: null, visibility: null });
  expect(next.id).not.toBe(first.id); // though both were made in the same millisecond
});

test('deleted voyages and entries are restored exactly', async () => {
  const log = await import('./officialLogStore');
  const { DEFAULT_VESSEL_INFO: vessel } = await import('../../onboard/ship/vesselInfo');
  const session = await log.createOfficialLogSession({ ...vessel, name: 'Étoile' }, 'Brest', '2026-06-12');
  const id = session?.id ?? '';
  // Different times keep the three entries distinguishable in the order of writing.
  const entries = [1, 2, 3].map((now) => createOfficialLogEntry(now, 48, -5));
  for (const entry of entries) await log.appendOfficialLogEntry(id, entry);
  await log.updateOfficialLogSession(id, { arrivalPort: 'Horta', arrivalDate: '2026-06-20' });
  const sessions = await log.loadOfficialLogSessions();
  expect(sessions).toMatchObject([{ arrivalPort: 'Horta', vesselInfo: { name: 'Étoile' }, entries }]);

  // The middle entry is removed on purpose: if undoing merely appended it at the end, the
  // comparison below would fail.
  const undoDeletion = await log.removeOfficialLogEntry(id, entries[1]?.id ?? '');
  expect((await log.loadOfficialLogSessions())[0]?.entries).toHaveLength(2);
  await undoDeletion?.();
  expect(await log.loadOfficialLogSessions()).toEqual(sessions);

  if (sessions[0]) await log.deleteOfficialLogSession(sessions[0]);
  expect(await log.loadOfficialLogSessions()).toEqual([]);
  // Writing to a deleted voyage must be refused with null. The comparison after the restoration
  // also shows that the refused entry hasn't been added.
  expect(await log.appendOfficialLogEntry(id, createOfficialLogEntry(4, 48, -5))).toBeNull();
  if (sessions[0]) await log.restoreOfficialLogSession(sessions[0]);
  expect(await log.loadOfficialLogSessions()).toEqual(sessions);
});

test('a correction is stored with its local time and the replaced values', async () => {
  // Must come before the next line, because a time without a zone is parsed as local time. Only
  // Date is faked; real timers let the asynchronous database calls finish.
  vi.stubEnv('TZ', 'Pacific/Honolulu');
  vi.useFakeTimers({ now: Date.parse('2026-06-12T15:04'), toFake: ['Date'] });
  const log = await import('./officialLogStore');
  const { davivuCorrections, entryCorrections } = await import('./corrections'); // a "davivu" is a voyage
  const { DEFAULT_VESSEL_INFO: vessel } = await import('../../onboard/ship/vesselInfo');
  const id = (await log.createOfficialLogSession(vessel, 'Brset', '2026-06-12'))?.id ?? '';
  // Reads the stored state each time and throws if there is none, so a failed write isn't mistaken
  // for a wrong value.
  const readLog = async () => {
    const session = (await log.loadOfficialLogSessions())[0];
    const entry = session?.entries[0];
    if (!session || !entry) throw new Error('nothing is written');
    return { session, entry };
  };
  await log.appendOfficialLogEntry(id, { ...createOfficialLogEntry(0, 48, -5), headingTrue: 250 });
  // This entry is kept as it is now and later plays the outdated copy in the second window.
  const { session, entry } = await readLog();
  // Must not leave an earlier version behind; only two corrections are expected below.
  await log.correctOfficialLogEntry(id, entry); // nothing was changed
  await log.correctOfficialLogEntry(id, { ...entry, headingTrue: 205, notes: 'Fog' });
  vi.setSystemTime(Date.parse('2026-06-13T08:00'));
  // This correction comes from a window that still shows the entry as it was before the first correction.
  await log.correctOfficialLogEntry(id, { ...entry, headingTrue: 206, notes: 'Fog' });
  // All facts but the departure port are taken over, so the misspelt port is the only difference.
  const { vesselInfo, departureDate, arrivalPort, arrivalDate } = session;
  const facts = { vesselInfo, departureDate, arrivalPort, arrivalDate };
  await log.correctOfficialLogSession(id, { ...facts, departurePort: 'Brest' });
  await log.updateOfficialLogSession(id, { arrivalPort: 'Horta', arrivalDate: '2026-06-20' });

  const now = await readLog();
  expect(now.entry).toMatchObject({ id: entry.id, headingTrue: 206, notes: 'Fog' });
  // The second sentence names 205 and not the 250 that the outdated window showed, and it omits
  // the notes. The replaced values thus come from the stored entry, not from the copy that was
  // edited.
  expect(entryCorrections(now.entry, 'en')).toEqual([
    'Corrected 12/06/2026 15:04 UTC-10. Before: True hdg “250” · Notes / Observations —',
    'Corrected 13/06/2026 08:00 UTC-10. Before: True hdg “205”',
  ]);
  expect(now.session).toMatchObject({ departurePort: 'Brest', arrivalPort: 'Horta' });
  // Only the port is listed: filling in the arrival when the voyage is closed isn't a correction.
  expect(davivuCorrections(now.session, 'fr')).toEqual([
    'Rectifié le 13/06/2026 08:00 UTC-10. Avant\u00a0: Port de départ «\u00a0Brset\u00a0»',
  ]);
  // Puts back the real clock and time zone for the tests that follow.
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

test('planned watches are sorted by time; a new plan replaces those that have neither begun nor been corrected', async () => {
  const log = await import('./officialLogStore');
  const { DEFAULT_VESSEL_INFO: vessel } = await import('../../onboard/ship/vesselInfo');
  const id = (await log.createOfficialLogSession(vessel, 'Brest', '2026-06-12'))?.id ?? '';
  // Hours count from the start of 1970, and the notes repeat the hour so that the order can be
  // read from them.
  const watchesAt = (...hours: number[]) =>
    hours.map((hour) => ({
      ...createOfficialLogEntry(hour * HOUR_MS, 48, -5),
      notes: `${hour}`,
      isPlanned: true,
    }));
  // Leaves isPlanned absent, which marks an entry as really written.
  const writeAt = (hour: number) =>
    log.appendOfficialLogEntry(id, {
      ...createOfficialLogEntry(hour * HOUR_MS, 48, -5),
      notes: `real ${hour}`,
      sailPlan: 'reefed-2',
    });
  const read = async () => {
    const session = (await log.loadOfficialLogSessions())[0];
    if (!session) throw new Error('no voyage');
    return session;
  };
  const notes = async () => (await read()).entries.map((entry) => entry.notes);

  expect(await log.replacePlannedWatches(id, watchesAt(4, 8, 12, 16), 0)).toBe(4);
  await writeAt(5);
  // The entry of 5:00 was written last but stands between the watches of 4:00 and 8:00, because
  // planned ones are sorted in by time.
  expect(await notes()).toEqual(['4', 'real 5', '8', '12', '16']);
  // Planned watches follow it in the list, but the values for the next entry must come from what
  // really happened.
  expect(lastWritten(await read())).toMatchObject({ notes: 'real 5', sailPlan: 'reefed-2' });

  // The crew corrects the watch that was planned for 12:00: it began at 13:00.
  const twelve = (await read()).entries[3];
  // isPlanned becomes false and isn't removed: inLogOrder still sorts such an entry by its time,
  // so it moves to 13:00.
  if (twelve)
    await log.correctOfficialLogEntry(id, {
      ...twelve,
      timestamp: new Date(13 * HOUR_MS).toISOString(),
      notes: 'at 13',
      isPlanned: false,
    });
  const { entryCorrections } = await import('./corrections');
  const corrected = (await read()).entries.find((entry) => entry.notes === 'at 13');
  // The sail plan has a dash as its old value because none is shown for a planned watch.
  expect(corrected && entryCorrections(corrected, 'en')[0]).toContain('Entry “Planned” · Sail plan —');
  // The new plan is made at 9:00. Its watch at 7:00 is left out because it is in the past, and the one at 12:00 because the crew has
  // corrected that watch. The planned watches in the log are then those at 4:00, 8:00, 10:00, 13:00 (corrected) and 16:00.
  expect(await log.replacePlannedWatches(id, watchesAt(4, 7, 10, 12, 16), 9 * HOUR_MS)).toBe(5);
  // The watch at 16:00 appears once, since the new one takes the place of the old, and the real
  // entry is untouched.
  expect(await notes()).toEqual(['4', 'real 5', '8', '10', 'at 13', '16']);
});
