/*
 * Turns a snapshot of the instruments into the weather and depth of a log entry. One filter makes
 * a value null when the connection is down or its reading is old, and `recordLogEntry` then fills
 * the gaps in wind and pressure from the forecast.
 */
import type { InstrumentSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { depthPath, oldReadings } from '../../onboard/signalk/readingAge';
import { trueWind } from '../../onboard/signalk/trueWind';
import { ifKnown, msToKnots, paToHpa } from '../../onboard/signalk/units';
import type { LogEntry } from './logbook';

export type Weather = Pick<LogEntry, 'windSpeed' | 'windDir' | 'pressure' | 'windFrom' | 'pressureFrom'>;

/** Returns the weather and depth that the boat measures now. Old readings count as unknown. */
export function measuredWeather(
  data: InstrumentSnapshot | null,
  now: number,
): Weather & { depth: number | null } {
  const oldPaths = data ? oldReadings(data.seenAt, now) : {};
  // Undefined becomes null here. The `=== null` tests below and in `withForecast` would miss it.
  const currentValue = (path: string, value: number | null | undefined) =>
    data?.connected && !(path in oldPaths) ? (value ?? null) : null;
  const { wind, outsidePressure, depth } = data?.environment ?? {};
  const computedWind = trueWind(data, now);
  const speedTrue = currentValue('environment.wind.speedTrue', wind?.speedTrue);
  // The last resort for wind speed. With an apparent 10 m/s alone, about 19 kn are logged, marked
  // "apparent" and without a direction.
  const apparent = currentValue('environment.wind.speedApparent', wind?.speedApparent);
  return {
    windSpeed: computedWind?.speedKn ?? ifKnown(speedTrue ?? apparent, msToKnots),
    windDir: computedWind?.fromDeg ?? null,
    ...(!computedWind && speedTrue === null && apparent !== null && { windFrom: 'apparent' as const }),
    pressure: ifKnown(currentValue('environment.outside.pressure', outsidePressure), paToHpa),
    depth: currentValue(depthPath(data?.seenAt ?? {}), depth),
  };
}
