import { type LatLng, longitudeDifference } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import {
  type ForecastPoint,
  hourAt,
  seaFetchedAt,
  seaHourAt,
  seaValueAt,
} from '../../core/net/forecastPoint';
import { type ForecastArea, SAME_RUN_MS } from '../areas/forecastArea';
import { type GribField, type GribFile, type GribPoint, gribMadeAtMs } from '../grib/decode/gribFile';
import type { Current, WaveState, Wind } from '../passage/weatherGrid';
import { readGribAt } from './readGribAt';

/** Sources of weather, best first: the sailor's GRIB file and the fetched forecasts. */
export type WeatherSource = 'file' | 'forecast';

/** A value with its source. `fetchedAt` is null where the age doesn't matter. */
export interface WeatherValue<T> {
  value: T;
  source: WeatherSource;
  fetchedAt: number | null;
  /** `fetchedAt` is the time of the model run, as in an imported file. The run was published hours later. */
  isRunTime?: boolean;
  /** Some hours were missing in its forecast and are interpolated. */
  isBridged?: boolean;
}

/** The wind. Speed and direction come from one source, the gusts from the next one if that lacks them. */
export interface WindValue extends WeatherValue<Wind> {
  /** Source and age of the gusts, if they come from another source than the wind. */
  gustOrigin?: Origin;
}

/** The weather of one place and time. Null means unknown, never calm. */
export interface WeatherHere {
  wind: WindValue | null;
  sea: WeatherValue<WaveState> | null;
  current: WeatherValue<Current> | null;
  /** Metres above mean sea level. */
  seaLevel: WeatherValue<number> | null;
  /** Hectopascals at sea level. */
  pressure: WeatherValue<number> | null;
  /** Millimetres in an hour. */
  rain: WeatherValue<number> | null;
}

/** The weather of one hour at a place. */
export interface WeatherHour extends WeatherHere {
  timeMs: number;
}

/** All weather data that are loaded at present. `weatherAt` looks in them. A missing source is null or empty. */
export interface LoadedWeather {
  file: GribFile | null;
  /** Forecasts of areas, best first. */
  areas: readonly ForecastArea[];
  /** Forecasts of single places. */
  points: Iterable<ForecastPoint>;
  /**
   * The current time in epoch milliseconds, set by `loadedWeatherForWarnings`. Newer weather then takes precedence over better
   * sources.
   */
  warningsAtMs?: number;
}

/**
 * The same data for code that warns of danger or reports "no danger". The chart shows the sailor's GRIB file however old it
 * is; for warnings a forecast of a later model run replaces the file wherever it covers the place and hour.
 */
export const loadedWeatherForWarnings = (loadedWeather: LoadedWeather, nowMs: number): LoadedWeather => ({
  ...loadedWeather,
  warningsAtMs: nowMs,
});

export const NOTHING_KNOWN: WeatherHere = {
  wind: null,
  sea: null,
  current: null,
  seaLevel: null,
  pressure: null,
  rain: null,
};

/** The weather of a place and time, each value from the best source that has it. */
export function weatherAt(loadedWeather: LoadedWeather, place: LatLng, timeMs: number): WeatherHere {
  const { file, areas } = loadedWeather;
  const points = pointsNear(loadedWeather, place, timeMs);
  const isSamePlace = (point: ForecastPoint) => degreesBetween(point, place) < SAME_PLACE_DEG;
  const weatherInPoints = (some: readonly ForecastPoint[]) =>
    some.map((point) => weatherInPoint(point, timeMs));
  const sources = [
    ...(file ? [weatherInFile(file, place, timeMs)] : []),
    ...weatherInPoints(points.filter(isSamePlace)),
    ...areas.filter(isFineArea).map((area) => weatherInArea(area, place, timeMs)),
    ...weatherInPoints(points.filter((point) => !isSamePlace(point))),
    ...areas.filter((area) => !isFineArea(area)).map((area) => weatherInArea(area, place, timeMs)),
  ];
  if (sources.length === 0) return NOTHING_KNOWN; // the usual case beyond the forecasts
  const betterValue = betterOf(loadedWeather);
  const best: Best = (read, isWanted = () => true) =>
    sources.reduce<ReturnType<typeof read>>((bestSoFar, source) => {
      const next = read(source);
      return next && isWanted(next.value) ? betterValue(bestSoFar, next) : bestSoFar;
    }, null);
  return {
    wind: bestWind(best),
    sea: bestSea(best),
    current: best(({ current }) => current),
    seaLevel: best(({ seaLevel }) => seaLevel),
    pressure: best(({ pressure }) => pressure),
    rain: best(({ rain }) => rain),
  };
}

/** Finds the best value among all sources, or the best of those that `isWanted` accepts. */
type Best = <T>(
  read: (source: WeatherHere) => WeatherValue<T> | null,
  isWanted?: (value: T) => boolean,
) => WeatherValue<T> | null;

/** The best wind. If its source lacks gusts, they come from the next one that has them, and are never below the wind. */
function bestWind(best: Best): WindValue | null {
  const wind = best((source) => source.wind);
  if (!wind || wind.value.gust !== null) return wind;
  const gusty = best(
    (source) => source.wind,
    ({ gust }) => gust !== null,
  );
  if (!gusty) return wind;
  const { value, ...gustOrigin } = gusty;
  return {
    ...wind,
    value: { ...wind.value, gust: Math.max(value.gust ?? 0, wind.value.speed) },
    gustOrigin,
  };
}

/** The seas of which a `WaveState` consists beside the total. Height, direction and period of one sea stay together. */
const SEAS = [
  ['windWaveHeight', 'windWaveDirection', 'windWavePeriod'],
  ['swellHeight', 'swellDirection', 'swellPeriod', 'swellPeakPeriod'],
  ['swell2Height', 'swell2Direction', 'swell2Period'],
] as const satisfies (keyof WaveState)[][];

/** The best waves. Wind waves and swells that their source lacks come from the next one that has them. */
function bestSea(best: Best): WeatherValue<WaveState> | null {
  const readSea = (source: WeatherHere) => source.sea;
  const preferred = best(readSea);
  if (!preferred) return null;
  // Without a period nobody can tell whether the sea is steep. So the next source that has one is used, unless its sea is lower.
  const withPeriod =
    preferred.value.period === undefined
      ? best(readSea, ({ period, height }) => period !== undefined && height >= preferred.value.height)
      : null;
  const sea = withPeriod ?? preferred;
  const missing = SEAS.flatMap(([height, ...others]) => {
    const source =
      sea.value[height] === undefined ? best(readSea, (waves) => waves[height] !== undefined) : null;
    return source ? [height, ...others].map((part) => [part, source.value[part]] as const) : [];
  });
  return missing.length > 0 ? { ...sea, value: { ...sea.value, ...Object.fromEntries(missing) } } : sea;
}

/** Maximum time from a model run until the services have published it. An imported file has the date of its run. */
const RUN_DELAY_MS = 12 * HOUR_MS;

/** A forecast that was fetched at most so long after a value's date can come from the same model run. */
const sameRunMs = ({ isRunTime }: Origin) => (isRunTime ? RUN_DELAY_MS : SAME_RUN_MS);

/** Returns the function that chooses between the values of two sources, of which `best` is the better source. */
function betterOf({ warningsAtMs }: LoadedWeather) {
  return <T>(best: WeatherValue<T> | null, next: WeatherValue<T> | null): WeatherValue<T> | null => {
    if (!best || !next || warningsAtMs === undefined) return best ?? next;
    if (best.fetchedAt === null || next.fetchedAt === null) return best;
    const newerByMs =
      comparableTime(next.fetchedAt, warningsAtMs) - comparableTime(best.fetchedAt, warningsAtMs);
    // A recent value is replaced only by one of a later model run, an old value by anything newer.
    const isOvertaken = newerByMs > (allowsAllClear(best, warningsAtMs) ? sameRunMs(best) : 0);
    return isOvertaken ? next : best;
  };
}

/** The weather of a place hour by hour. Unknown hours are included. */
export function hourlyWeather(
  loadedWeather: LoadedWeather,
  place: LatLng,
  fromMs: number,
  count: number,
): WeatherHour[] {
  const points = [...loadedWeather.points].filter((point) => degreesBetween(point, place) <= POINT_REACH_DEG);
  const near = { ...loadedWeather, points };
  return Array.from({ length: count }, (_, i) => {
    const timeMs = fromMs + i * HOUR_MS;
    return { timeMs, ...weatherAt(near, place, timeMs) };
  });
}

/** The weather of a place hour by hour, from the first hour with a known wind to the last. */
export function trimmedHourlyWeather(
  loadedWeather: LoadedWeather,
  place: LatLng,
  fromMs: number,
  count: number,
): WeatherHour[] {
  const hours = hourlyWeather(loadedWeather, place, fromMs, count);
  const isKnown = ({ wind }: WeatherHour) => wind !== null;
  return hours.slice(hours.findIndex(isKnown), hours.findLastIndex(isKnown) + 1);
}

/** Whether these values are all known, and so new that no later model run can have been published. */
export const isUpToDate = (values: readonly (Origin | null)[], nowMs: number): boolean =>
  values.every(
    (value) =>
      value !== null && allowsAllClear(value, nowMs) && nowMs - (value.fetchedAt ?? 0) < sameRunMs(value),
  );

/** Whether a GRIB file has these parts of a place's weather at a time, and is so new that no forecast has to be fetched. */
export function fileCovers(
  file: GribFile | null,
  place: LatLng,
  timeMs: number,
  parts: readonly (keyof WeatherHere)[],
  nowMs = Date.now(),
): boolean {
  const weather = file && weatherInFile(file, place, timeMs);
  const values = parts.map((part) => weather?.[part] ?? null);
  return isUpToDate(values, nowMs);
}

/** Age from which weather counts as old. Views then highlight the age. */
export const OLD_AFTER_MS = DAY_MS;

/**
 * A fetch time for comparing ages. One in the future was stored before the clock was set back: its age is unknown, so it counts
 * as the oldest.
 */
const comparableTime = (fetchedAt: number, nowMs: number) =>
  fetchedAt > nowMs + HOUR_MS ? Number.NEGATIVE_INFINITY : fetchedAt;

/** Whether weather fetched at that time is more than a day old. False without a fetch time. */
export const isOldWeather = (fetchedAt: number | null, nowMs: number) =>
  fetchedAt !== null && nowMs - comparableTime(fetchedAt, nowMs) > OLD_AFTER_MS;

/** Whether a value is recent enough to report "no danger". Old weather can only raise warnings. */
export const allowsAllClear = (value: Pick<Origin, 'fetchedAt'> | null, nowMs: number): boolean =>
  value !== null && value.fetchedAt !== null && !isOldWeather(value.fetchedAt, nowMs);

/** Source and age of a wind's gusts; null if they are unknown. */
export const gustOriginOf = (wind: WindValue | null): Origin | null =>
  wind === null || wind.value.gust === null ? null : (wind.gustOrigin ?? wind);

/** Whether the wind is known from a recent forecast, but its gusts aren't. */
export const lacksGusts = ({ wind }: WeatherHere, nowMs: number): boolean =>
  allowsAllClear(wind, nowMs) && !allowsAllClear(gustOriginOf(wind), nowMs);

/** Fetch time of the oldest value; null if none of the values has one. */
export function oldestOf(values: readonly (WeatherValue<unknown> | null)[]): number | null {
  const times = values.flatMap((weatherValue) => weatherValue?.fetchedAt ?? []);
  return times.length > 0 ? Math.min(...times) : null;
}

/** Source and age of a value, without the value. */
export type Origin = Omit<WeatherValue<unknown>, 'value'>;

/** The sources of some values: each once, with the age of its oldest value. */
export function originsOf(values: readonly ((Origin & Pick<WindValue, 'gustOrigin'>) | null)[]): Origin[] {
  const origins = new Map<WeatherSource, Origin>();
  for (const origin of values.flatMap((value) => [value, value?.gustOrigin])) {
    if (!origin) continue;
    const { source, fetchedAt } = origin;
    const before = origins.get(source);
    const oldest = before?.fetchedAt ?? Number.POSITIVE_INFINITY;
    const isBridged = origin.isBridged || before?.isBridged;
    origins.set(source, {
      source,
      fetchedAt: fetchedAt === null ? null : Math.min(oldest, fetchedAt),
      ...(isBridged && { isBridged }),
    });
  }
  return [...origins.values()];
}

/** The weather in a file. In a merged one each value comes from the newest run that has it. */
const weatherInFile = (file: GribFile, place: LatLng, timeMs: number): WeatherHere =>
  (file.mergedFrom ?? [file])
    .map((part) => weatherInOneFile(part, place, timeMs))
    .reduce((newest, older) => ({
      wind: newest.wind ?? older.wind,
      sea: newest.sea ?? older.sea,
      current: newest.current ?? older.current,
      seaLevel: newest.seaLevel ?? older.seaLevel,
      pressure: newest.pressure ?? older.pressure,
      rain: null,
    }));

function weatherInOneFile(file: GribFile, place: LatLng, timeMs: number): WeatherHere {
  const readField = readGribAt(file, place, timeMs);
  const from = <T>(field: GribField, pick: (point: GribPoint) => T | null): WeatherValue<T> | null => {
    const reading = readField(field);
    const value = reading && pick(reading.point);
    if (!reading || value === null) return null;
    const isRunTime = file.fetchedAt === undefined;
    return { value, source: 'file', fetchedAt: gribMadeAtMs(file, reading.step, field), isRunTime };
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

/** Waves under the names that GRIB points and the forecasts of single places share. */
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

const { height: _, ...OTHER_WAVE_NAMES } = WAVE_NAMES;
const WAVE_PARTS = Object.entries(OTHER_WAVE_NAMES) as [keyof typeof OTHER_WAVE_NAMES, keyof Waves][];

function wavesOf(waves: Waves): WaveState | null {
  const { waveHeight } = waves;
  if (waveHeight == null) return null;
  const state: WaveState = { height: waveHeight };
  for (const [part, name] of WAVE_PARTS) state[part] = waves[name] ?? undefined;
  return state;
}

/**
 * Within this distance the forecast of a single place is preferred to that of an area. Farther off, up to `POINT_REACH_DEG`, it is
 * used where no area has the weather.
 */
const SAME_PLACE_DEG = 0.1;
/** A single place's forecast is used up to this distance, in degrees of latitude. */
export const POINT_REACH_DEG = 0.5;

/**
 * Whether the nodes of an area lie as close together as a single place's forecast reaches. The grid of a long passage is coarser: a
 * storm between its nodes is flattened.
 */
export const isFineArea = ({ grid }: ForecastArea) => grid.latStep <= 2 * POINT_REACH_DEG;

/** Distance in degrees of latitude, 60 miles each. */
const degreesBetween = (a: LatLng, b: LatLng) =>
  Math.hypot(a.lat - b.lat, longitudeDifference(a.lng, b.lng) * Math.cos((a.lat * Math.PI) / 180));

const rowsByPoints = new WeakMap<object, Map<number, ForecastPoint[]>>();

/**
 * The forecasts within reach of a latitude, indexed by its whole degree: a passage makes thousands of lookups among hundreds
 * of points.
 */
function pointsInRow(points: Iterable<ForecastPoint>, lat: number): readonly ForecastPoint[] {
  let rows = rowsByPoints.get(points);
  if (!rows) {
    rows = new Map();
    for (const point of points) {
      const lastRow = Math.floor(point.lat + POINT_REACH_DEG);
      for (let row = Math.floor(point.lat - POINT_REACH_DEG); row <= lastRow; row++)
        rows.set(row, [...(rows.get(row) ?? []), point]);
    }
    rowsByPoints.set(points, rows);
  }
  return rows.get(Math.floor(lat)) ?? [];
}

/** What a point's forecast can lack for an hour while that of the next point has it, and the age of that part. */
const POINT_PARTS: {
  has(point: ForecastPoint, timeMs: number): boolean;
  fetchedAt(point: ForecastPoint): number;
}[] = [
  { has: ({ hours }, timeMs) => hourAt(hours, timeMs) !== null, fetchedAt: (point) => point.fetchedAt },
  {
    has: ({ hours }, timeMs) => hourAt(hours, timeMs)?.windGust != null,
    fetchedAt: (point) => point.fetchedAt,
  },
  { has: (point, timeMs) => seaValueAt(point, 'wave_height', timeMs) !== null, fetchedAt: seaFetchedAt },
];

/**
 * The forecasts of single places to read, nearest first: for each part the nearest that has it. For warnings, also the nearest of
 * the newest forecasts if that first one is clearly older: the places along a passage shift by some miles with each calculation, so
 * forecasts of several model runs lie side by side.
 */
function pointsNear(loadedWeather: LoadedWeather, place: LatLng, timeMs: number): readonly ForecastPoint[] {
  const { warningsAtMs } = loadedWeather;
  const inReach = pointsInRow(loadedWeather.points, place.lat)
    .map((point) => ({ point, distance: degreesBetween(point, place) }))
    .filter(({ distance }) => distance <= POINT_REACH_DEG)
    .sort((a, b) => a.distance - b.distance)
    .map(({ point }) => point);
  const chosen = new Set<ForecastPoint>();
  for (const { has, fetchedAt } of POINT_PARTS) {
    const [nearest, ...others] = inReach.filter((point) => has(point, timeMs));
    if (!nearest) continue;
    chosen.add(nearest);
    if (warningsAtMs === undefined || others.length === 0) continue;
    const timeOf = (point: ForecastPoint) => comparableTime(fetchedAt(point), warningsAtMs);
    const newestMs = Math.max(...others.map(timeOf));
    const isOvertaken =
      newestMs - timeOf(nearest) > (isOldWeather(fetchedAt(nearest), warningsAtMs) ? 0 : SAME_RUN_MS);
    const newest = isOvertaken && others.find((point) => newestMs - timeOf(point) < SAME_RUN_MS);
    if (newest) chosen.add(newest);
  }
  return inReach.filter((point) => chosen.has(point));
}

/** Returns a function that adds the origin of a forecast to its values; null stays null. */
function fromForecast(fetchedAt: number, isBridged: boolean | undefined) {
  const origin = { source: 'forecast', fetchedAt, ...(isBridged && { isBridged }) } as const;
  return <T>(value: T | null): WeatherValue<T> | null => (value === null ? null : { value, ...origin });
}

function weatherInPoint(point: ForecastPoint, timeMs: number): WeatherHere {
  const hour = hourAt(point.hours, timeMs);
  const seaHour = seaHourAt(point, timeMs);
  const waves = seaHour && wavesOf(seaHour);
  const { oceanCurrentVelocity: velocity, oceanCurrentDirection: direction } = seaHour ?? {};
  const ofAir = fromForecast(point.fetchedAt, point.isBridged);
  const ofSea = fromForecast(seaFetchedAt(point), point.isSeaBridged);
  return {
    wind: hour && ofAir({ speed: hour.windSpeed, direction: hour.windDir, gust: hour.windGust }),
    sea: ofSea(waves),
    current: velocity == null || direction == null ? null : ofSea({ velocity, direction }),
    seaLevel: null,
    pressure: ofAir(hour?.pressure ?? null),
    rain: ofAir(hour?.precipitation ?? null),
  };
}

/** The forecast of an area, interpolated between its nodes and hours. */
function weatherInArea({ grid, fetchedAt }: ForecastArea, { lat, lng }: LatLng, timeMs: number): WeatherHere {
  const withOrigin = fromForecast(fetchedAt, grid.isBridged);
  return {
    wind: withOrigin(grid.getWindAt(lat, lng, timeMs)),
    sea: withOrigin(grid.getWavesAt(lat, lng, timeMs)),
    current: withOrigin(grid.getCurrentAt(lat, lng, timeMs)),
    seaLevel: withOrigin(grid.getAmountAt('seaLevel', lat, lng, timeMs)),
    pressure: withOrigin(grid.getPressureAt(lat, lng, timeMs)),
    rain: withOrigin(grid.getAmountAt('rain', lat, lng, timeMs)),
  };
}
