import { directionOf, RAD } from '../../../common/angles';
import { haversineNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { extractPolarSamples } from '../../routing/polar/learning/polarSamples';
import { type Polar, polarSpeed } from '../../routing/polar/polar';
import type { LogEntry } from '../automatic/logbook';

/** One crossing in figures. Null where nothing was logged. */
export interface CrossingStats {
  totalDistanceNm: number;
  durationHours: number;
  /** Along the logged positions. */
  avgSpeedKts: number;
  /** 0 when no speed was logged. */
  maxSpeedKts: number;
  /** Of the true wind, as measured on board. */
  avgWindSpeed: number | null;
  maxWindSpeed: number | null;
  /** Degrees that it came from. */
  predominantWindDir: number | null;
  /** Hectopascals. */
  pressureRange: { min: number; max: number } | null;
  entryCount: number;
  /** As logged; empty without entries. */
  startTime: string;
  endTime: string;
}

export interface PolarComparison {
  /** Percent of the polar's speed. */
  avgEfficiency: number;
  samplesUsed: number;
}

/** Of however many values: a year of them are more than a function takes. */
function rangeOf(values: readonly number[]): { min: number; max: number; mean: number } | null {
  if (values.length === 0) return null;
  let [min, max, sum] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY, 0];
  for (const value of values) {
    min = Math.min(min, value);
    max = Math.max(max, value);
    sum += value;
  }
  return { min, max, mean: sum / values.length };
}

/** Each direction counts once, whatever blew from there. */
function meanDirection(directions: readonly number[]): number | null {
  if (directions.length === 0) return null;
  let [east, north] = [0, 0];
  for (const direction of directions) {
    east += Math.sin(direction * RAD);
    north += Math.cos(direction * RAD);
  }
  return directionOf(east, north);
}

/** Entries in the order in which they were logged. */
export function computeCrossingStats(entries: readonly LogEntry[]): CrossingStats {
  const logged = (key: 'speedKts' | 'pressure') => entries.flatMap((entry) => entry[key] ?? []);
  const measured = entries.filter(({ windFrom }) => !windFrom);
  let totalDistanceNm = 0;
  for (const [i, { lat, lng }] of entries.entries()) {
    const before = entries[i - 1];
    if (before) totalDistanceNm += haversineNm(before.lat, before.lng, lat, lng);
  }
  const startTime = entries[0]?.timestamp ?? '';
  const endTime = entries.at(-1)?.timestamp ?? '';
  const durationHours = startTime ? (Date.parse(endTime) - Date.parse(startTime)) / HOUR_MS : 0;
  const wind = rangeOf(measured.flatMap(({ windSpeed }) => windSpeed ?? []));
  const pressure = rangeOf(logged('pressure'));
  return {
    totalDistanceNm,
    durationHours,
    avgSpeedKts: durationHours > 0 ? totalDistanceNm / durationHours : 0,
    maxSpeedKts: Math.max(0, rangeOf(logged('speedKts'))?.max ?? 0),
    avgWindSpeed: wind?.mean ?? null,
    maxWindSpeed: wind?.max ?? null,
    predominantWindDir: meanDirection(measured.flatMap(({ windDir }) => windDir ?? [])),
    pressureRange: pressure && { min: pressure.min, max: pressure.max },
    entryCount: entries.length,
    startTime,
    endTime,
  };
}

/** How fast the boat was under sail, freed from current and sea, against its polar; null where nothing can be compared. */
export function computePolarEfficiency(entries: readonly LogEntry[], polar: Polar): PolarComparison | null {
  const samples = extractPolarSamples(entries, polar).map(
    ({ twa, tws, flatSpeed }) => (100 * flatSpeed) / polarSpeed(polar, twa, tws),
  );
  const efficiency = rangeOf(samples);
  return efficiency && { avgEfficiency: efficiency.mean, samplesUsed: samples.length };
}
