import { directionOf } from '../../../../common/angles';
import { maxBy } from '../../../../common/maxBy';
import { type Box, foldLongitude } from '../../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../../common/units';
import { HOUR_MS } from '../../../../common/utcTime';
import { fetchableMs, type WeatherAge } from '../../at/weatherAge';

/** The fields of a time step, with the decimals that they are rounded to. Waves have the direction that they come from. */
const DECIMALS = {
  /** Metres per second towards east and north, not rounded: wind speed and direction are computed from these. */
  windU: Number.POSITIVE_INFINITY,
  windV: Number.POSITIVE_INFINITY,
  /** Knots. */
  windGust: 1,
  /** Hectopascals at sea level. */
  pressure: 1,
  /** Degrees Celsius of the air. */
  temperature: 1,
  /** Metres, degrees and seconds: of all waves, then of wind waves and swells. */
  waveHeight: 1,
  waveDirection: 0,
  wavePeriod: 1,
  windWaveHeight: 1,
  windWaveDirection: 0,
  windWavePeriod: 1,
  swellHeight: 1,
  swellDirection: 0,
  swellPeriod: 1,
  secondarySwellHeight: 1,
  secondarySwellDirection: 0,
  secondarySwellPeriod: 1,
  /** Knots, and the direction in degrees that the current sets to. */
  oceanCurrentVelocity: 2,
  oceanCurrentDirection: 0,
  /** Metres above mean sea level. */
  seaLevelHeight: 2,
} as const;

export type GribField = keyof typeof DECIMALS;
export const GRIB_FIELDS = Object.keys(DECIMALS) as GribField[];

/** A regular grid. Row 0 is at `firstLat`, column 0 at `firstLng`, columns run eastward. */
export interface GribGrid {
  rows: number;
  columns: number;
  firstLat: number;
  /** In [-180, 180). */
  firstLng: number;
  /** Degrees between rows: negative where the first row is the northernmost. */
  latStep: number;
  /** Always positive. */
  lngStep: number;
}

/** The fields of one valid time and, in a file with an ensemble, of one member. */
export interface GribTimeStep {
  /** Time of the model run, epoch ms. With fields of several runs it is that of the wind. */
  referenceTime: number;
  /** Hours from the run to the valid time. */
  forecastHour: number;
  /** The model of the wind, if the message names it. */
  model?: string;
  member?: number;
  grid: GribGrid;
  /** One value for each node, row by row; NaN where there is none. */
  fields: Partial<Record<GribField, Float32Array>>;
  /** Time of each field's run or fetch, epoch ms, if they come from different runs or files. */
  runs?: Partial<Record<GribField, number>>;
}

/** A decoded GRIB file, or a download or merge in the same format. */
export interface GribFile {
  filename: string;
  /** Sorted by valid time, then by member. */
  timeSteps: GribTimeStep[];
  /** Names of all parameters in the file, including unused ones. */
  parameters: string[];
  ensembleSize?: number;
  /** Time of the fetch, epoch ms. Only set for services that don't give the time of the run. */
  fetchedAt?: number;
  /** Part of it was cut off, damaged or packed in an unsupported way. */
  isIncomplete?: boolean;
  /** The files of a merge, the newest run first. `weatherAt` reads them, since each has its own age, grid and time steps. */
  mergedFrom?: readonly GribFile[];
}

/** The values at one node. Fields without a value are absent. */
export type GribPoint = { lat: number; lng: number; windSpeed?: number; windDir?: number } & Partial<
  Record<GribField, number>
>;

const round = (value: number, decimals: number) => {
  const scale = 10 ** decimals;
  return Math.round(value * scale) / scale;
};

/** Reads a node, with rounded values. */
export function gribNodeAt(step: GribTimeStep, row: number, column: number): GribPoint {
  const { grid, fields } = step;
  const index = row * grid.columns + column;
  const point: GribPoint = {
    lat: grid.firstLat + row * grid.latStep,
    lng: foldLongitude(grid.firstLng + column * grid.lngStep),
  };
  for (const field of GRIB_FIELDS) {
    const value = fields[field]?.[index];
    if (value === undefined || Number.isNaN(value)) continue;
    const decimals = DECIMALS[field];
    // All fields without decimals are directions.
    if (decimals === 0) point[field] = Math.round(value) % 360;
    else point[field] = Number.isFinite(decimals) ? round(value, decimals) : value;
  }
  if (point.windU !== undefined && point.windV !== undefined) {
    point.windSpeed = round(Math.hypot(point.windU, point.windV) * KNOTS_PER_MPS, 1);
    // Subtracted from 0, because negating would give -0 for a calm and so a direction of 180.
    point.windDir = Math.round(directionOf(0 - point.windU, 0 - point.windV));
  }
  return point;
}

/** The usual ratio of gusts to the mean wind. */
export const USUAL_GUST_RATIO = 1.3;

/** Gusts in knots: the file's own, else estimated from the wind; undefined without wind. */
export function gribGustKn({ windGust, windSpeed }: GribPoint): number | undefined {
  return windGust ?? (windSpeed === undefined ? undefined : windSpeed * USUAL_GUST_RATIO);
}

/**
 * Epoch milliseconds from which the age of a field is counted: when it was fetched if known, else its model run. Without
 * `field` the earliest of all fields.
 */
export function gribMadeAtMs(
  { fetchedAt }: GribFile,
  { referenceTime, runs = {} }: GribTimeStep,
  field?: GribField,
): number {
  const madeAt = fetchedAt ?? referenceTime;
  return field ? (runs[field] ?? madeAt) : Math.min(madeAt, ...Object.values(runs));
}

/** The age of a field, for `isNewer`. A run's first step, an analysis, can have a model number of its own, so the last step's counts. */
export const gribAge = (file: GribFile, step: GribTimeStep, field?: GribField): WeatherAge => ({
  source: 'file',
  fetchedAt: gribMadeAtMs(file, step, field),
  isRunTime: file.fetchedAt === undefined,
  model: file.timeSteps.at(-1)?.model,
});

const newestAges = new WeakMap<GribFile, WeatherAge>();

/** The age of a file's newest step. */
export function newestGribAge(file: GribFile): WeatherAge {
  const cachedAge = newestAges.get(file);
  if (cachedAge) return cachedAge;
  const ages = file.timeSteps.map((step) => gribAge(file, step));
  const newest = maxBy(ages, (age) => fetchableMs(age)) ?? { source: 'file', fetchedAt: null };
  newestAges.set(file, newest);
  return newest;
}

/** The time that a step's values are valid for, epoch ms. */
export function gribStepValidTimeMs(step: GribTimeStep): number {
  return step.referenceTime + step.forecastHour * HOUR_MS;
}

/** The valid time in UTC, as "2026-12-20 06:00". */
export function gribStepLabel(step: GribTimeStep): string {
  return new Date(gribStepValidTimeMs(step)).toISOString().slice(0, 16).replace('T', ' ');
}

/** The box around all nodes. Across 180° `east` continues above 180, as from 178 to 183. */
export function gribBounds({ grid }: Pick<GribTimeStep, 'grid'>): Box {
  const lastLat = grid.firstLat + (grid.rows - 1) * grid.latStep;
  return {
    south: Math.min(grid.firstLat, lastLat),
    west: grid.firstLng,
    north: Math.max(grid.firstLat, lastLat),
    east: grid.firstLng + (grid.columns - 1) * grid.lngStep,
  };
}
