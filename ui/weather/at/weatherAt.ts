import { boxContains, type LatLng, longitudeDifference, unwrapLongitude } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { type ForecastPoint, hourAt, seaFetchedAt, seaHourAt } from '../../core/net/forecastPoint';
import { type Climatology, climateAt } from '../../geo/climate/climatology';
import { AS_NEW_MS, type ForecastArea } from '../areas/forecastArea';
import {
  type GribField,
  type GribFile,
  type GribPoint,
  type GribTimeStep,
  gribBounds,
  gribMadeAtMs,
  gribNodeAt,
  gribStepValidTimeMs,
} from '../grib/decode/gribFile';
import { nearestGribNode } from '../grib/decode/gribLookUp';
import { interpolateGribPoints } from '../grib/decode/interpolateGrib';
import { type Current, LONGEST_STEP_MS, type WaveState, type Wind } from '../passage/weatherGrid';

/** Where weather comes from, best first: the sailor's own file, the fetched forecast, the usual of the month. */
export type WeatherSource = 'file' | 'forecast' | 'climate';

/** A value with where it comes from and when that was made; null for the climate, which has no such time. */
export interface Known<T> {
  value: T;
  source: WeatherSource;
  fetchedAt: number | null;
  /** Its forecast lacked single hours, which are taken from those around them. */
  isBridged?: boolean;
}

/** The weather of one place and moment. Null is unknown, which is never calm. */
export interface WeatherHere {
  wind: Known<Wind> | null;
  sea: Known<WaveState> | null;
  current: Known<Current> | null;
  /** Metres above mean sea level. */
  seaLevel: Known<number> | null;
  /** Hectopascals at sea level. */
  pressure: Known<number> | null;
  /** Millimetres in an hour. */
  rain: Known<number> | null;
}

export interface WeatherHour extends WeatherHere {
  timeMs: number;
}

/** What there is to take weather from. What isn't on hand is null or empty. */
export interface WeatherOnHand {
  file: GribFile | null;
  /** The forecasts that were fetched for areas, best first. */
  areas: readonly ForecastArea[];
  /** Forecasts of single places. */
  points: Iterable<ForecastPoint>;
  /** Serves only those who can do with the usual of the month. */
  climatology: Climatology | null;
  /** Set by `judgingOnHand`: newer weather goes before better sources. */
  judgedAtMs?: number;
}

/**
 * The same weather for whoever judges or warns. The chart shows the sailor's file however old it is; here a newer
 * forecast speaks in its place, wherever it knows the place and hour.
 */
export const judgingOnHand = (onHand: WeatherOnHand, nowMs: number): WeatherOnHand => ({
  ...onHand,
  judgedAtMs: nowMs,
});

/** The weather on hand for a place and moment, each part of it from the best source that knows it. */
export function weatherAt(onHand: WeatherOnHand, at: LatLng, timeMs: number): WeatherHere {
  const { file, areas, climatology } = onHand;
  const points = pointsNear(onHand, at, timeMs);
  const isVeryPlace = (point: ForecastPoint) => degreesBetween(point, at) < VERY_PLACE_DEG;
  const ofPoints = (some: readonly ForecastPoint[]) => some.map((point) => inPoint(point, timeMs));
  const better = betterOf(onHand);
  return [
    file ? inFile(file, at, timeMs) : NOTHING,
    ...ofPoints(points.filter(isVeryPlace)),
    ...areas.map((area) => inArea(area, at, timeMs)),
    ...ofPoints(points.filter((point) => !isVeryPlace(point))),
    climatology ? inClimate(climatology, at, timeMs) : NOTHING,
  ].reduce((best, next) => ({
    wind: better(best.wind, next.wind),
    sea: better(best.sea, next.sea),
    current: better(best.current, next.current),
    seaLevel: better(best.seaLevel, next.seaLevel),
    pressure: better(best.pressure, next.pressure),
    rain: better(best.rain, next.rain),
  }));
}

/** An imported file tells the time of its run; a service gives the same run up to so much later. */
const RUN_DELAY_MS = 12 * HOUR_MS;

/** Chooses between what two sources know, the better source first. */
function betterOf({ file, judgedAtMs }: WeatherOnHand) {
  return <T>(best: Known<T> | null, next: Known<T> | null): Known<T> | null => {
    if (!best || !next || judgedAtMs === undefined) return best ?? next;
    if (best.fetchedAt === null || next.fetchedAt === null) return best;
    const tellsRun = best.source === 'file' && file?.fetchedAt === undefined;
    const sameRunMs = tellsRun ? RUN_DELAY_MS : AS_NEW_MS;
    const newerByMs = knownStamp(next.fetchedAt, judgedAtMs) - knownStamp(best.fetchedAt, judgedAtMs);
    const isOvertaken = newerByMs > (canClear(best, judgedAtMs) ? sameRunMs : 0);
    return isOvertaken ? next : best;
  };
}

/** The weather of a place hour by hour, whatever is known of it. */
export function everyHour(onHand: WeatherOnHand, at: LatLng, fromMs: number, count: number): WeatherHour[] {
  const points = [...onHand.points].filter((point) => degreesBetween(point, at) <= POINT_REACH_DEG);
  const near = { ...onHand, points };
  return Array.from({ length: count }, (_, i) => {
    const timeMs = fromMs + i * HOUR_MS;
    return { timeMs, ...weatherAt(near, at, timeMs) };
  });
}

/** The weather of a place hour by hour, from the first hour with a known wind to the last. */
export function weatherHours(
  onHand: WeatherOnHand,
  at: LatLng,
  fromMs: number,
  count: number,
): WeatherHour[] {
  const hours = everyHour(onHand, at, fromMs, count);
  const isKnown = ({ wind }: WeatherHour) => wind !== null;
  return hours.slice(hours.findIndex(isKnown), hours.findLastIndex(isKnown) + 1);
}

/** Whether a forecast file alone knows these parts of the weather of a place and moment, and is new enough. */
export function fileKnows(
  file: GribFile | null,
  at: LatLng,
  timeMs: number,
  parts: readonly (keyof WeatherHere)[],
  nowMs = Date.now(),
): boolean {
  const here = file ? inFile(file, at, timeMs) : NOTHING;
  return parts.every((part) => canClear(here[part], nowMs));
}

/** Weather that came earlier tells its age wherever it is shown. */
export const OLD_AFTER_MS = DAY_MS;

/** A time still to come was stamped before the clock was set back: nobody knows that age, so it counts as the oldest. */
const knownStamp = (fetchedAt: number, nowMs: number) =>
  fetchedAt > nowMs + HOUR_MS ? Number.NEGATIVE_INFINITY : fetchedAt;

/** Whether weather that came then is more than a day old. What has no such time is the climate's. */
export const isOldWeather = (fetchedAt: number | null, nowMs: number) =>
  fetchedAt !== null && nowMs - knownStamp(fetchedAt, nowMs) > OLD_AFTER_MS;

/** Whether a value can show that nothing is wrong. Old weather and the climate may warn, but clear nothing. */
export const canClear = (known: Known<unknown> | null, nowMs: number) =>
  known !== null && known.fetchedAt !== null && !isOldWeather(known.fetchedAt, nowMs);

/** When the oldest of them came; null when none has such a time. */
export function oldestOf(values: readonly (Known<unknown> | null)[]): number | null {
  const times = values.flatMap((known) => known?.fetchedAt ?? []);
  return times.length > 0 ? Math.min(...times) : null;
}

export type Origin = Omit<Known<unknown>, 'value'>;

/** Where some values come from: each source once, as old as its oldest value. What is unknown comes from nowhere. */
export function originsOf(values: readonly (Known<unknown> | null)[]): Origin[] {
  const origins = new Map<WeatherSource, Origin>();
  for (const known of values) {
    if (!known) continue;
    const { source, fetchedAt } = known;
    const before = origins.get(source);
    const oldest = before?.fetchedAt ?? Number.POSITIVE_INFINITY;
    const isBridged = known.isBridged || before?.isBridged;
    origins.set(source, {
      source,
      fetchedAt: fetchedAt === null ? null : Math.min(oldest, fetchedAt),
      ...(isBridged && { isBridged }),
    });
  }
  return [...origins.values()];
}

const NOTHING: WeatherHere = {
  wind: null,
  sea: null,
  current: null,
  seaLevel: null,
  pressure: null,
  rain: null,
};

/** What a file says between its times, evenly; nothing outside of its area or its times. */
function inFile(file: GribFile, at: LatLng, timeMs: number): WeatherHere {
  // Most fields have the same steps.
  const points = new Map<GribTimeStep, GribPoint | null>();
  const pointIn = (step: GribTimeStep) => {
    const known = points.get(step);
    const point = known === undefined ? pointAt(step, at) : known;
    points.set(step, point);
    return point;
  };
  const from = <T>(field: GribField, read: (point: GribPoint) => T | null): Known<T> | null => {
    const found = pointBetween(stepsWith(file, field), pointIn, timeMs);
    const value = found && read(found.point);
    return found && value !== null
      ? { value, source: 'file', fetchedAt: gribMadeAtMs(file, found.step, field) }
      : null;
  };
  return {
    wind: from('windU', ({ windSpeed: speed, windDir: direction, windGust: gust = null }) =>
      speed === undefined || direction === undefined ? null : { speed, direction, gust },
    ),
    sea: from('waveHeight', wavesOf),
    current: from(
      'oceanCurrentVelocity',
      ({ oceanCurrentVelocity: velocity, oceanCurrentDirection: direction }) =>
        velocity === undefined || direction === undefined ? null : { velocity, direction },
    ),
    seaLevel: from('seaLevelHeight', ({ seaLevelHeight }) => seaLevelHeight ?? null),
    pressure: from('pressure', ({ pressure }) => pressure ?? null),
    rain: null,
  };
}

type Steps = readonly GribTimeStep[];

const knownSteps = new WeakMap<GribFile, Map<GribField, Steps>>();

/** Waves and currents can have longer steps than the wind. Of an ensemble the first member speaks. */
function stepsWith(file: GribFile, field: GribField): Steps {
  const known = knownSteps.get(file) ?? new Map<GribField, Steps>();
  knownSteps.set(file, known);
  const found =
    known.get(field) ??
    file.timeSteps
      .filter(({ member, fields }) => member === file.timeSteps[0]?.member && fields[field])
      .sort((a, b) => gribStepValidTimeMs(a) - gribStepValidTimeMs(b));
  known.set(field, found);
  return found;
}

function pointBetween(
  steps: Steps,
  pointIn: (step: GribTimeStep) => GribPoint | null,
  timeMs: number,
): { point: GribPoint; step: GribTimeStep } | null {
  const next = steps.findIndex((step) => gribStepValidTimeMs(step) >= timeMs);
  const [before, after] = [steps[next - 1], steps[next]];
  const end = after && pointIn(after);
  if (!after || !end) return null;
  const to = gribStepValidTimeMs(after);
  if (to === timeMs) return { point: end, step: after };
  const start = before && pointIn(before);
  if (!start) return null;
  const from = gribStepValidTimeMs(before);
  if (to - from > LONGEST_STEP_MS) return null;
  return { point: interpolateGribPoints(start, end, (timeMs - from) / (to - from)), step: after };
}

/**
 * What a step says between four nodes, as the router reads it. Where one of them lacks a value, as off a coast, and up to
 * half a step outside of the grid, the nearest speaks.
 */
function pointAt(step: GribTimeStep, { lat, lng }: LatLng): GribPoint | null {
  const { grid } = step;
  const { south, west, north, east } = gribBounds(step);
  const [up, right] = [Math.abs(grid.latStep) / 2, grid.lngStep / 2];
  const covered = { south: south - up, west: west - right, north: north + up, east: east + right };
  if (!boxContains(covered, lat, lng)) return null;
  const nearest = nearestGribNode(step, lat, lng);
  const y = (lat - grid.firstLat) / grid.latStep;
  const x = (unwrapLongitude(lng, (west + east) / 2) - west) / grid.lngStep;
  const { rows, columns } = grid;
  const isBetween = Math.min(rows, columns) > 1 && y >= 0 && y <= rows - 1 && x >= 0 && x <= columns - 1;
  if (!nearest || !isBetween) return nearest;
  const [row, column] = [Math.min(Math.floor(y), rows - 2), Math.min(Math.floor(x), columns - 2)];
  const along = (inRow: number) =>
    interpolateGribPoints(gribNodeAt(step, inRow, column), gribNodeAt(step, inRow, column + 1), x - column);
  return { ...nearest, ...interpolateGribPoints(along(row), along(row + 1), y - row) };
}

/** Heights, directions and periods have the same names in files and in the forecasts of single places. */
type Waves = Partial<Record<(typeof WAVE_NAMES)[keyof typeof WAVE_NAMES], number | null>>;

const WAVE_NAMES = {
  height: 'waveHeight',
  direction: 'waveDirection',
  period: 'wavePeriod',
  windWaveHeight: 'windWaveHeight',
  windWaveDirection: 'windWaveDirection',
  windWavePeriod: 'windWavePeriod',
  swellHeight: 'swellHeight',
  swellDirection: 'swellDirection',
  swellPeriod: 'swellPeriod',
  swell2Height: 'secondarySwellHeight',
  swell2Direction: 'secondarySwellDirection',
  swell2Period: 'secondarySwellPeriod',
} as const satisfies Partial<Record<keyof WaveState, string>>;

function wavesOf(waves: Waves): WaveState | null {
  const parts = Object.entries(WAVE_NAMES).map(([part, name]) => [part, waves[name] ?? undefined]);
  return waves.waveHeight == null ? null : Object.fromEntries(parts);
}

/** The forecast of a single place is finer than that of an area so near to it, and holds a little farther. */
const VERY_PLACE_DEG = 0.1;
export const POINT_REACH_DEG = 0.5;

/** Of latitude, 60 miles each: in the north those of longitude are short. */
const degreesBetween = (a: LatLng, b: LatLng) =>
  Math.hypot(a.lat - b.lat, longitudeDifference(a.lng, b.lng) * Math.cos((a.lat * Math.PI) / 180));

const rowsOfPoints = new WeakMap<object, Map<number, ForecastPoint[]>>();

/**
 * The forecasts that may reach a latitude, indexed by its whole degree: a passage asks thousands of times, of hundreds of
 * points.
 */
function pointsInRow(points: Iterable<ForecastPoint>, lat: number): readonly ForecastPoint[] {
  let rows = rowsOfPoints.get(points);
  if (!rows) {
    rows = new Map();
    for (const point of points) {
      for (const row of new Set([-POINT_REACH_DEG, POINT_REACH_DEG].map((by) => Math.floor(point.lat + by))))
        rows.set(row, [...(rows.get(row) ?? []), point]);
    }
    rowsOfPoints.set(points, rows);
  }
  return rows.get(Math.floor(lat)) ?? [];
}

/**
 * The nearest forecast of a single place that has the hour, if need be only that of its sea; to judge by, also the nearest
 * of the newest, where that one is clearly older. The places that a passage asks for shift by some miles, so forecasts of
 * several runs lie side by side.
 */
function pointsNear(onHand: WeatherOnHand, at: LatLng, timeMs: number): readonly ForecastPoint[] {
  const { judgedAtMs } = onHand;
  const inReach = pointsInRow(onHand.points, at.lat)
    .map((point) => ({ point, distance: degreesBetween(point, at) }))
    .filter(({ distance }) => distance <= POINT_REACH_DEG);
  const withWind = inReach.filter(({ point }) => hourAt(point.hours, timeMs));
  const known = withWind.length > 0 ? withWind : inReach.filter(({ point }) => seaHourAt(point, timeMs));
  const nearestOf = (some: typeof known) =>
    some.reduce((nearest, next) => (next.distance < nearest.distance ? next : nearest)).point;
  if (known.length === 0) return [];
  const nearest = nearestOf(known);
  if (judgedAtMs === undefined || known.length === 1) return [nearest];
  const stampOf = ({ fetchedAt }: ForecastPoint) => knownStamp(fetchedAt, judgedAtMs);
  const newestMs = Math.max(...known.map(({ point }) => stampOf(point)));
  const newerByMs = newestMs - stampOf(nearest);
  const isOvertaken = newerByMs > (isOldWeather(nearest.fetchedAt, judgedAtMs) ? 0 : AS_NEW_MS);
  return isOvertaken
    ? [nearest, nearestOf(known.filter(({ point }) => newestMs - stampOf(point) < AS_NEW_MS))]
    : [nearest];
}

function inPoint(point: ForecastPoint, timeMs: number): WeatherHere {
  const hour = hourAt(point.hours, timeMs);
  const water = seaHourAt(point, timeMs);
  const sea = water && wavesOf(water);
  const { oceanCurrentVelocity: velocity, oceanCurrentDirection: direction } = water ?? {};
  const told = (fetchedAt: number, isBridged: boolean | undefined) => {
    const origin = { source: 'forecast', fetchedAt, ...(isBridged && { isBridged }) } as const;
    return <T>(value: T): Known<T> => ({ value, ...origin });
  };
  const known = told(point.fetchedAt, point.isBridged);
  const knownSea = told(seaFetchedAt(point), point.isSeaBridged);
  return {
    wind: hour && known({ speed: hour.windSpeed, direction: hour.windDir, gust: hour.windGust }),
    sea: sea && knownSea(sea),
    current: velocity == null || direction == null ? null : knownSea({ velocity, direction }),
    seaLevel: null,
    pressure: hour && hour.pressure !== null ? known(hour.pressure) : null,
    rain: hour && hour.precipitation !== null ? known(hour.precipitation) : null,
  };
}

/** What an area's forecast says between its nodes and hours. */
function inArea({ grid, fetchedAt }: ForecastArea, { lat, lng }: LatLng, timeMs: number): WeatherHere {
  const origin = { source: 'forecast', fetchedAt, ...(grid.isBridged && { isBridged: true }) } as const;
  const known = <T>(value: T | null): Known<T> | null => (value === null ? null : { value, ...origin });
  return {
    wind: known(grid.getWindAt(lat, lng, timeMs)),
    sea: known(grid.getWavesAt(lat, lng, timeMs)),
    current: known(grid.getCurrentAt(lat, lng, timeMs)),
    seaLevel: known(grid.getAmountAt('seaLevel', lat, lng, timeMs)),
    pressure: known(grid.getPressureAt(lat, lng, timeMs)),
    rain: known(grid.getAmountAt('rain', lat, lng, timeMs)),
  };
}

function inClimate(climatology: Climatology, { lat, lng }: LatLng, timeMs: number): WeatherHere {
  const month = climateAt(climatology, lat, lng, new Date(timeMs).getUTCMonth() + 1);
  if (!month) return NOTHING;
  const known = <T>(value: T): Known<T> => ({ value, source: 'climate', fetchedAt: null });
  return {
    ...NOTHING,
    wind: known({ speed: month.windSpeed, direction: month.windDirection, gust: null }),
    sea: known({ height: month.waveHeight }),
    current: known({ velocity: month.currentSpeed, direction: month.currentDirection }),
  };
}
