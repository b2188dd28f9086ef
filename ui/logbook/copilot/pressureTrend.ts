import { HOUR_MS } from '../../../common/utcTime';
import { ofOneBarometer, type PressureSample } from '../../onboard/instruments/scales';
import { paToHpa } from '../../onboard/signalk/units';

/** A barometer reading, with its time in milliseconds. */
export interface PressureReading {
  at: number;
  hpa: number;
}

export interface MeasuredTrend {
  /** The newest reading. */
  hpa: number;
  /** Change over the last hour, in hPa per hour. */
  ratePerHour: number;
  /** The largest fall from an earlier reading to the newest one, as a negative number; 0 if there was none. */
  fall: number;
  /** Null until the readings span nearly three hours. */
  threeHourChange: number | null;
  readings: number;
  spanMs: number;
}

const HISTORY_MS = 3 * HOUR_MS;
/** A larger jump between two readings means that they come from different barometers. */
const JUMP_HPA = 1.5;
/** Added to `JUMP_HPA` for each hour between the two readings. */
const JUMP_HPA_PER_HOUR = 2;

/**
 * Returns the readings of the current barometer, including those logged before a restart if they seem to be from the same
 * barometer.
 */
export function currentBarometerReadings(
  logged: readonly PressureReading[],
  measured: readonly PressureSample[],
  now: number,
): PressureReading[] {
  const currentReadings = ofOneBarometer(measured).map(({ timeMs: at, pascal }) => ({
    at,
    hpa: paToHpa(pascal),
  }));
  const first = currentReadings[0];
  const earlierReadings = logged.filter(({ at }) => at < (first?.at ?? now));
  const last = earlierReadings.at(-1);
  const hours = first && last ? (first.at - last.at) / HOUR_MS : 0;
  const jump = first && last ? Math.abs(first.hpa - last.hpa) : 0;
  const isSame = currentReadings.length === measured.length && jump <= JUMP_HPA + JUMP_HPA_PER_HOUR * hours;
  return [...(isSame ? earlierReadings : []), ...currentReadings].filter(
    ({ at }) => Math.abs(now - at) <= HISTORY_MS,
  );
}

const MAX_AGE_MS = 15 * 60_000;
const NEARLY_THREE_HOURS_MS = 2.75 * HOUR_MS;

/**
 * Computes the trend from readings every few minutes, oldest first. Null until they span an hour, and if the last one is
 * old. A fall counts only if two readings in a row show it, so that a single false reading has no effect.
 */
export function pressureTrend(readings: readonly PressureReading[], now: number): MeasuredTrend | null {
  const last = readings.at(-1);
  if (!last || Math.abs(now - last.at) > MAX_AGE_MS) return null;
  const newest = Math.max(...readings.slice(-2).map(({ hpa }) => hpa));
  const changes = readings.flatMap(({ at, hpa }, i) => {
    const pressureBefore = Math.min(hpa, readings[i + 1]?.hpa ?? hpa);
    const spanMs = last.at - at;
    return spanMs >= HOUR_MS ? [{ change: newest - pressureBefore, spanMs }] : [];
  });
  const longest = changes[0];
  const lastHour = changes.at(-1);
  if (!longest || !lastHour) return null;
  // A barometer that shows whole hPa drops by one between 1012.6 and 1012.4. Only the change beyond that is certain.
  const stepHpa = readings.every(({ hpa }) => Number.isInteger(hpa)) ? 1 : 0;
  const certainChange = Math.sign(lastHour.change) * Math.max(0, Math.abs(lastHour.change) - stepHpa);
  return {
    hpa: last.hpa,
    ratePerHour: (certainChange * HOUR_MS) / lastHour.spanMs,
    fall: Math.min(0, ...changes.map(({ change }) => change)),
    threeHourChange: longest.spanMs >= NEARLY_THREE_HOURS_MS ? longest.change : null,
    readings: readings.length,
    spanMs: longest.spanMs,
  };
}
