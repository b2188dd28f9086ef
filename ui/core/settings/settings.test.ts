import { afterEach, expect, test, vi } from 'vitest';
import { useProblems } from '../store/problems';
import { stubStorage } from '../store/storageForTests';
import { readSetting, SETTINGS_STORAGE_KEYS, typedNumber, writeSetting } from './settings';

function listen(): string[] {
  const events: string[] = [];
  vi.stubGlobal('dispatchEvent', (event: Event) => events.push(event.type));
  return events;
}
afterEach(() => vi.unstubAllGlobals());

test('a setting is kept as typed, and an empty one gives way to the fallback of its reader', () => {
  const kept = stubStorage();
  writeSetting('brivanta-llm-model', ' my model ');
  expect(readSetting('brivanta-llm-model', 'other')).toBe(' my model ');
  writeSetting('brivanta-llm-model', '');
  expect(kept.size).toBe(0);
  expect(readSetting('brivanta-llm-model', 'other')).toBe('other');
});

test.each([
  ['1,8', 1.8],
  ['1.8 m', 1.8],
  ['', null],
  ['-2', null],
])('the number in "%s" is %s', (text, number) => expect(typedNumber(text)).toBe(number));

test('saving all settings lets what lives on board connect anew', () => {
  stubStorage();
  const events = listen();
  for (const key of Object.values(SETTINGS_STORAGE_KEYS)) writeSetting(key, '');
  expect(events).toEqual([...Array(5).fill('signalk-endpoint-change'), 'pypilot-endpoint-change']);
});

test('a setting that the store refuses is told, and nobody connects to it', () => {
  stubStorage({ full: true });
  const events = listen();
  expect(writeSetting('brivanta-signalk-endpoint', 'http://10.0.0.2:3000')).toBe(false);
  expect(events).toEqual([]);
  expect(useProblems.getState().problems).toMatchObject([{ id: 'storage' }]);
});
