import * as v from 'valibot';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { type WeatherWindow, weatherWindowKey } from './weatherWindows';

/** Keys of the windows that the sailor was told of, the oldest first. */
export const notifiedWindows = storedValue<string[]>(
  transientKey('brivanta-notified-windows'),
  v.array(v.string()),
  [],
);
const MOST_KEYS = 50;

/** Start and end of the window that a key names. */
function spanOf(key: string): [number, number] {
  const startMs = utcMs(key.slice(0, 16));
  return [startMs, startMs + Number.parseInt(key.slice(17), 10) * HOUR_MS];
}

/**
 * Which windows are news: not one that overlaps another the sailor knows of. Each forecast moves them a little, so what it
 * adds to a known one is remembered with it.
 */
export function windowsToTell<Window extends WeatherWindow>(
  windows: readonly Window[],
  keys: readonly string[],
): { news: Window[]; keys: string[] } {
  const known = keys.map(spanOf);
  const good = windows.filter(({ quality }) => quality !== 'moderate');
  const overlaps = ({ startMs, endMs }: Window) =>
    known.some(([from, to]) => startMs < to && endMs + HOUR_MS > from);
  const isCovered = ({ startMs, endMs }: Window) =>
    known.some(([from, to]) => startMs >= from && endMs + HOUR_MS <= to);
  const added = good.filter((window) => !isCovered(window)).map(weatherWindowKey);
  return { news: good.filter((window) => !overlaps(window)), keys: [...keys, ...added].slice(-MOST_KEYS) };
}
