import type { LatLng } from '../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import type { ManyPointsProgress } from '../core/net/manyPoints';
import { loadClimatology } from '../geo/climate/climatology';
import { forecastForPassage } from '../weather/areas/useForecastAreas';
import { judgingOnHand } from '../weather/at/weatherAt';
import { weatherOnHand } from '../weather/at/weatherOnHand';
import { type GribFile, gribMadeAtMs, gribStepValidTimeMs } from '../weather/grib/decode/gribFile';
import { withClimateCurrents } from '../weather/passage/climateCurrents';
import { buildClimateGrid } from '../weather/passage/climateGrid';
import { withForecastsOnHand } from '../weather/passage/forecastsInGrid';
import { coversWay, gribToWeatherGrid } from '../weather/passage/gribWeatherGrid';
import type { SeaRoom } from '../weather/passage/lattice';
import type { WeatherGrid } from '../weather/passage/weatherGrid';

export type WeatherSource = 'grib' | 'climatology' | 'api';

/** Departures farther ahead are routed by the climate. */
const CLIMATOLOGY_HORIZON_MS = 7 * DAY_MS;

/** A gale on the way may have to pass first. */
const DAYS_TO_WAIT = 3;

/** What the next run will ask first. */
export function weatherSourceFor(gribFile: GribFile | null, departure: number, now: number): WeatherSource {
  if (gribFile && gribFile.timeSteps.length > 0) return 'grib';
  return departure - now > CLIMATOLOGY_HORIZON_MS ? 'climatology' : 'api';
}

/** For each leg of a passage the ways by water, the shortest first. */
export type Legs = readonly (readonly (readonly LatLng[])[])[];

export interface PassageWeather {
  grid: WeatherGrid;
  /** The ways that it covers. */
  legs: Legs;
  source: WeatherSource;
  /** There is a file, but it doesn't cover the passage or has no wind. */
  gribLeftOut: boolean;
  /** When the forecast came, or the oldest part of a file was made; null for the climate. */
  fetchedAt: number | null;
  /** The name of the file. */
  filename?: string;
  /** The file or the fetched area that it was read from: out of the same one comes the same weather. */
  forecast?: object;
}

/** Of what a file tells of a passage, the oldest. */
function madeAtMs(file: GribFile, departure: number, hours: number): number {
  const steps = file.timeSteps.filter((step) => {
    const time = gribStepValidTimeMs(step);
    return time >= departure && time <= departure + hours * HOUR_MS;
  });
  return Math.min(...(steps.length > 0 ? steps : file.timeSteps).map((step) => gribMadeAtMs(file, step)));
}

export interface WeatherRequest {
  legs: Legs;
  gribFile: GribFile | null;
  departure: number;
  /** How long the passage may take. */
  hours: number;
  now: number;
  /** How far round the ways the forecast is asked for. A file and the climate give what they have. */
  room?: SeaRoom;
}

/** How many days of forecast a passage wants that takes so long. */
export const forecastDaysFor = (hours: number, untilDepartureMs = 0) =>
  (untilDepartureMs + hours * HOUR_MS) / DAY_MS + DAYS_TO_WAIT;

/** The best weather there is for a passage: the sailor's file, the forecast, or the climate far ahead. */
export async function passageWeather(
  { legs, gribFile, departure, hours, now, room }: WeatherRequest,
  signal: AbortSignal,
  onProgress: (progress: ManyPointsProgress) => void,
): Promise<PassageWeather> {
  const month = new Date(departure).getMonth() + 1;
  const climatology = await loadClimatology();
  // A way that leaves the file is no reason to do without it, as long as there is another.
  const inFile = legs.map((ways) => ways.filter((way) => gribFile && coversWay(gribFile, way)));
  const fromFile =
    gribFile &&
    inFile.every((ways) => ways.length > 0) &&
    (await gribToWeatherGrid(gribFile, inFile.flat(2), departure));
  if (fromFile) {
    const withForecasts = await withForecastsOnHand(fromFile, judgingOnHand(weatherOnHand(), now));
    const grid = await withClimateCurrents(withForecasts, climatology, month);
    return {
      grid,
      legs: inFile,
      source: 'grib',
      gribLeftOut: false,
      fetchedAt: madeAtMs(gribFile, departure, hours),
      filename: gribFile.filename,
      forecast: gribFile,
    };
  }
  const around = legs.flat(2);
  const gribLeftOut = gribFile !== null && gribFile.timeSteps.length > 0;
  if (weatherSourceFor(null, departure, now) === 'climatology') {
    const grid = await buildClimateGrid(climatology, around, departure, month);
    return { grid, legs, source: 'climatology', gribLeftOut, fetchedAt: null };
  }
  const days = forecastDaysFor(hours, departure - now);
  const forecast = await forecastForPassage(around, days, { room, signal, onProgress });
  const grid = await withClimateCurrents(forecast.grid, climatology, month);
  return { grid, legs, source: 'api', gribLeftOut, fetchedAt: forecast.fetchedAt, forecast: forecast.grid };
}
