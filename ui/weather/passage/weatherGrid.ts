import { type Box, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';

/** Knots, and degrees the wind comes from. */
export interface Wind {
  speed: number;
  direction: number;
  /** Null when nobody tells. */
  gust: number | null;
}

/** The whole sea, and its parts where the source tells them: metres, degrees from, seconds. */
export interface WaveState {
  height: number;
  direction?: number;
  period?: number;
  peakPeriod?: number;
  windWaveHeight?: number;
  windWaveDirection?: number;
  windWavePeriod?: number;
  swellHeight?: number;
  swellDirection?: number;
  swellPeriod?: number;
  swellPeakPeriod?: number;
  swell2Height?: number;
  swell2Direction?: number;
  swell2Period?: number;
}

/** Knots, and degrees the water flows towards. */
export interface Current {
  velocity: number;
  direction: number;
}

const WAVE_PARTS = {
  direction: 'waveDirection',
  period: 'wavePeriod',
  peakPeriod: 'peakPeriod',
  windWaveHeight: 'windWaveHeight',
  windWaveDirection: 'windWaveDirection',
  windWavePeriod: 'windWavePeriod',
  swellHeight: 'swellHeight',
  swellDirection: 'swellDirection',
  swellPeriod: 'swellPeriod',
  swellPeakPeriod: 'swellPeakPeriod',
  swell2Height: 'swell2Height',
  swell2Direction: 'swell2Direction',
  swell2Period: 'swell2Period',
} as const satisfies Record<Exclude<keyof WaveState, 'height'>, string>;

export type WeatherField =
  | 'windSpeed'
  | 'windDirection'
  | 'windGust'
  | 'waveHeight'
  | (typeof WAVE_PARTS)[keyof typeof WAVE_PARTS]
  | 'currentVelocity'
  | 'currentDirection'
  /** Metres above mean sea level. */
  | 'seaLevel'
  /** Hectopascals at sea level. */
  | 'pressure'
  /** Per cent of the sky. */
  | 'cloudCover'
  /** Millimetres in an hour. */
  | 'rain'
  /** Degrees Celsius of the air. */
  | 'temperature'
  /** Metres. */
  | 'visibility'
  /** The energy that feeds thunderstorms, in joules per kilogram of air. */
  | 'cape';

export const isDirection = (field: WeatherField) => field.endsWith('Direction');

/**
 * The plain part of a weather grid, which can be sent to a worker. Nodes stand in rows from south to north and in each
 * row from west to east. NaN is unknown; ashore stands the weather off the coast (`completeSeries`).
 */
export interface WeatherGridSummary {
  /** From the first to the last node. Where it crosses 180 degrees, `east` runs above 180. */
  bounds: Box;
  latStep: number;
  lngStep: number;
  rows: number;
  columns: number;
  /** Epoch milliseconds, rising. */
  times: Float64Array;
  /** For each time all nodes. */
  series: Partial<Record<WeatherField, Float32Array>>;
  /** The period for which the wind is known. The made-up weather of the climate has none: it begins again. */
  timeRange?: { startMs: number; endMs: number };
  /** When the sea is known for a shorter time, its end. */
  seaEndMs?: number;
  /** Its forecast lacked single hours, which are taken from those around them. */
  isBridged?: boolean;
  /** Currents from elsewhere, with places and hours of their own. Where they are unknown those of the series serve. */
  currents?: WeatherGridSummary;
}

/**
 * Weather between the nodes and hours around any place and time. Null is unknown: outside the grid, before its first
 * hour, after its last one, in a gap.
 */
export interface WeatherLookUps {
  getWindAt(lat: number, lng: number, timeMs: number): Wind | null;
  getWavesAt(lat: number, lng: number, timeMs: number): WaveState | null;
  getCurrentAt(lat: number, lng: number, timeMs: number): Current | null;
  /** Hectopascals at sea level. */
  getPressureAt(lat: number, lng: number, timeMs: number): number | null;
}

export interface WeatherGrid extends WeatherGridSummary, WeatherLookUps {
  /** A field that has no direction. */
  getAmountAt(field: WeatherField, lat: number, lng: number, timeMs: number): number | null;
}

/** Forecasts by mail often come with one step a day. What lies between steps farther apart is unknown. */
export const LONGEST_STEP_MS = 24 * HOUR_MS;

const between = (a: number, b: number, fraction: number) => a + (b - a) * fraction;

/** A direction between two along the shorter arc. Rounding is several times faster here than a remainder. */
export function turned(a: number, b: number, fraction: number): number {
  const turn = b - a - 360 * Math.round((b - a) / 360);
  const direction = a + turn * fraction;
  return direction - 360 * Math.floor(direction / 360);
}

/** Rounding must not carry a place on a node or on the edge beyond it. */
const inSteps = (degrees: number, step: number) => Math.round((degrees / step) * 1e6) / 1e6;

/** The grid with its look-ups. */
export function weatherGridFromSummary(summary: WeatherGridSummary): WeatherGrid {
  const { bounds, latStep, lngStep, rows, columns, times, series, timeRange } = summary;
  const nodes = rows * columns;
  const middle = (bounds.west + bounds.east) / 2;
  const [first, last] = [times[0] ?? Number.NaN, times.at(-1) ?? Number.NaN];

  // Where the look-ups stand, which are asked a million times: the four nodes and two hours around a place and time,
  // and how far it lies between them. Wind, sea and current of one place are asked one after the other.
  let [atLat, atLng, atTime, isInside] = [Number.NaN, Number.NaN, Number.NaN, false];
  let [southWest, southEast, northWest, northEast] = [0, 0, 0, 0];
  let [north, east, before, after, elapsed] = [0, 0, 0, 0, 0];

  function goTo(lat: number, lng: number, timeMs: number): boolean {
    if (lat === atLat && lng === atLng && timeMs === atTime) return isInside;
    [atLat, atLng, atTime, isInside] = [lat, lng, timeMs, false];
    const y = inSteps(lat - bounds.south, latStep);
    const x = inSteps(unwrapLongitude(lng, middle) - bounds.west, lngStep);
    const time = timeRange || timeMs < first ? timeMs : first + ((timeMs - first) % (last - first));
    if (!(y >= 0 && y <= rows - 1 && x >= 0 && x <= columns - 1 && time >= first && time <= last))
      return false;

    const [row, column] = [Math.floor(y), Math.floor(x)];
    [north, east] = [y - row, x - column];
    // On a node or an hour itself, the next one doesn't matter, and may be unknown.
    const [up, right] = [north > 0 ? columns : 0, east > 0 ? 1 : 0];
    southWest = row * columns + column;
    southEast = southWest + right;
    northWest = southWest + up;
    northEast = northWest + right;

    let [low, high] = [0, times.length - 1];
    while (high - low > 1) {
      const half = (low + high) >> 1;
      if ((times[half] as number) <= time) low = half;
      else high = half;
    }
    if (time === times[high]) low = high;
    const [from, to] = [times[low] as number, times[high] as number];
    elapsed = time > from ? (time - from) / (to - from) : 0;
    before = low * nodes;
    after = elapsed > 0 ? high * nodes : before;
    isInside = elapsed === 0 || to - from <= LONGEST_STEP_MS;
    return isInside;
  }

  /** NaN where any of the nodes and hours around has no value. */
  function read(data: Float32Array | undefined, mix: typeof between): number {
    if (!data) return Number.NaN;
    const at = (node: number) => mix(data[before + node] as number, data[after + node] as number, elapsed);
    return mix(mix(at(southWest), at(southEast), east), mix(at(northWest), at(northEast), east), north);
  }

  const currents = summary.currents && weatherGridFromSummary(summary.currents);

  const parts = Object.entries(WAVE_PARTS).flatMap(([part, field]) => {
    const data = series[field];
    return data ? [{ part: part as keyof typeof WAVE_PARTS, data, turns: isDirection(field) }] : [];
  });

  function getAmountAt(field: WeatherField, lat: number, lng: number, timeMs: number): number | null {
    const amount = goTo(lat, lng, timeMs) ? read(series[field], between) : Number.NaN;
    return Number.isNaN(amount) ? null : amount;
  }

  return {
    ...summary,
    getWindAt(lat, lng, timeMs) {
      if (!goTo(lat, lng, timeMs)) return null;
      const speed = read(series.windSpeed, between);
      const direction = read(series.windDirection, turned);
      if (Number.isNaN(speed + direction)) return null;
      const gust = read(series.windGust, between);
      return { speed, direction, gust: Number.isNaN(gust) ? null : gust };
    },
    getWavesAt(lat, lng, timeMs) {
      if (!goTo(lat, lng, timeMs)) return null;
      const height = read(series.waveHeight, between);
      if (Number.isNaN(height)) return null;
      const waves: WaveState = { height };
      for (const { part, data, turns } of parts) {
        const value = read(data, turns ? turned : between);
        if (value > 0 || (turns && value === 0)) waves[part] = value;
      }
      return waves;
    },
    getCurrentAt(lat, lng, timeMs) {
      const told = currents?.getCurrentAt(lat, lng, timeMs);
      if (told) return told;
      if (!goTo(lat, lng, timeMs)) return null;
      const velocity = read(series.currentVelocity, between);
      const direction = read(series.currentDirection, turned);
      return Number.isNaN(velocity + direction) ? null : { velocity, direction };
    },
    getPressureAt: (lat, lng, timeMs) => getAmountAt('pressure', lat, lng, timeMs),
    getAmountAt,
  };
}

/** The grid without its look-ups, by reference. */
export function weatherGridTransferSummary(grid: WeatherGrid): WeatherGridSummary {
  const { getWindAt, getWavesAt, getCurrentAt, getPressureAt, getAmountAt, ...summary } = grid;
  return summary;
}
