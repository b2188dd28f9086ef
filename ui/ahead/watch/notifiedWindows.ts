import * as v from 'valibot';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { type WeatherWindow, weatherWindowKey } from './findWeatherWindows';

/** Stored keys of the weather windows that the sailor was notified of, the oldest first. */
export const notifiedWindows = storedValue<string[]>(
  transientKey('brivanta-notified-windows'),
  v.array(v.string()),
  [],
);
const MAX_KEYS = 50;

/** Parses the start and end of a window from its key, which `weatherWindowKey` makes. */
function spanOf(key: string): [number, number] {
  const startMs = utcMs(key.slice(0, 16));
  return [startMs, startMs + Number.parseInt(key.slice(17), 10) * HOUR_MS];
}

/**
 * Selects the windows to notify the sailor of, and returns the keys to remember. Each forecast shifts a window a
 * little. So a window that overlaps a remembered one isn't notified again. If it extends beyond that one, its key is
 * remembered too, to recognise it after the next shift.
 */
export function windowsToNotify<Window extends WeatherWindow>(
  windows: readonly Window[],
  keys: readonly string[],
): { news: Window[]; keys: string[] } {
  const knownSpans = keys.map(spanOf);
  const good = windows.filter(({ quality }) => quality !== 'moderate');
  // A window's `endMs` is the beginning of its last hour.
  const overlapsKnown = ({ startMs, endMs }: Window) =>
    knownSpans.some(([from, to]) => startMs < to && endMs + HOUR_MS > from);
  const isWithinKnown = ({ startMs, endMs }: Window) =>
    knownSpans.some(([from, to]) => startMs >= from && endMs + HOUR_MS <= to);
  const newKeys = good.filter((window) => !isWithinKnown(window)).map(weatherWindowKey);
  return {
    news: good.filter((window) => !overlapsKnown(window)),
    keys: [...keys, ...newKeys].slice(-MAX_KEYS),
  };
}
