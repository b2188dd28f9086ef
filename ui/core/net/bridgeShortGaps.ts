import { normalizeAngle180, normalizeAngle360 } from '../../../common/angles';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { type Hourly, seriesOf } from './hourlyResponse';

/** Longest gap to interpolate: weather models have steps of up to six hours, and a longer gap could hide a gale. */
export const LONGEST_GAP_MS = 6 * HOUR_MS;

/** The series that decide whether it is safe to sail. Views show a note when some of their hours were interpolated. */
const SAFETY_SERIES = ['windspeed_10m', 'winddirection_10m', 'windgusts_10m', 'pressure_msl', 'wave_height'];

/** Interpolates short gaps in a forecast linearly. `isBridged` is true if there were any in the series that safety depends on. */
export function bridgeShortGaps(hourly: Hourly): { hourly: Hourly; isBridged: boolean } {
  const times = hourly.time.map(utcMs);
  const bridged: Hourly = { ...hourly };
  let isBridged = false;
  for (const name of Object.keys(hourly)) {
    if (name === 'time') continue;
    const values = [...seriesOf(hourly, name)];
    const isDirection = name.includes('direction');
    let last = -1; // index of the last value before the gap
    for (const [i, value] of values.entries()) {
      if (value === null) continue;
      const from = values[last] ?? value;
      const fromMs = times[last] ?? 0;
      const spanMs = (times[i] ?? 0) - fromMs;
      const isShortGap = last >= 0 && i > last + 1 && spanMs <= LONGEST_GAP_MS;
      const change = isDirection ? normalizeAngle180(value - from) : value - from;
      for (let gap = last + 1; isShortGap && gap < i; gap++) {
        const between = from + (change * ((times[gap] ?? 0) - fromMs)) / spanMs;
        values[gap] = isDirection ? normalizeAngle360(between) : between;
      }
      if (isShortGap && SAFETY_SERIES.includes(name)) isBridged = true;
      last = i;
    }
    bridged[name] = values;
  }
  return { hourly: bridged, isBridged };
}
