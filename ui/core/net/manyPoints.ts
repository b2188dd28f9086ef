import * as v from 'valibot';
import { FORECAST_PATH, MARINE_PATH } from '../../../common/pointForecastRequests';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { utcMs } from '../../../common/utcTime';
import { TextError } from '../i18n/textError';
import { ask } from './ask';
import { isJustRenewed } from './forecastAge';
import { type Hourly, HourlyResponses, madeAtMs, seriesOf } from './hourlyResponse';
import { service } from './services';

/** What to fetch. Variables and models have the service's names; at least one of `weather` and `marine` is needed. */
export interface ManyPointsRequest {
  weather?: readonly string[];
  marine?: readonly string[];
  /** Number of days, from today 00:00 UTC; 7 when absent. */
  days?: number;
  /** Days before today to include; none when absent. */
  pastDays?: number;
  /** Weather models. By default the service chooses the best one for each point. */
  models?: readonly string[];
  /** Wave models. By default the service chooses the best one for each point. */
  marineModels?: readonly string[];
}

/** The hourly values of each variable; null where there is none. Speeds in knots. */
export type Series = Record<string, (number | null)[]>;

export interface PointSeries extends LatLng {
  /** The hours, in epoch milliseconds. */
  times: number[];
  /** The values of the first requested model that has data at this point, or of the one that the service has chosen. */
  values: Series;
  /** By model, if several have data at this point. Empty if only one has, because the service then doesn't say which. */
  byModel: Record<string, Series>;
  /** When the forecast was made or fetched. Without a network that can be days ago. */
  fetchedAt: number;
}

export interface ManyPointsProgress {
  done: number;
  total: number;
  /** Set while the request waits because the service's limit for a minute is used up. */
  waitsUntilMs?: number;
}

const NO_HOURS: Hourly = { time: [] };

const hasData = (series: Series) =>
  Object.values(series).some((values) => values.some((value) => value !== null));

/** Separates the series by model. The service adds the model's name to a series only if several have data at the point. */
function readModels(hourly: Hourly, variables: readonly string[], models: readonly string[]) {
  const named = (suffix: string) =>
    Object.fromEntries(variables.map((variable) => [variable, seriesOf(hourly, variable + suffix)]));
  const byModel = models
    .map((model) => [model, named(`_${model}`)] as const)
    .filter(([, series]) => hasData(series));
  const plain = named('');
  return {
    values: hasData(plain) ? plain : (byModel[0]?.[1] ?? plain),
    byModel: Object.fromEntries(byModel),
  };
}

/** Rearranges series to other hours; null for an hour that they don't have. */
function atTimes(series: Series, from: readonly string[], to: readonly string[]): Series {
  const indices = to.map((time) => from.indexOf(time));
  if (from.length === to.length && indices.every((index, i) => index === i)) return series;
  return Object.fromEntries(
    Object.entries(series).map(([name, values]) => [name, indices.map((index) => values[index] ?? null)]),
  );
}

/** Joins the series of both services for one point. All get the hours of the first service. */
function joinSeries(
  { lat, lng }: LatLng,
  parts: { hourly: Hourly; variables: readonly string[]; models: readonly string[] }[],
  fetchedAt: number,
): PointSeries {
  const times = parts[0]?.hourly.time ?? [];
  const point: PointSeries = {
    lat,
    lng,
    times: times.map(utcMs),
    values: {},
    byModel: {},
    fetchedAt,
  };
  for (const { hourly, variables, models } of parts) {
    const { values, byModel } = readModels(hourly, variables, models);
    Object.assign(point.values, atTimes(values, hourly.time, times));
    for (const [model, series] of Object.entries(byModel)) {
      point.byModel[model] = atTimes(series, hourly.time, times);
    }
  }
  return point;
}

/** Coordinates separated by commas, with four decimals. */
const coordinateList = (degrees: readonly number[]) =>
  degrees.map((value) => Number(value.toFixed(4))).join();

/**
 * Fetches the hourly series of many points and returns them in the same order. Waits when the service's limit per minute is
 * used up. Throws a `TextError` if any request fails, or if the limit per hour or day is used up. To get the weather even if
 * the request for the sea fails, call it once for each.
 */
export async function fetchManyPoints(
  points: readonly LatLng[],
  { weather = [], marine = [], days = 7, pastDays = 0, models = [], marineModels = [] }: ManyPointsRequest,
  signal?: AbortSignal,
  onProgress?: (progress: ManyPointsProgress) => void,
): Promise<PointSeries[]> {
  const requests = [
    { id: 'openMeteo' as const, path: FORECAST_PATH, variables: weather, models },
    { id: 'openMeteoMarine' as const, path: MARINE_PATH, variables: marine, models: marineModels },
  ].filter(({ variables }) => variables.length > 0);
  const batchSize = service('openMeteo').pointsAtATime ?? 1;
  const total = points.length;
  const series: PointSeries[] = [];
  while (series.length < total) {
    const batch = points.slice(series.length, series.length + batchSize);
    const done = series.length;
    const onWait = (waitsUntilMs: number) => onProgress?.({ done, total, waitsUntilMs });
    const results: { points: Hourly[]; fetchedAt: number }[] = [];
    for (const { id, path, variables, models: modelIds } of requests) {
      const query =
        `?latitude=${coordinateList(batch.map(({ lat }) => lat))}` +
        `&longitude=${coordinateList(batch.map(({ lng }) => foldLongitude(lng)))}` +
        `&hourly=${variables.join()}${modelIds.length > 0 ? `&models=${modelIds.join()}` : ''}` +
        `&wind_speed_unit=kn${pastDays > 0 ? `&past_days=${pastDays}` : ''}&forecast_days=${days}&timezone=UTC`;
      const schema = v.pipe(HourlyResponses, v.length(batch.length));
      const options = { signal, onWait, isLowPriority: true, skipCache: isJustRenewed() };
      const result = await ask(id, path + query, schema, options);
      if (result.phase !== 'ready') throw new TextError(('reason' in result && result.reason) || 'no data');
      results.push({ points: result.value, fetchedAt: result.fetchedAt });
    }
    batch.forEach((point, i) => {
      const parts = requests.map((request, j) => ({
        ...request,
        hourly: results[j]?.points[i] ?? NO_HOURS,
      }));
      const madeAt = results.map((result, j) =>
        madeAtMs(parts[j]?.hourly ?? NO_HOURS, result.fetchedAt, pastDays),
      );
      series.push(joinSeries(point, parts, Math.min(...madeAt)));
    });
    onProgress?.({ done: series.length, total });
  }
  return series;
}
