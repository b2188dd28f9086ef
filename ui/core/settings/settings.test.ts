/*
 * Checks that settings are stored and removed as typed, that numbers with units are parsed, and
 * that a save announces itself by events only when it succeeded. Storage and `dispatchEvent` are
 * replaced by stubs.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { useProblems } from '../store/problems';
import { stubStorage } from '../store/storageForTests';
import { readSetting, SETTINGS_STORAGE_KEYS, typedNumber, writeSetting } from './settings';

/** Returns a list that collects the types of all dispatched events. */
function collectEvents(): string[] {
  const events: string[] = [];
  // `writeSetting` calls the global `dispatchEvent`, so the stub catches its events and nothing
  // reconnects.
  vi.stubGlobal('dispatchEvent', (event: Event) => events.push(event.type));
  return events;
}
afterEach(() => vi.unstubAllGlobals());

test('a setting is stored untrimmed, and an empty one is removed', () => {
  const storage = stubStorage();
  writeSetting('brivanta-llm-model', ' my model ');
  expect(readSetting('brivanta-llm-model', 'other')).toBe(' my model ');
  writeSetting('brivanta-llm-model', '');
  // The entry is gone, not stored as an empty text, so the fallback applies again.
  expect(storage.size).toBe(0);
  expect(readSetting('brivanta-llm-model', 'other')).toBe('other');
});

// Spaces and case don't matter: "12 l / h" becomes "12l/h" and matches "L/h". "-2" fails because
// the pattern allows no sign.
test.each([
  ['1,8', 'm', 1.8],
  ['1.8 m', 'm', 1.8],
  ['5 ft', 'm', null],
  ['12 l / h', 'L/h', 12],
  ['12 gal/h', 'L/h', null],
  ['0', 'm', null],
  ['', 'm', null],
  ['-2', 'm', null],
])('"%s" in a field for %s is %s', (text, unit, number) => expect(typedNumber(text, unit)).toBe(number));

test('saving a data source’s address or key dispatches the event that makes the program reconnect to it', () => {
  stubStorage();
  const events = collectEvents();
  // Empty texts suffice, since removing a setting dispatches its events too.
  for (const key of Object.values(SETTINGS_STORAGE_KEYS)) writeSetting(key, '');
  // One for each of five settings. The autopilot pypilot has an event of its own, too.
  expect(events).toEqual([...Array(5).fill('signalk-endpoint-change'), 'pypilot-endpoint-change']);
});

test('a setting that cannot be stored is reported, and no event is dispatched', () => {
  stubStorage({ full: true });
  const events = collectEvents();
  expect(writeSetting('brivanta-signalk-endpoint', 'http://10.0.0.2:3000')).toBe(false);
  // `writeSetting` returns before it reaches listeners and events.
  expect(events).toEqual([]);
  expect(useProblems.getState().problems).toMatchObject([{ id: 'storage' }]);
});
