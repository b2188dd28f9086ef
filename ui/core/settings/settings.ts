import * as v from 'valibot';
import { service } from '../net/services';
import { storedText } from '../store/storedValue';

/** Where each setting is kept. Whoever needs one reads it again each time, with a fallback of their own. */
export const SETTINGS_STORAGE_KEYS = {
  llmEndpoint: 'brivanta-llm-endpoint',
  llmModel: 'brivanta-llm-model',
  signalKEndpoint: 'brivanta-signalk-endpoint',
  aisEndpoint: 'brivanta-ais-endpoint',
  aisStreamApiKey: 'brivanta-aisstream-api-key',
  nmeaBridge: 'brivanta-nmea-bridge-url',
  fuelLph: 'brivanta-fuel-lph',
  keelDepth: 'brivanta-keel-depth',
  ukhoApiKey: 'brivanta-ukho-api-key',
  overpassEndpoint: 'brivanta-overpass-endpoint',
  owmApiKey: 'brivanta-owm-api-key',
  windyApiKey: 'brivanta-windy-api-key',
  worldTidesApiKey: 'brivanta-worldtides-api-key',
  shomApiKey: 'brivanta-shom-api-key',
  searxngEndpoint: 'brivanta-searxng-endpoint',
  exaApiKey: 'brivanta-exa-api-key',
  pypilotEndpoint: 'brivanta-pypilot-endpoint',
} as const;

export type Setting = keyof typeof SETTINGS_STORAGE_KEYS;
export type SettingStorageKey = (typeof SETTINGS_STORAGE_KEYS)[Setting];

/** What a reset puts into the panel; stored only when the sailor saves it. */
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

/** What lives on board listens to these events and connects anew. */
const changeEvents: Partial<Record<SettingStorageKey, readonly string[]>> = {
  'brivanta-signalk-endpoint': ['signalk-endpoint-change'],
  'brivanta-ais-endpoint': ['signalk-endpoint-change'],
  'brivanta-aisstream-api-key': ['signalk-endpoint-change'],
  'brivanta-nmea-bridge-url': ['signalk-endpoint-change'],
  'brivanta-pypilot-endpoint': ['signalk-endpoint-change', 'pypilot-endpoint-change'],
};

const stored = (key: SettingStorageKey, fallback = '') =>
  storedText(key, v.pipe(v.string(), v.nonEmpty()), fallback);

/** The text as it was typed. */
export function readSetting(key: SettingStorageKey, fallback: string): string {
  return stored(key, fallback).read();
}

/** An empty text removes the setting. False when the store refused; the sailor has then been told. */
export function writeSetting(key: SettingStorageKey, value: string): boolean {
  if (value === '') stored(key).remove();
  else if (!stored(key).write(value)) return false;
  for (const event of changeEvents[key] ?? []) dispatchEvent(new Event(event));
  return true;
}
