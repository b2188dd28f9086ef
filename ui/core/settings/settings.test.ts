import { afterEach, expect, test, vi } from 'vitest';
import { useProblems } from '../store/problems';
import { readSetting, SETTINGS_STORAGE_KEYS, writeSetting } from './settings';

/** The page's store and window, as far as settings use them. */
function page({ full = false } = {}) {
  const kept = new Map<string, string>();
  const events: string[] = [];
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    removeItem: (key: string) => kept.delete(key),
    setItem(key: string, text: string) {
      if (full) throw new Error('QuotaExceededError');
      kept.set(key, text);
    },
  });
  vi.stubGlobal('dispatchEvent', (event: Event) => events.push(event.type));
  return { kept, events };
}
afterEach(() => vi.unstubAllGlobals());

test('a setting is kept as typed, and an empty one gives way to the fallback of its reader', () => {
  const { kept } = page();
  writeSetting('brivanta-llm-model', ' my model ');
  expect(readSetting('brivanta-llm-model', 'other')).toBe(' my model ');
  writeSetting('brivanta-llm-model', '');
  expect(kept.size).toBe(0);
  expect(readSetting('brivanta-llm-model', 'other')).toBe('other');
});

test('saving all settings lets what lives on board connect anew', () => {
  const { events } = page();
  for (const key of Object.values(SETTINGS_STORAGE_KEYS)) writeSetting(key, '');
  expect(events).toEqual([...Array(5).fill('signalk-endpoint-change'), 'pypilot-endpoint-change']);
});

test('a setting that the store refuses is told, and nobody connects to it', () => {
  const { events } = page({ full: true });
  expect(writeSetting('brivanta-signalk-endpoint', 'http://10.0.0.2:3000')).toBe(false);
  expect(events).toEqual([]);
  expect(useProblems.getState().problems).toMatchObject([{ values: { key: 'brivanta-signalk-endpoint' } }]);
});
