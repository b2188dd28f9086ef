import { directionOf } from '../../../../common/angles';
import { type Box, foldLongitude } from '../../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../../common/units';
import { HOUR_MS } from '../../../../common/utcTime';

/** What a time step can hold, with the unit and the decimals that are given out. Directions of waves: from. */
const DECIMALS = {
  /** Metres a second towards east and north; wind speed and direction are worked out from the two. */
  windU: Number.POSITIVE_INFINITY,
  windV: Number.POSITIVE_INFINITY,
  /** Knots. */
  windGust: 1,
  /** Hectopascals at sea level. */
  pressure: 1,
  /** Degrees Celsius of the air. */
  temperature: 1,
  /** Metres, degrees and seconds of all waves together, then of each part of them. */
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
  /** Knots, and degrees towards. */
  oceanCurrentVelocity: 2,
  oceanCurrentDirection: 0,
  /** Metres above mean sea level. */
  seaLevelHeight: 2,
} as const;

export type GribField = keyof typeof DECIMALS;
export const GRIB_FIELDS = Object.keys(DECIMALS) as GribField[];

/** Nodes at even distances. Row 0 lies at `firstLat`, column 0 at `firstLng`, columns run eastward. */
export interface GribGrid {
  rows: number;
  columns: number;
  firstLat: number;
  /** In [-180, 180). */
  firstLng: number;
  /** Degrees from row to row: below 0 where the first row is the northern one. */
  latStep: number;
  /** Above 0. */
  lngStep: number;
}

/** One valid time, and one ensemble member where the file has members. */
export interface GribTimeStep {
  /** The time of the run, of which the wind is where there is any, epoch ms. */
  referenceTime: number;
  /** Hours from the run to the time that the values are for. */
  forecastHour: number;
  member?: number;
  grid: GribGrid;
  /** One value a node, row by row; NaN where there is none. */
  fields: Partial<Record<GribField, Float32Array>>;
  /** When each field was made, epoch ms, where they come from different runs or files. */
  runs?: Partial<Record<GribField, number>>;
}

/** A forecast, whoever made it: a decoder, a download, a merge. */
export interface GribFile {
  filename: string;
  /** In the order of the times that they are for, then of `member`. */
  timeSteps: GribTimeStep[];
  /** Names of what the file was found to hold, also of what isn't used. */
  parameters: string[];
  ensembleSize?: number;
  /** When a weather service gave it, epoch ms, where that isn't told by its run. */
  fetchedAt?: number;
  /** Some of it was cut off, damaged or packed in an unknown way. */
  isIncomplete?: boolean;
}

/** What is known at one node. A field without a value is left out, so 0 and 1013 are always real values. */
export type GribPoint = { lat: number; lng: number; windSpeed?: number; windDir?: number } & Partial<
  Record<GribField, number>
>;

const round = (value: number, decimals: number) => {
  const scale = 10 ** decimals;
  return Math.round(value * scale) / scale;
};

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
    if (decimals === 0) point[field] = Math.round(value) % 360;
    else point[field] = Number.isFinite(decimals) ? round(value, decimals) : value;
  }
  if (point.windU !== undefined && point.windV !== undefined) {
    point.windSpeed = round(Math.hypot(point.windU, point.windV) * KNOTS_PER_MPS, 1);
    // Taken from 0, so that a calm comes from 0 and not, by way of -0, from 180.
    point.windDir = Math.round(directionOf(0 - point.windU, 0 - point.windV));
  }
  return point;
}

/** How much stronger than the wind gusts usually are. */
export const USUAL_GUST = 1.3;

/** Gusts in knots: the file's own, else the usual ones; nothing without wind. */
export function gribGustKn({ windGust, windSpeed }: GribPoint): number | undefined {
  return windGust ?? (windSpeed === undefined ? undefined : windSpeed * USUAL_GUST);
}

/** From when on a field of the forecast grows old, epoch ms. Without a name the oldest one speaks. */
export function gribMadeAtMs(
  { fetchedAt }: GribFile,
  { referenceTime, runs = {} }: GribTimeStep,
  field?: GribField,
): number {
  const madeAt = fetchedAt ?? referenceTime;
  return field ? (runs[field] ?? madeAt) : Math.min(madeAt, ...Object.values(runs));
}

/** The time that a step's values are for, epoch ms. */
export function gribStepValidTimeMs(step: GribTimeStep): number {
  return step.referenceTime + step.forecastHour * HOUR_MS;
}

/** That time in UTC as "2026-12-20 06:00". */
export function gribStepLabel(step: GribTimeStep): string {
  return new Date(gribStepValidTimeMs(step)).toISOString().slice(0, 16).replace('T', ' ');
}

/** The box of the outermost nodes. Where it crosses 180 degrees, `east` runs above 180 (178 to 183). */
export function gribBounds({ grid }: GribTimeStep): Box {
  const lastLat = grid.firstLat + (grid.rows - 1) * grid.latStep;
  return {
    south: Math.min(grid.firstLat, lastLat),
    west: grid.firstLng,
    north: Math.max(grid.firstLat, lastLat),
    east: grid.firstLng + (grid.columns - 1) * grid.lngStep,
  };
}
