import { normalizeAngle180 } from '../../../common/angles';
import { weatherAt } from '../../weather/at/weatherAt';
import { type GribFile, gribStepValidTimeMs } from '../../weather/grib/decode/gribFile';
import type { LogEntry } from './logbook';

export interface WindComparison {
  count: number;
  /** Knots by which the file is too high, on average. */
  speedBias: number;
  speedRmse: number;
  /** Degrees; null where no direction was logged. */
  dirBias: number | null;
  dirRmse: number | null;
}

const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
const rootMeanSquare = (values: readonly number[]) => Math.sqrt(mean(values.map((value) => value * value)));

/** How far a forecast file is off the wind that the boat measured; null when they have no moment and place in common. */
export function compareLogWithGrib(entries: readonly LogEntry[], file: GribFile): WindComparison | null {
  if (file.timeSteps.length === 0) return null;
  const speeds: number[] = [];
  const directions: number[] = [];
  const times = file.timeSteps.map(gribStepValidTimeMs);
  // Of a year of entries few lie within the file's days: texts of times compare as the times do.
  const first = new Date(Math.min(...times)).toISOString();
  const last = new Date(Math.max(...times)).toISOString();
  for (const { windSpeed, windDir, windFrom, lat, lng, timestamp } of entries) {
    if (windSpeed === null || windFrom || timestamp < first || timestamp > last) continue;
    const onHand = { file, areas: [], points: [], climatology: null };
    const { wind } = weatherAt(onHand, { lat, lng }, Date.parse(timestamp));
    if (!wind) continue;
    speeds.push(wind.value.speed - windSpeed);
    if (windDir !== null) directions.push(normalizeAngle180(wind.value.direction - windDir));
  }
  if (speeds.length === 0) return null;
  const hasDirections = directions.length > 0;
  return {
    count: speeds.length,
    speedBias: mean(speeds),
    speedRmse: rootMeanSquare(speeds),
    dirBias: hasDirections ? mean(directions) : null,
    dirRmse: hasDirections ? rootMeanSquare(directions) : null,
  };
}
