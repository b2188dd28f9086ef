import { directionOf } from '../../../common/compass';
import { type Box, unwrapLongitude } from '../../../common/sphere';

/** Knots, and degrees the wind comes from. */
export interface Wind {
  speed: number;
  direction: number;
  gust: number;
}

/** The whole sea, and its parts where the source tells them: metres, degrees from, seconds. */
export interface WaveState {
  height: number;
  direction: number;
  period: number;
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

const WAVE_PARTS = [
  'peakPeriod',
  'windWaveHeight',
  'windWaveDirection',
  'windWavePeriod',
  'swellHeight',
  'swellDirection',
  'swellPeriod',
  'swellPeakPeriod',
  'swell2Height',
  'swell2Direction',
  'swell2Period',
] as const satisfies (keyof WaveState)[];

export type WeatherField =
  | 'windSpeed'
  | 'windDirection'
  | 'windGust'
  | 'waveHeight'
  | 'waveDirection'
  | 'wavePeriod'
  | (typeof WAVE_PARTS)[number]
  | 'currentVelocity'
  | 'currentDirection';

/**
 * The plain part of a weather grid, which can be sent to a worker. Nodes stand in rows from south to north
 * and in each row from west to east. A node without a value has NaN: land, or a gap in the source.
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
  /** The period that the source covers. The climate has none. */
  timeRange?: { startMs: number; endMs: number };
  /** Where the sea is known for a shorter time: after this its last state holds. */
  seaEndMs?: number;
  /** Whether gusts were forecast, or only estimated from the wind. */
  realGusts: boolean;
}

/** Weather for any place and time: inside the grid between its nodes and hours, outside as at its edge. */
export interface WeatherGrid extends WeatherGridSummary {
  getWindAt(lat: number, lng: number, timeMs: number): Wind;
  /** Absent when the source knows no waves. */
  getWavesAt?(lat: number, lng: number, timeMs: number): WaveState;
  /** Absent when the source knows no currents. */
  getCurrentAt?(lat: number, lng: number, timeMs: number): Current;
}

/** A value between two, where a missing one takes the other's. */
function between(a: number, b: number, fraction: number): number {
  if (Number.isNaN(a)) return b;
  return Number.isNaN(b) ? a : a + (b - a) * fraction;
}

/** A direction between two along the shorter arc. */
function turned(a: number, b: number, fraction: number): number {
  if (Number.isNaN(a)) return b;
  if (Number.isNaN(b)) return a;
  const turn = ((b - a + 540) % 360) - 180;
  return (a + turn * fraction + 360) % 360;
}

function meanOf(values: readonly number[]): number {
  const known = values.filter((value) => !Number.isNaN(value));
  return known.reduce((sum, value) => sum + value, 0) / known.length;
}

function meanDirection(values: readonly number[]): number {
  const known = values.filter((value) => !Number.isNaN(value)).map((degrees) => (degrees * Math.PI) / 180);
  if (known.length === 0) return Number.NaN;
  const east = known.reduce((sum, angle) => sum + Math.sin(angle), 0);
  const north = known.reduce((sum, angle) => sum + Math.cos(angle), 0);
  return directionOf(east, north);
}

/** For each node the nearest one that has a value, counted in nodes. */
function nearestKnown({ rows, columns }: WeatherGridSummary, series: Float32Array): Int32Array {
  const nearest = new Int32Array(rows * columns).fill(-1);
  const queue: number[] = [];
  for (let node = 0; node < nearest.length; node++) {
    if (Number.isNaN(series[node])) continue;
    nearest[node] = node;
    queue.push(node);
  }
  for (const node of queue) {
    const [row, column] = [Math.floor(node / columns), node % columns];
    for (const [r, c] of [
      [row - 1, column],
      [row, column - 1],
      [row, column + 1],
      [row + 1, column],
    ] as const) {
      if (r < 0 || r >= rows || c < 0 || c >= columns || nearest[r * columns + c] !== -1) continue;
      nearest[r * columns + c] = nearest[node] ?? -1;
      queue.push(r * columns + c);
    }
  }
  return nearest;
}

/** The grid with its look-ups. */
export function weatherGridFromSummary(summary: WeatherGridSummary): WeatherGrid {
  const { bounds, latStep, lngStep, rows, columns, times, series } = summary;
  const nodes = rows * columns;
  const middle = (bounds.west + bounds.east) / 2;
  const corners = [0, 0, 0, 0];
  const values = [0, 0, 0, 0];
  let [north, east, before, after, elapsed] = [0, 0, 0, 0, 0];

  /** Finds the four nodes around a place, south-west, south-east, north-west, north-east, and the hours. */
  function goTo(lat: number, lng: number, timeMs: number) {
    const y = Math.min(rows - 1, Math.max(0, (lat - bounds.south) / latStep));
    const x = Math.min(columns - 1, Math.max(0, (unwrapLongitude(lng, middle) - bounds.west) / lngStep));
    const [row, column] = [Math.floor(y), Math.floor(x)];
    const [up, right] = [row + 1 < rows ? columns : 0, column + 1 < columns ? 1 : 0];
    const node = row * columns + column;
    corners[0] = node;
    corners[1] = node + right;
    corners[2] = node + up;
    corners[3] = node + up + right;
    [north, east] = [y - row, x - column];

    let [low, high] = [0, times.length - 1];
    while (high - low > 1) {
      const half = (low + high) >> 1;
      if ((times[half] ?? 0) <= timeMs) low = half;
      else high = half;
    }
    const [from, to] = [times[low] ?? 0, times[high] ?? 0];
    elapsed = to > from ? Math.min(1, Math.max(0, (timeMs - from) / (to - from))) : 0;
    [before, after] = [low * nodes, high * nodes];
  }

  const nearest = new Map<Float32Array, Int32Array>();

  /** Reads the four corners. One without a value takes the mean of the others, or the nearest known node. */
  function read(data: Float32Array, mix: typeof between, mean: typeof meanOf) {
    let missing = 0;
    for (let i = 0; i < 4; i++) {
      const node = corners[i] ?? 0;
      const value = mix(data[before + node] ?? Number.NaN, data[after + node] ?? Number.NaN, elapsed);
      values[i] = value;
      if (Number.isNaN(value)) missing++;
    }
    if (missing === 0) return;
    let fill = mean(values);
    if (missing === 4) {
      if (!nearest.has(data)) nearest.set(data, nearestKnown(summary, data));
      const node = nearest.get(data)?.[corners[(north > 0.5 ? 2 : 0) + (east > 0.5 ? 1 : 0)] ?? 0] ?? -1;
      fill = mix(data[before + node] ?? Number.NaN, data[after + node] ?? Number.NaN, elapsed);
    }
    for (let i = 0; i < 4; i++) if (Number.isNaN(values[i])) values[i] = fill;
  }

  function blend(mix: typeof between): number {
    const [sw = 0, se = 0, nw = 0, ne = 0] = values;
    return mix(mix(sw, se, east), mix(nw, ne, east), north);
  }

  function amount(field: WeatherField): number {
    const data = series[field];
    if (!data) return 0;
    read(data, between, meanOf);
    return blend(between) || 0;
  }

  function direction(field: WeatherField): number {
    const data = series[field];
    if (!data) return 0;
    read(data, turned, meanDirection);
    return blend(turned) || 0;
  }

  const parts = WAVE_PARTS.filter((part) => series[part]);

  return {
    ...summary,
    getWindAt(lat, lng, timeMs) {
      goTo(lat, lng, timeMs);
      return {
        speed: amount('windSpeed'),
        direction: direction('windDirection'),
        gust: amount('windGust'),
      };
    },
    ...(series.waveHeight && {
      getWavesAt(lat: number, lng: number, timeMs: number) {
        goTo(lat, lng, timeMs);
        const waves: WaveState = {
          height: amount('waveHeight'),
          direction: direction('waveDirection'),
          period: amount('wavePeriod'),
        };
        for (const part of parts) {
          const value = part.endsWith('Direction') ? direction(part) : amount(part);
          if (value) waves[part] = value;
        }
        return waves;
      },
    }),
    ...(series.currentVelocity && {
      getCurrentAt(lat: number, lng: number, timeMs: number) {
        goTo(lat, lng, timeMs);
        return { velocity: amount('currentVelocity'), direction: direction('currentDirection') };
      },
    }),
  };
}

/** The grid without its look-ups, by reference. */
export function weatherGridTransferSummary(grid: WeatherGrid): WeatherGridSummary {
  const { getWindAt, getWavesAt, getCurrentAt, ...summary } = grid;
  return summary;
}
