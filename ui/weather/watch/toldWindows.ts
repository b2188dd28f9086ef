import * as v from 'valibot';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { storedValue, whatPasses } from '../../core/store/storedValue';
import { type WeatherWindow, weatherWindowKey } from './weatherWindows';

/** Keys of the windows that the sailor was told of, the oldest first. */
export const notifiedWindows = storedValue<string[]>(
  whatPasses('brivanta-notified-windows'),
  v.array(v.string()),
  [],
);
const MOST_KEYS = 50;

/** Start and end of the window that a key names. */
function spanOf(key: string): [number, number] {
  const startMs = utcMs(key.slice(0, 16));
  return [startMs, startMs + Number.parseInt(key.slice(17), 10) * HOUR_MS];
}

/** Which windows are news: not one that overlaps another the sailor knows of, since each forecast moves them a little. */
export function windowsToTell<Window extends WeatherWindow>(
  windows: readonly Window[],
  keys: readonly string[],
): { news: Window[]; keys: string[] } {
  const good = windows.filter(({ quality }) => quality !== 'moderate');
  const isKnown = ({ startMs, endMs }: Window) =>
    keys.map(spanOf).some(([from, to]) => startMs < to && endMs + HOUR_MS > from);
  const all = new Set([...keys, ...good.map(weatherWindowKey)]);
  return { news: good.filter((window) => !isKnown(window)), keys: [...all].slice(-MOST_KEYS) };
}
