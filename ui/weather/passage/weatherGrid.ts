import { directionOf, interpolateAngle, RAD } from '../../../common/angles';
import { type Box, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';

/** Speed in knots, and the direction in degrees that the wind comes from. */
export interface Wind {
  speed: number;
  direction: number;
  /** Null if unknown. */
  gust: number | null;
}

/** The wind of a gale: Beaufort 8. */
export const GALE_KN = 34;

/** All waves together, then wind waves and swells if known: metres, seconds, and degrees that they come from. */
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

/** Speed in knots, and the direction in degrees that the current sets to. */
export interface Current {
  velocity: number;
  direction: number;
}

export type WeatherField =
  | 'windSpeed'
  | 'windDirection'
  | 'windGust'
  | 'waveHeight'
  | 'waveDirection'
  | 'wavePeriod'
  | 'peakPeriod'
  | 'windWaveHeight'
  | 'windWaveDirection'
  | 'windWavePeriod'
  | 'swellHeight'
  | 'swellDirection'
  | 'swellPeriod'
  | 'swellPeakPeriod'
  | 'swell2Height'
  | 'swell2Direction'
  | 'swell2Period'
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
  /** Convective available potential energy, which feeds thunderstorms: joules per kilogram of air. */
  | 'cape';

export const isDirection = (field: WeatherField) => field.endsWith('Direction');

/**
 * The plain part of a weather grid, which can be sent to a worker. Nodes are in rows from south to north, and in each row from
 * west to east. NaN is unknown. Nodes ashore have the weather from off the coast (`completeSeries`).
 */
export interface WeatherGridSummary {
  /** The box of the outermost nodes. Across 180° `east` continues above 180. */
  bounds: Box;
  latStep: number;
  lngStep: number;
  rows: number;
  columns: number;
  /** Epoch milliseconds, rising. */
  times: Float64Array;
  /** Values of each field: those of all nodes at the first time, then those at the second, and so on. */
  series: Partial<Record<WeatherField, Float32Array>>;
  /** The period with a known wind. Absent for synthetic weather, which is repeated for ever. */
  timeRange?: { startMs: number; endMs: number };
  /** The last time with known waves, often before the end of `timeRange`. */
  seaEndMs?: number;
  /** Some hours were missing and are interpolated. */
  isBridged?: boolean;
  /** Better weather of a part of the area, with its own nodes and hours. Where that is unknown, `series` is used. */
  part?: WeatherGridSummary;
}

/**
 * Weather interpolated to any place and time. Null if unknown: outside of the grid, before its first hour, after its last, or
 * in a gap.
 */
export interface WeatherLookUps {
  getWindAt(lat: number, lng: number, timeMs: number): Wind | null;
  getWavesAt(lat: number, lng: number, timeMs: number): WaveState | null;
  getCurrentAt(lat: number, lng: number, timeMs: number): Current | null;
  /** Hectopascals at sea level. */
  getPressureAt(lat: number, lng: number, timeMs: number): number | null;
  /** The same by source, where there are several. A fall is measured in one alone. */
  getPressuresAt?(lat: number, lng: number, timeMs: number): Readonly<Record<string, number>>;
  /** When the weather was made that counts there. Only weather on board tells it. */
  getMadeAtMs?(lat: number, lng: number, timeMs: number): number | null;
  /** Whether a gale nearby, of which only a file tells, may reach this place. */
  mayBeInOpenGale?(lat: number, lng: number, timeMs: number): boolean;
}

/** Weather over an area and a period: the data, and functions to read them anywhere between. */
export interface WeatherGrid extends WeatherGridSummary, WeatherLookUps {
  /** Reads any field except directions. */
  getAmountAt(field: WeatherField, lat: number, lng: number, timeMs: number): number | null;
}

/** Maximum time between two steps that are interpolated. Forecasts by e-mail often have one step a day. */
export const LONGEST_STEP_MS = 24 * HOUR_MS;

export const interpolateAmount = (from: number, to: number, fraction: number) =>
  from + (to - from) * fraction;

/** Converts degrees to grid steps. Rounded, so that a floating-point error doesn't put a place on the grid's edge outside. */
const inSteps = (degrees: number, step: number) => Math.round((degrees / step) * 1e6) / 1e6;

/**
 * A cursor on a grid. `moveTo` finds the four nodes and two hours around a place and time, `read` interpolates a field
 * between them. The router makes a million look-ups, and reads wind, sea and current of one place one after the other, so
 * the position is remembered.
 */
function gridCursor(summary: WeatherGridSummary) {
  const { bounds, latStep, lngStep, rows, columns, times, timeRange } = summary;
  const nodes = rows * columns;
  const middleLng = (bounds.west + bounds.east) / 2;
  const firstMs = times[0] ?? Number.NaN;
  const lastMs = times.at(-1) ?? Number.NaN;

  let cursorLat = Number.NaN;
  let cursorLng = Number.NaN;
  let cursorMs = Number.NaN;
  let isInside = false;
  // The four surrounding nodes, and the cursor's place between them as fractions of a step.
  let southWest = 0;
  let southEast = 0;
  let northWest = 0;
  let northEast = 0;
  let north = 0;
  let east = 0;
  // Where the values of the two hours begin in a series, and the fraction of time elapsed between them.
  let before = 0;
  let after = 0;
  let elapsed = 0;

  /** Returns whether the grid has that place and time. */
  function moveTo(lat: number, lng: number, timeMs: number): boolean {
    if (lat === cursorLat && lng === cursorLng && timeMs === cursorMs) return isInside;
    cursorLat = lat;
    cursorLng = lng;
    cursorMs = timeMs;
    isInside = moveToNodes(lat, lng) && moveToHours(timeMs);
    return isInside;
  }

  function moveToNodes(lat: number, lng: number): boolean {
    const y = inSteps(lat - bounds.south, latStep);
    const x = inSteps(unwrapLongitude(lng, middleLng) - bounds.west, lngStep);
    if (!(y >= 0 && y <= rows - 1 && x >= 0 && x <= columns - 1)) return false;
    const row = Math.floor(y);
    const column = Math.floor(x);
    north = y - row;
    east = x - column;
    southWest = row * columns + column;
    // Exactly on a node the next one isn't needed, and may be unknown.
    southEast = east > 0 ? southWest + 1 : southWest;
    northWest = north > 0 ? southWest + columns : southWest;
    northEast = north > 0 ? southEast + columns : southEast;
    return true;
  }

  function moveToHours(timeMs: number): boolean {
    // Weather without a time range begins again after its last hour.
    const isRepeated = !timeRange && timeMs >= firstMs;
    const time = isRepeated ? firstMs + ((timeMs - firstMs) % (lastMs - firstMs)) : timeMs;
    if (!(time >= firstMs && time <= lastMs)) return false;
    let low = 0;
    let high = times.length - 1;
    while (high - low > 1) {
      const half = (low + high) >> 1;
      if ((times[half] as number) <= time) low = half;
      else high = half;
    }
    if (time === times[high]) low = high;
    const from = times[low] as number;
    const to = times[high] as number;
    elapsed = time > from ? (time - from) / (to - from) : 0;
    before = low * nodes;
    after = elapsed > 0 ? high * nodes : before;
    return elapsed === 0 || to - from <= LONGEST_STEP_MS;
  }

  // The next two are alike: if one function got the interpolation as an argument, it would call it millions of times.

  /** Interpolates an amount at the cursor. NaN if any of the surrounding values is unknown. */
  function readAmount(data: Float32Array | undefined): number {
    if (!data) return Number.NaN;
    const valueAt = (node: number) =>
      interpolateAmount(data[before + node] as number, data[after + node] as number, elapsed);
    const south = interpolateAmount(valueAt(southWest), valueAt(southEast), east);
    return interpolateAmount(south, interpolateAmount(valueAt(northWest), valueAt(northEast), east), north);
  }

  /** Interpolates a direction at the cursor. NaN if any of the surrounding values is unknown. */
  function readDirection(data: Float32Array | undefined): number {
    if (!data) return Number.NaN;
    const valueAt = (node: number) =>
      interpolateAngle(data[before + node] as number, data[after + node] as number, elapsed);
    const south = interpolateAngle(valueAt(southWest), valueAt(southEast), east);
    return interpolateAngle(south, interpolateAngle(valueAt(northWest), valueAt(northEast), east), north);
  }

  return { moveTo, readAmount, readDirection };
}

/**
 * The northward and eastward parts of a grid's currents; null when it has none. Currents are interpolated by these parts: a tide
 * that turns slackens, and doesn't run through a side.
 */
export function currentParts({ currentVelocity, currentDirection }: WeatherGridSummary['series']) {
  if (!currentVelocity || !currentDirection) return null;
  const partBy = (part: (radians: number) => number) =>
    currentVelocity.map((velocity, i) => velocity * part((currentDirection[i] as number) * RAD));
  return { north: partBy(Math.cos), east: partBy(Math.sin) };
}

/** Adds the look-ups to the plain part of a grid. */
export function weatherGridFromSummary(summary: WeatherGridSummary): WeatherGrid {
  const { series } = summary;
  const { moveTo, readAmount, readDirection } = gridCursor(summary);
  const part = summary.part && weatherGridFromSummary(summary.part);
  let parts: ReturnType<typeof currentParts> | undefined;
  const amountIn = (data: Float32Array | undefined) => {
    const amount = readAmount(data);
    return amount > 0 ? amount : undefined;
  };
  const directionIn = (data: Float32Array | undefined) => {
    const direction = readDirection(data);
    return direction >= 0 ? direction : undefined;
  };

  function getAmountAt(field: WeatherField, lat: number, lng: number, timeMs: number): number | null {
    const amountOfPart = part?.getAmountAt(field, lat, lng, timeMs);
    if (amountOfPart != null) return amountOfPart;
    const amount = moveTo(lat, lng, timeMs) ? readAmount(series[field]) : Number.NaN;
    return Number.isNaN(amount) ? null : amount;
  }

  return {
    ...summary,
    getWindAt(lat, lng, timeMs) {
      const windOfPart = part?.getWindAt(lat, lng, timeMs);
      if (windOfPart) return windOfPart;
      if (!moveTo(lat, lng, timeMs)) return null;
      const speed = readAmount(series.windSpeed);
      const direction = readDirection(series.windDirection);
      if (Number.isNaN(speed + direction)) return null;
      const gust = readAmount(series.windGust);
      return { speed, direction, gust: Number.isNaN(gust) ? null : gust };
    },
    getWavesAt(lat, lng, timeMs) {
      const wavesOfPart = part?.getWavesAt(lat, lng, timeMs);
      if (wavesOfPart) return wavesOfPart;
      if (!moveTo(lat, lng, timeMs)) return null;
      const height = readAmount(series.waveHeight);
      if (Number.isNaN(height)) return null;
      // Part by part: in a loop over their names it would take several times longer.
      return {
        height,
        direction: directionIn(series.waveDirection),
        period: amountIn(series.wavePeriod),
        peakPeriod: amountIn(series.peakPeriod),
        windWaveHeight: amountIn(series.windWaveHeight),
        windWaveDirection: directionIn(series.windWaveDirection),
        windWavePeriod: amountIn(series.windWavePeriod),
        swellHeight: amountIn(series.swellHeight),
        swellDirection: directionIn(series.swellDirection),
        swellPeriod: amountIn(series.swellPeriod),
        swellPeakPeriod: amountIn(series.swellPeakPeriod),
        swell2Height: amountIn(series.swell2Height),
        swell2Direction: directionIn(series.swell2Direction),
        swell2Period: amountIn(series.swell2Period),
      };
    },
    getCurrentAt(lat, lng, timeMs) {
      const currentOfPart = part?.getCurrentAt(lat, lng, timeMs);
      if (currentOfPart) return currentOfPart;
      if (!moveTo(lat, lng, timeMs)) return null;
      parts ??= currentParts(series);
      const north = readAmount(parts?.north);
      const east = readAmount(parts?.east);
      if (Number.isNaN(north + east)) return null;
      return { velocity: Math.hypot(north, east), direction: directionOf(east, north) };
    },
    getPressureAt: (lat, lng, timeMs) => getAmountAt('pressure', lat, lng, timeMs),
    getAmountAt,
  };
}

/** Whether a grid has values of a field anywhere. */
export const hasField = ({ series, part }: WeatherGridSummary, field: WeatherField): boolean =>
  series[field] !== undefined || (part !== undefined && hasField(part, field));

/** The plain part of a grid, without its look-ups. Series are shared, not copied. */
export function weatherGridTransferSummary(grid: WeatherGrid): WeatherGridSummary {
  const { getWindAt, getWavesAt, getCurrentAt, getPressureAt, getAmountAt, ...summary } = grid;
  return summary;
}
