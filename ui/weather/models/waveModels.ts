import * as v from 'valibot';
import { MARINE_PATH } from '../../../common/pointForecastRequests';
import type { LatLng } from '../../../common/sphere';
import { utcMs } from '../../../common/utcTime';
import { type Hourly, HourlyResponses, seriesOf } from '../../core/net/hourlyResponse';
import { placesQuery } from './modelComparison';
import { modelSpreadStats, type SpreadStats } from './modelSpread';

/** Wave models by the marine service's ids. */
export const WAVE_MODEL_LABELS: Readonly<Record<string, string>> = {
  ecmwf_wam025: 'ECMWF WAM',
  ncep_gfswave025: 'GFS Wave',
  dwd_gwam: 'DWD GWAM',
};

const HEIGHT_SERIES = 'wave_height';

/** Hourly values of one model, null where it has none: metres, seconds, and degrees that the waves come from. */
export interface WaveModel {
  /** Null if only one model has data, because the service then doesn't name it. */
  id: string | null;
  height: readonly (number | null)[];
  period: readonly (number | null)[];
  direction: readonly (number | null)[];
}

/** The forecasts of several wave models for one place. */
export interface WaveEnsemble {
  /** Epoch milliseconds, one an hour. */
  times: readonly number[];
  /** The models with data for this place. */
  models: readonly WaveModel[];
}

/** Request for all models at several places. */
export const waveModelsPath = (places: readonly LatLng[]) =>
  `${MARINE_PATH}?${placesQuery(places)}&models=${Object.keys(WAVE_MODEL_LABELS).join()}` +
  `&hourly=${HEIGHT_SERIES},wave_period,wave_direction&forecast_days=7&timezone=UTC`;

function ensembleOf(hourly: Hourly): WaveEnsemble {
  const models = [null, ...Object.keys(WAVE_MODEL_LABELS)].map((id): WaveModel => {
    const series = (name: string) => seriesOf(hourly, id === null ? name : `${name}_${id}`);
    return {
      id,
      height: series(HEIGHT_SERIES),
      period: series('wave_period'),
      direction: series('wave_direction'),
    };
  });
  const hasData = ({ height }: WaveModel) => height.some((metres) => metres !== null);
  return { times: hourly.time.map(utcMs), models: models.filter(hasData) };
}

/** Parses the response to one record for each place; an empty list if no model has data for any of them. */
export const WaveEnsembles = v.pipe(
  HourlyResponses,
  v.transform((answers) => {
    const ensembles = answers.map(ensembleOf);
    return ensembles.some(({ models }) => models.length > 0) ? ensembles : [];
  }),
);

export type WaveConfidence = 'high' | 'medium' | 'low';

const confidenceIn = (spreadM: number): WaveConfidence =>
  spreadM < 0.5 ? 'high' : spreadM < 1.5 ? 'medium' : 'low';

/** The models' agreement over some hours. */
export interface WaveAgreement {
  /** Where the models differ most. */
  confidence: WaveConfidence;
  /** Number of hours for which at least two models have a value. */
  hours: number;
  /** Mean wave height. */
  meanM: number;
  /** The highest waves of an hour, as a mean of the models. */
  highestM: number;
  /** Mean difference between the highest and the lowest model. */
  spreadM: number;
  /** Largest such difference. */
  maxSpreadM: number;
  models: readonly { id: string | null; stats: SpreadStats }[];
}

const meanOf = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;

/** Compares the models in all hours for which at least two have a value; null if there are none. */
export function waveAgreement(
  { times, models }: WaveEnsemble,
  fromMs: number,
  toMs: number,
): WaveAgreement | null {
  const hours = times.flatMap((time, hour) => (time >= fromMs && time < toMs ? [hour] : []));
  const compared = hours.flatMap((hour) => {
    const stats = modelSpreadStats(models.flatMap(({ height }) => height[hour] ?? []));
    return stats && stats.count > 1 ? [stats] : [];
  });
  if (compared.length === 0) return null;
  const spreads = compared.map(({ spread }) => spread);
  const means = compared.map(({ mean }) => mean);
  const maxSpreadM = Math.max(...spreads);
  return {
    confidence: confidenceIn(maxSpreadM),
    hours: compared.length,
    meanM: meanOf(means),
    highestM: Math.max(...means),
    spreadM: meanOf(spreads),
    maxSpreadM,
    models: models.flatMap(({ id, height }) => {
      const stats = modelSpreadStats(hours.flatMap((hour) => height[hour] ?? []));
      return stats ? [{ id, stats }] : [];
    }),
  };
}
