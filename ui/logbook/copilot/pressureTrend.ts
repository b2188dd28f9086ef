import { HOUR_MS } from '../../../common/utcTime';

export interface PressureReading {
  at: number;
  hpa: number;
}

export interface PressureTrend {
  hpa: number;
  /** Hectopascals an hour, over the last hour. */
  ratePerHour: number;
  /** The deepest fall within three hours; 0 without one. */
  fall: number;
  /** Null until readings go back that far. */
  threeHourChange: number | null;
  readings: number;
  spanMs: number;
}

const SILENT_MS = 15 * 60_000;
const NEARLY_THREE_HOURS_MS = 2.75 * HOUR_MS;

/**
 * Of one reading for every few minutes, the oldest first; null until they span an hour: a barometer that tells whole
 * hectopascals steps by one of them. Two readings in a row must agree, so that no single false one counts.
 */
export function pressureTrend(readings: readonly PressureReading[], now: number): PressureTrend | null {
  const last = readings.at(-1);
  if (!last || Math.abs(now - last.at) > SILENT_MS) return null;
  const newest = Math.max(...readings.slice(-2).map(({ hpa }) => hpa));
  const changes = readings.flatMap(({ at, hpa }, i) => {
    const before = Math.min(hpa, readings[i + 1]?.hpa ?? hpa);
    const spanMs = last.at - at;
    return spanMs >= HOUR_MS ? [{ change: newest - before, spanMs }] : [];
  });
  const [longest, hour] = [changes[0], changes.at(-1)];
  if (!longest || !hour) return null;
  // From 1012.6 to 1012.4 such a barometer falls by one: only what it shows beyond that is sure.
  const step = readings.every(({ hpa }) => Number.isInteger(hpa)) ? 1 : 0;
  const sure = Math.sign(hour.change) * Math.max(0, Math.abs(hour.change) - step);
  return {
    hpa: last.hpa,
    ratePerHour: (sure * HOUR_MS) / hour.spanMs,
    fall: Math.min(0, ...changes.map(({ change }) => change)),
    threeHourChange: longest.spanMs >= NEARLY_THREE_HOURS_MS ? longest.change : null,
    readings: readings.length,
    spanMs: longest.spanMs,
  };
}
