import { useSyncExternalStore } from 'react';
import * as v from 'valibot';
import { service } from '../net/services';
import { storedText } from '../store/storedValue';

/** Storage keys of settings. Features can define others in their `feature.tsx`. A key that ends in "-api-key" holds a secret. */
export const SETTINGS_STORAGE_KEYS = {
  llmEndpoint: 'brivanta-llm-endpoint',
  llmModel: 'brivanta-llm-model',
  signalKEndpoint: 'brivanta-signalk-endpoint',
  aisEndpoint: 'brivanta-ais-endpoint',
  aisStreamApiKey: 'brivanta-aisstream-api-key',
  nmeaBridge: 'brivanta-nmea-bridge-url',
  fuelLph: 'brivanta-fuel-lph',
  keelDepth: 'brivanta-keel-depth',
  /** British hydrographic office. */
  ukhoApiKey: 'brivanta-ukho-api-key',
  /** Queries to OpenStreetMap. */
  overpassEndpoint: 'brivanta-overpass-endpoint',
  /** OpenWeatherMap. */
  owmApiKey: 'brivanta-owm-api-key',
  windyApiKey: 'brivanta-windy-api-key',
  worldTidesApiKey: 'brivanta-worldtides-api-key',
  /** French hydrographic office. */
  shomApiKey: 'brivanta-shom-api-key',
  /** Web search. Exa is used in its place if it has a key. */
  searxngEndpoint: 'brivanta-searxng-endpoint',
  exaApiKey: 'brivanta-exa-api-key',
  pypilotEndpoint: 'brivanta-pypilot-endpoint',
} as const;

export type Setting = keyof typeof SETTINGS_STORAGE_KEYS;
const SETTINGS = Object.keys(SETTINGS_STORAGE_KEYS) as Setting[];
export type SettingStorageKey = (typeof SETTINGS_STORAGE_KEYS)[Setting];

/** What a reset puts into the fields of the settings panel. It is stored only when the user saves. */
export const SETTINGS_DEFAULTS: Readonly<Record<Setting, string>> = {
  llmEndpoint: '',
  llmModel: 'qwen3.5-9b',
  signalKEndpoint: '',
  aisEndpoint: '',
  aisStreamApiKey: '',
  nmeaBridge: 'http://127.0.0.1:3001',
  fuelLph: '',
  keelDepth: '',
  ukhoApiKey: '',
  get overpassEndpoint() {
    return service('overpass').url;
  },
  owmApiKey: '',
  windyApiKey: '',
  worldTidesApiKey: '',
  shomApiKey: '',
  get searxngEndpoint() {
    return service('searxng').url;
  },
  exaApiKey: '',
  pypilotEndpoint: '',
};

/** The default of a setting, by its storage key; empty if it has none. */
export function defaultOf(key: string): string {
  const setting = SETTINGS.find((name) => SETTINGS_STORAGE_KEYS[name] === key);
  return setting ? SETTINGS_DEFAULTS[setting] : '';
}

/** Events that a change of these settings dispatches on the window. The boat's data sources listen for them and reconnect. */
const changeEvents: Readonly<Record<string, readonly string[]>> = {
  'brivanta-signalk-endpoint': ['signalk-endpoint-change'],
  'brivanta-ais-endpoint': ['signalk-endpoint-change'],
  'brivanta-aisstream-api-key': ['signalk-endpoint-change'],
  'brivanta-nmea-bridge-url': ['signalk-endpoint-change'],
  'brivanta-pypilot-endpoint': ['signalk-endpoint-change', 'pypilot-endpoint-change'],
};

const stored = (key: string, fallback = '') => storedText(key, v.pipe(v.string(), v.nonEmpty()), fallback);

/** The stored text, untrimmed. */
export function readSetting(key: string, fallback: string): string {
  return stored(key, fallback).read();
}

/**
 * Parses a number from 0 up that may have a decimal comma and its unit: "1,8 m". Null for everything else, above all for a number in
 * another unit: "5 ft".
 */
export function numberInUnit(text: string, unit: string): number | null {
  const [, digits, writtenUnit = ''] = /^(\d+(?:[.,]\d*)?|[.,]\d+)(.*)$/.exec(text.replace(/\s/g, '')) ?? [];
  const isOwnUnit = writtenUnit === '' || writtenUnit.toLowerCase() === unit.toLowerCase();
  return digits && isOwnUnit ? Number(digits.replace(',', '.')) : null;
}

/** Like `numberInUnit`, but also null for 0. */
export const typedNumber = (text: string, unit: string): number | null => numberInUnit(text, unit) || null;

const listeners = new Set<() => void>();

function subscribe(listener: () => void) {
  listeners.add(listener);
  window.addEventListener('storage', listener); // another window
  return () => {
    listeners.delete(listener);
    window.removeEventListener('storage', listener);
  };
}

/** The current value of a setting, for a view. Redraws it when the setting is saved, in another window too. */
export const useSetting = (key: string, fallback = ''): string =>
  useSyncExternalStore(subscribe, () => readSetting(key, fallback));

/** Stores a setting; an empty text removes it. If it can't be stored, notifies the user and returns false. */
export function writeSetting(key: string, value: string): boolean {
  if (value === '') stored(key).remove();
  else if (!stored(key).write(value)) return false;
  for (const listener of listeners) listener();
  for (const event of changeEvents[key] ?? []) dispatchEvent(new Event(event));
  return true;
}
