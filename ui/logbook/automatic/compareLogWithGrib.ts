import { normalizeAngle180 } from '../../../common/angles';
import { weatherAt } from '../../weather/at/weatherAt';
import { type GribFile, gribStepValidTimeMs } from '../../weather/grib/decode/gribFile';
import type { LogEntry } from './logbook';

/** The errors of a forecast's wind, as compared with the wind measured on board. */
export interface WindComparison {
  count: number;
  /** Mean error of the forecast in knots; positive if it is too high. */
  speedBias: number;
  speedRmse: number;
  /** In degrees; null if no direction was logged. */
  dirBias: number | null;
  dirRmse: number | null;
}

const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
const rootMeanSquare = (values: readonly number[]) => Math.sqrt(mean(values.map((value) => value * value)));

/** Compares a forecast file with the wind measured on board. Null if they have no time and place in common. */
export function compareLogWithGrib(entries: readonly LogEntry[], file: GribFile): WindComparison | null {
  if (file.timeSteps.length === 0) return null;
  const speedErrors: number[] = [];
  const directionErrors: number[] = [];
  const times = file.timeSteps.map(gribStepValidTimeMs);
  // Skips most of a year's entries without parsing their dates: ISO 8601 texts sort by time.
  const firstTime = new Date(Math.min(...times)).toISOString();
  const lastTime = new Date(Math.max(...times)).toISOString();
  for (const { windSpeed, windDir, windFrom, lat, lng, timestamp } of entries) {
    // `windFrom` is set if the entry has another wind than the measured true one.
    if (windSpeed === null || windFrom || timestamp < firstTime || timestamp > lastTime) continue;
    const loadedWeather = { file, areas: [], points: [] };
    const { wind } = weatherAt(loadedWeather, { lat, lng }, Date.parse(timestamp));
    if (!wind) continue;
    speedErrors.push(wind.value.speed - windSpeed);
    if (windDir !== null) directionErrors.push(normalizeAngle180(wind.value.direction - windDir));
  }
  if (speedErrors.length === 0) return null;
  const hasDirections = directionErrors.length > 0;
  return {
    count: speedErrors.length,
    speedBias: mean(speedErrors),
    speedRmse: rootMeanSquare(speedErrors),
    dirBias: hasDirections ? mean(directionErrors) : null,
    dirRmse: hasDirections ? rootMeanSquare(directionErrors) : null,
  };
}
