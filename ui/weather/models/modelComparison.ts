import * as v from 'valibot';
import { FORECAST_PATH } from '../../../common/pointForecastRequests';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { utcMs } from '../../../common/utcTime';
import { type Hourly, HourlyResponses, seriesOf } from '../../core/net/hourlyResponse';

/** The service's names of the fields. Speeds are in knots, pressures in hPa, directions are those that the wind comes from. */
const FIELDS = {
  windSpeed: 'wind_speed_10m',
  windDir: 'wind_direction_10m',
  windGust: 'wind_gusts_10m',
  pressure: 'pressure_msl',
} as const;
export type ModelField = keyof typeof FIELDS;

/** The hourly values of one model; null where it has none. */
export interface ModelSeries extends Record<ModelField, (number | null)[]> {
  /** Null if only one of the requested models has data, because the service then doesn't name it. */
  modelId: string | null;
}

/** The forecasts of several models for one place. */
export interface ModelComparison {
  /** Epoch milliseconds, one an hour. */
  times: number[];
  /** The models with data for this place. */
  models: ModelSeries[];
}

const DAYS = 7;

/** The part of a request that names its places. */
export function placesQuery(places: readonly LatLng[], decimals = 3): string {
  const join = (degrees: number[]) => degrees.map((value) => Number(value.toFixed(decimals))).join();
  const lats = places.map(({ lat }) => lat);
  const lngs = places.map(({ lng }) => foldLongitude(lng));
  return `latitude=${join(lats)}&longitude=${join(lngs)}`;
}

/** Request for the hourly forecasts of several models at several places. */
export const comparisonPath = (places: readonly LatLng[], modelIds: readonly string[]) =>
  `${FORECAST_PATH}?${placesQuery(places)}&models=${modelIds.join()}` +
  `&hourly=${Object.values(FIELDS).join()}&wind_speed_unit=kn&forecast_days=${DAYS}&timezone=UTC`;

function comparisonOf(hourly: Hourly): ModelComparison {
  const suffixes = Object.keys(hourly).flatMap((name) =>
    name.startsWith(FIELDS.windSpeed) ? [name.slice(FIELDS.windSpeed.length)] : [],
  );
  const models = suffixes.map(
    (suffix): ModelSeries => ({
      modelId: suffix.slice(1) || null,
      windSpeed: seriesOf(hourly, FIELDS.windSpeed + suffix),
      windDir: seriesOf(hourly, FIELDS.windDir + suffix),
      windGust: seriesOf(hourly, FIELDS.windGust + suffix),
      pressure: seriesOf(hourly, FIELDS.pressure + suffix),
    }),
  );
  const hasData = ({ windSpeed, pressure }: ModelSeries) =>
    windSpeed.some((speed) => speed !== null) || pressure.some((hPa) => hPa !== null);
  return { times: hourly.time.map(utcMs), models: models.filter(hasData) };
}

/** Parses the response to one record for each place; an empty list if no model has data for any of them. */
export const ModelComparisons = v.pipe(
  HourlyResponses,
  v.transform((answers) => {
    const comparisons = answers.map(comparisonOf);
    return comparisons.some(({ models }) => models.length > 0) ? comparisons : [];
  }),
);
