import { directionOf, RAD } from '../../../common/angles';
import { haversineNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { extractPolarSamples } from '../../routing/polar/learning/polarSamples';
import { type Polar, polarSpeed } from '../../routing/polar/polar';
import type { LogEntry } from '../automatic/logbook';

/** The figures of a crossing. Null means that nothing was logged. */
export interface CrossingStats {
  totalDistanceNm: number;
  durationHours: number;
  /** Distance between the logged positions, divided by the duration. */
  avgSpeedKts: number;
  /** 0 if no speed was logged. */
  maxSpeedKts: number;
  /** True wind, as measured on board. */
  avgWindSpeed: number | null;
  maxWindSpeed: number | null;
  /** The mean direction that the wind came from, in degrees. */
  predominantWindDir: number | null;
  /** Hectopascals. */
  pressureRange: { min: number; max: number } | null;
  entryCount: number;
  /** ISO 8601; empty without entries. */
  startTime: string;
  endTime: string;
}

/** The boat's speed under sail, compared with that of its polar. */
export interface PolarComparison {
  /** Percent of the polar's speed. */
  avgEfficiency: number;
  samplesUsed: number;
}

/** Returns minimum, maximum and mean. `Math.max(...values)` would fail on a year of values, too many for arguments. */
function rangeOf(values: readonly number[]): { min: number; max: number; mean: number } | null {
  if (values.length === 0) return null;
  let min = Number.POSITIVE_INFINITY;
  let max = Number.NEGATIVE_INFINITY;
  let sum = 0;
  for (const value of values) {
    min = Math.min(min, value);
    max = Math.max(max, value);
    sum += value;
  }
  return { min, max, mean: sum / values.length };
}

/** Returns the mean direction, not weighted by wind speed. */
function meanDirection(directions: readonly number[]): number | null {
  if (directions.length === 0) return null;
  let east = 0;
  let north = 0;
  for (const direction of directions) {
    east += Math.sin(direction * RAD);
    north += Math.cos(direction * RAD);
  }
  return directionOf(east, north);
}

/** Computes the figures of a crossing. `entries` must be sorted by time. */
export function computeCrossingStats(entries: readonly LogEntry[]): CrossingStats {
  const loggedValues = (key: 'speedKts' | 'pressure') => entries.flatMap((entry) => entry[key] ?? []);
  const measuredWind = entries.filter(({ windFrom }) => !windFrom);
  let totalDistanceNm = 0;
  for (const [i, { lat, lng }] of entries.entries()) {
    const previous = entries[i - 1];
    if (previous) totalDistanceNm += haversineNm(previous.lat, previous.lng, lat, lng);
  }
  const startTime = entries[0]?.timestamp ?? '';
  const endTime = entries.at(-1)?.timestamp ?? '';
  const durationHours = startTime ? (Date.parse(endTime) - Date.parse(startTime)) / HOUR_MS : 0;
  const wind = rangeOf(measuredWind.flatMap(({ windSpeed }) => windSpeed ?? []));
  const pressure = rangeOf(loggedValues('pressure'));
  return {
    totalDistanceNm,
    durationHours,
    avgSpeedKts: durationHours > 0 ? totalDistanceNm / durationHours : 0,
    maxSpeedKts: Math.max(0, rangeOf(loggedValues('speedKts'))?.max ?? 0),
    avgWindSpeed: wind?.mean ?? null,
    maxWindSpeed: wind?.max ?? null,
    predominantWindDir: meanDirection(measuredWind.flatMap(({ windDir }) => windDir ?? [])),
    pressureRange: pressure && { min: pressure.min, max: pressure.max },
    entryCount: entries.length,
    startTime,
    endTime,
  };
}

/** Compares the boat's speed under sail, corrected for current and waves, with its polar. Null without usable entries. */
export function computePolarEfficiency(entries: readonly LogEntry[], polar: Polar): PolarComparison | null {
  const samples = extractPolarSamples(entries, polar).map(
    ({ twa, tws, flatSpeed }) => (100 * flatSpeed) / polarSpeed(polar, twa, tws),
  );
  const efficiency = rangeOf(samples);
  return efficiency && { avgEfficiency: efficiency.mean, samplesUsed: samples.length };
}
