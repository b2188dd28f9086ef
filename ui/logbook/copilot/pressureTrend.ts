import { HOUR_MS } from '../../../common/utcTime';
import { ofOneBarometer, type PressureSample } from '../../onboard/instruments/scales';
import { paToHpa } from '../../onboard/signalk/units';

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

const BAROMETER_MS = 3 * HOUR_MS;
/** More than that between two readings of one barometer is another barometer. */
const JUMP_HPA = 1.5;
const JUMP_HPA_PER_HOUR = 2;

/** What one barometer has shown, also before the program's last start. */
export function barometerSince(
  logged: readonly PressureReading[],
  measured: readonly PressureSample[],
  now: number,
): PressureReading[] {
  const kept = ofOneBarometer(measured).map(({ at, pascal }) => ({ at, hpa: paToHpa(pascal) }));
  const [first] = kept;
  const before = logged.filter(({ at }) => at < (first?.at ?? now));
  const last = before.at(-1);
  const hours = first && last ? (first.at - last.at) / HOUR_MS : 0;
  const jump = first && last ? Math.abs(first.hpa - last.hpa) : 0;
  const isSame = kept.length === measured.length && jump <= JUMP_HPA + JUMP_HPA_PER_HOUR * hours;
  return [...(isSame ? before : []), ...kept].filter(({ at }) => Math.abs(now - at) <= BAROMETER_MS);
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
