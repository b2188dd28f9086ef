import * as v from 'valibot';
import { FORECAST_PATH } from '../../../common/pointForecastRequests';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { utcMs } from '../../../common/utcTime';
import { type Hourly, HourlyAnswers, seriesOf } from '../../core/net/hourlyAnswer';

/** By the service's names: knots, degrees that it comes from, knots, hectopascals. */
const FIELDS = {
  windSpeed: 'wind_speed_10m',
  windDir: 'wind_direction_10m',
  windGust: 'wind_gusts_10m',
  pressure: 'pressure_msl',
} as const;
export type ModelField = keyof typeof FIELDS;

/** One value an hour; null where the model has none. */
export interface ModelSeries extends Record<ModelField, (number | null)[]> {
  /** Null where only one of those asked has data: the service then doesn't say which. */
  modelId: string | null;
}

/** What several models say of one place. */
export interface ModelComparison {
  /** Epoch milliseconds, one an hour. */
  times: number[];
  /** Those that have data here. */
  models: ModelSeries[];
}

const DAYS = 7;

const list = (places: readonly LatLng[], of: (place: LatLng) => number) =>
  places.map((place) => Number(of(place).toFixed(3))).join();

export const comparisonPath = (places: readonly LatLng[], modelIds: readonly string[]) =>
  `${FORECAST_PATH}?latitude=${list(places, ({ lat }) => lat)}` +
  `&longitude=${list(places, ({ lng }) => foldLongitude(lng))}&models=${modelIds.join()}` +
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

/** One for each place, in their order; empty when no model has anything at any of them. */
export const ModelComparisons = v.pipe(
  HourlyAnswers,
  v.transform((answers) => {
    const comparisons = answers.map(comparisonOf);
    return comparisons.some(({ models }) => models.length > 0) ? comparisons : [];
  }),
);
