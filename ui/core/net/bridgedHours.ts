import { normalizeAngle180, normalizeAngle360 } from '../../../common/angles';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { type Hourly, seriesOf } from './hourlyAnswer';

/** The models behind the hourly forecast have steps of up to six hours; in a longer gap a gale could hide. */
export const LONGEST_GAP_MS = 6 * HOUR_MS;

/** Where hours of these are missing, whoever judges says so. */
const JUDGED = ['windspeed_10m', 'winddirection_10m', 'windgusts_10m', 'pressure_msl', 'wave_height'];

/** A forecast in which short gaps are filled from the hours around them, and whether that matters to who judges by it. */
export function bridgeShortGaps(hourly: Hourly): { hourly: Hourly; isBridged: boolean } {
  const times = hourly.time.map(utcMs);
  const bridged: Hourly = { ...hourly };
  let isBridged = false;
  for (const name of Object.keys(hourly)) {
    if (name === 'time') continue;
    const values = [...seriesOf(hourly, name)];
    const isDirection = name.includes('direction');
    let before = -1;
    for (const [i, value] of values.entries()) {
      if (value === null) continue;
      const from = values[before] ?? value;
      const [fromMs, spanMs] = [times[before] ?? 0, (times[i] ?? 0) - (times[before] ?? 0)];
      const isGap = before >= 0 && i > before + 1 && spanMs <= LONGEST_GAP_MS;
      const change = isDirection ? normalizeAngle180(value - from) : value - from;
      for (let gap = before + 1; isGap && gap < i; gap++) {
        const between = from + (change * ((times[gap] ?? 0) - fromMs)) / spanMs;
        values[gap] = isDirection ? normalizeAngle360(between) : between;
      }
      if (isGap && JUDGED.includes(name)) isBridged = true;
      before = i;
    }
    bridged[name] = values;
  }
  return { hourly: bridged, isBridged };
}
