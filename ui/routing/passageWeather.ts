import type { LatLng } from '../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import type { ManyPointsProgress } from '../core/net/manyPoints';
import { ratePause } from '../core/net/rateLimitedFetch';
import { loadClimatology } from '../geo/climate/climatology';
import { resampleRouteEveryNm } from '../planning/routes/alongRoute';
import { forecastForPassage } from '../weather/areas/useForecastAreas';
import { getLoadedWeather } from '../weather/at/getLoadedWeather';
import { loadedWeatherForWarnings, oldestOf, originsOf, weatherAt } from '../weather/at/weatherAt';
import { type GribFile, gribMadeAtMs } from '../weather/grib/decode/gribFile';
import { withClimateCurrents } from '../weather/passage/climateCurrents';
import { buildClimateGrid } from '../weather/passage/climateGrid';
import { withCachedForecasts } from '../weather/passage/forecastsInGrid';
import { coversRoute, gribToWeatherGrid } from '../weather/passage/gribWeatherGrid';
import type { SeaRoom } from '../weather/passage/lattice';
import type { WeatherGrid } from '../weather/passage/weatherGrid';
import type { IsochroneResult, RoutedRoute } from './isochroneResult';

/** Where the weather of a routing run comes from: the sailor's GRIB file, climate data, or the forecast service. */
export type WeatherSource = 'grib' | 'climatology' | 'api';

/** For a departure farther ahead than this, climate data is used in place of a forecast. */
const CLIMATOLOGY_HORIZON_MS = 7 * DAY_MS;

/** Whether a forecast on board reaches to the end of a passage, as after a comparison with earlier departures. */
export const isForecastOnBoard = (way: readonly LatLng[], departure: number, hours: number) =>
  [way[0], way.at(-1)].every((place) =>
    [departure, departure + hours * HOUR_MS].every(
      (time) => place && weatherAt(getLoadedWeather(), place, time).wind,
    ),
  );

/** Extra days of forecast, because the boat may have to wait for a gale to pass. */
const EXTRA_DAYS = 3;

/** The source that the next run will try first. */
export function weatherSourceFor(gribFile: GribFile | null, departure: number, now: number): WeatherSource {
  if (gribFile && gribFile.timeSteps.length > 0) return 'grib';
  return departure - now > CLIMATOLOGY_HORIZON_MS ? 'climatology' : 'api';
}

/** For each leg of a passage the ways by water, sorted by length. */
export type Legs = readonly (readonly (readonly LatLng[])[])[];

/** The weather for a routing run. */
export interface PassageWeather {
  grid: WeatherGrid;
  /** The ways that the grid covers. */
  legs: Legs;
  source: WeatherSource;
  /** The sailor has a GRIB file, but it doesn't cover the passage or has no wind. */
  gribLeftOut: boolean;
  /** When the forecast was fetched, or the oldest part of a GRIB file was made; null for climate data. */
  fetchedAt: number | null;
  /** Name of the GRIB file. */
  filename?: string;
  /** When an old GRIB file was made that this newer forecast replaces. */
  replacedFileAt?: number;
  /** The GRIB file or the fetched forecast behind the grid. Routes computed with it are cached under this object. */
  forecast?: object;
}

/** Age from which a GRIB file is old: models run every six hours, so there is a newer forecast. */
const OLD_FILE_MS = 12 * HOUR_MS;

/** When an old GRIB file was made; null if the weather isn't from one. */
export const oldFileAt = ({ source, fetchedAt }: PassageWeather, now: number): number | null =>
  source === 'grib' && fetchedAt !== null && now - fetchedAt > OLD_FILE_MS ? fetchedAt : null;

/** Distance and time between the places and hours whose weather is looked up for its age. */
const AGE_STEP_NM = 60;
const AGE_STEP_HOURS = 12;

/**
 * When the oldest wind and sea that the boat can meet were made. In a merged file the new run of one area can lie beside an old
 * one.
 */
function madeAtMs(file: GribFile, legs: Legs, departure: number, hours: number): number {
  const places = legs.flatMap((ways) => ways.flatMap((way) => resampleRouteEveryNm(way, AGE_STEP_NM)));
  const times = Array.from(
    { length: hours / AGE_STEP_HOURS + 1 },
    (_, i) => departure + i * AGE_STEP_HOURS * HOUR_MS,
  );
  const weather = places.flatMap((place) =>
    times.map((time) => weatherAt({ file, areas: [], points: [] }, place, time)),
  );
  const oldestMs = oldestOf(weather.flatMap(({ wind, sea }) => [wind, sea]));
  return oldestMs ?? Math.min(...file.timeSteps.map((step) => gribMadeAtMs(file, step)));
}

export interface WeatherRequest {
  legs: Legs;
  gribFile: GribFile | null;
  departure: number;
  /** Time from the departure until the latest possible arrival, for which the weather is needed. */
  hours: number;
  now: number;
  /** Size of the area round the ways that the forecast is fetched for. Ignored for a file and for climate data. */
  room?: SeaRoom;
}

/** Number of forecast days for a passage of this duration. */
export const forecastDaysFor = (hours: number, untilDepartureMs = 0) =>
  (untilDepartureMs + hours * HOUR_MS) / DAY_MS + EXTRA_DAYS;

/** Whether a grid has a wind somewhere whose gusts it doesn't know. */
const lacksGusts = ({ series: { windSpeed, windGust } }: WeatherGrid): boolean =>
  windSpeed?.some((knots, i) => !Number.isNaN(knots) && Number.isNaN(windGust?.[i] ?? Number.NaN)) ?? false;

/** Maximum time for fetching the gusts that a GRIB file lacks. Without them they are estimated, and no departure is a GO. */
const MAX_GUST_WAIT_MS = 30_000;

/** Fetches the forecast around a passage, from which the grid of a GRIB file then takes its gusts. */
async function fetchGusts(
  around: readonly LatLng[],
  days: number,
  signal: AbortSignal,
  onProgress: (progress: ManyPointsProgress) => void,
): Promise<void> {
  if (ratePause('openMeteo')) return;
  const inTime = AbortSignal.any([signal, AbortSignal.timeout(MAX_GUST_WAIT_MS)]);
  await forecastForPassage(around, days, { signal: inTime, onProgress }).catch(() => signal.throwIfAborted());
}

/**
 * Loads the best weather for a passage: from the sailor's file, else the forecast, or climate data for a distant
 * departure.
 */
export async function passageWeather(
  { legs, gribFile, departure, hours, now, room }: WeatherRequest,
  signal: AbortSignal,
  onProgress: (progress: ManyPointsProgress) => void,
): Promise<PassageWeather> {
  const climatology = await loadClimatology();
  // The file is used if it covers at least one way of each leg. The other ways are left out.
  const inFile = legs.map((ways) => ways.filter((way) => gribFile && coversRoute(gribFile, way)));
  const fromFile =
    gribFile &&
    inFile.every((ways) => ways.length > 0) &&
    (await gribToWeatherGrid(gribFile, inFile.flat(2), departure));
  if (fromFile) {
    if (lacksGusts(fromFile) && weatherSourceFor(null, departure, now) === 'api')
      await fetchGusts(inFile.flat(2), forecastDaysFor(hours, departure - now), signal, onProgress);
    const withForecasts = await withCachedForecasts(
      fromFile,
      loadedWeatherForWarnings(getLoadedWeather(), now),
    );
    const grid = await withClimateCurrents(withForecasts, climatology);
    return {
      grid,
      legs: inFile,
      source: 'grib',
      gribLeftOut: false,
      fetchedAt: madeAtMs(gribFile, inFile, departure, hours),
      filename: gribFile.filename,
      // The next run may know the gusts that this one had to estimate.
      forecast: lacksGusts(withForecasts) ? grid : gribFile,
    };
  }
  const around = legs.flat(2);
  const gribLeftOut = gribFile !== null && gribFile.timeSteps.length > 0;
  const isTooFarAhead = weatherSourceFor(null, departure, now) === 'climatology';
  if (isTooFarAhead && !isForecastOnBoard(around, departure, hours)) {
    const grid = await buildClimateGrid(climatology, around, departure);
    return { grid, legs, source: 'climatology', gribLeftOut, fetchedAt: null };
  }
  const days = forecastDaysFor(hours, departure - now);
  const forecast = await forecastForPassage(around, days, { room, signal, onProgress });
  const grid = await withClimateCurrents(forecast.grid, climatology);
  return { grid, legs, source: 'api', gribLeftOut, fetchedAt: forecast.fetchedAt, forecast: forecast.grid };
}

/** The forecast of the service in place of an old GRIB file; null if it isn't newer. */
export async function newerThanFile(
  request: WeatherRequest,
  replacedFileAt: number,
  signal: AbortSignal,
): Promise<PassageWeather | null> {
  const weather = await passageWeather({ ...request, gribFile: null }, signal, () => {});
  const isNewer = weather.source === 'api' && (weather.fetchedAt ?? 0) > replacedFileAt;
  return isNewer ? { ...weather, replacedFileAt } : null;
}

/** The sources of what a run tells: the weather that it was searched in, and that on board along the ways that it has found. */
export function originOfRun(
  { source, filename, fetchedAt }: PassageWeather,
  routes: readonly RoutedRoute[],
  now: number,
): Pick<IsochroneResult, 'forecastAt' | 'reckonedIn'> {
  const onHand = loadedWeatherForWarnings(getLoadedWeather(), now);
  const told = routes.flatMap(({ points }) =>
    points.flatMap((point) => {
      const { wind, sea } = weatherAt(onHand, point, point.time);
      return [wind, sea];
    }),
  );
  const searchedIn = source === 'grib' ? 'file' : 'forecast';
  const toldBy = originsOf(source === 'climatology' ? [] : told)
    .filter((origin) => origin.source !== searchedIn)
    .map((origin) => ({
      filename: origin.source === 'file' ? onHand.file?.filename : undefined,
      at: origin.fetchedAt ?? now,
    }));
  return { forecastAt: fetchedAt ?? undefined, reckonedIn: { source, filename, toldBy } };
}
