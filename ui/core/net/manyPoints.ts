import * as v from 'valibot';
import { FORECAST_PATH, MARINE_PATH } from '../../../common/pointForecastRequests';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { utcMs } from '../../../common/utcTime';
import { TextError } from '../i18n/textError';
import { ask } from './ask';
import { type Hourly, HourlyAnswers, seriesOf } from './hourlyAnswer';
import { service } from './services';

/** Variables by the service's names. At least one of the two lists. */
export interface ManyPointsRequest {
  weather?: readonly string[];
  marine?: readonly string[];
  /** From today 00:00 UTC; 7 when absent. */
  days?: number;
  /** Days before today, which come first; none when absent. */
  pastDays?: number;
  /** Weather models by the service's ids, and wave models. Without them the service takes its best one. */
  models?: readonly string[];
  marineModels?: readonly string[];
}

/** Each variable's values, one an hour, null where there is none. Speeds in knots. */
export type Series = Record<string, (number | null)[]>;

export interface PointSeries extends LatLng {
  /** Epoch milliseconds, one an hour. */
  times: number[];
  /** Where several models were asked, the first one with data at this point. */
  values: Series;
  /**
   * By model, where more than one of those asked has data at this point. It is empty where only one has: the
   * service then doesn't say which.
   */
  byModel: Record<string, Series>;
  /** When the service gave it. Without a network it can be days old. */
  fetchedAt: number;
}

export interface ManyPointsProgress {
  done: number;
  total: number;
  /** Set while the service's limit for a minute is waited out. */
  waitsUntilMs?: number;
}

const hasData = (series: Series) =>
  Object.values(series).some((values) => values.some((value) => value !== null));

/** A series carries its model's name only when more than one of the models has data at the point. */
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

/** The same values at other times; null where the list has none. */
function atTimes(series: Series, from: readonly string[], to: readonly string[]): Series {
  const places = to.map((time) => from.indexOf(time));
  if (from.length === to.length && places.every((place, i) => place === i)) return series;
  return Object.fromEntries(
    Object.entries(series).map(([name, values]) => [name, places.map((place) => values[place] ?? null)]),
  );
}

/** Both services' answers for one point, on the hours of the first. */
function join(
  at: LatLng,
  parts: { hourly: Hourly; variables: readonly string[]; models: readonly string[] }[],
  fetchedAt: number,
): PointSeries {
  const times = parts[0]?.hourly.time ?? [];
  const point: PointSeries = {
    lat: at.lat,
    lng: at.lng,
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

const list = (points: readonly LatLng[], of: (point: LatLng) => number) =>
  points.map((point) => Number(of(point).toFixed(4))).join();

/**
 * The hourly series of many points, in their order, as many at a time as the service allows. Waits out the
 * service's limit for a minute. Throws an error with a text for the sailor when the service gives no answer, also
 * for its limits of an hour and a day. Who can do without the sea's part asks for it apart.
 */
export async function fetchManyPoints(
  points: readonly LatLng[],
  { weather = [], marine = [], days = 7, pastDays = 0, models = [], marineModels = [] }: ManyPointsRequest,
  signal?: AbortSignal,
  onProgress?: (progress: ManyPointsProgress) => void,
): Promise<PointSeries[]> {
  const asked = [
    { id: 'openMeteo' as const, path: FORECAST_PATH, variables: weather, models },
    { id: 'openMeteoMarine' as const, path: MARINE_PATH, variables: marine, models: marineModels },
  ].filter(({ variables }) => variables.length > 0);
  const atATime = service('openMeteo').pointsAtATime ?? 1;
  const total = points.length;
  const found: PointSeries[] = [];
  while (found.length < total) {
    const batch = points.slice(found.length, found.length + atATime);
    const done = found.length;
    const onWait = (waitsUntilMs: number) => onProgress?.({ done, total, waitsUntilMs });
    const answers: { points: Hourly[]; fetchedAt: number }[] = [];
    for (const { id, path, variables, models: ids } of asked) {
      const query =
        `?latitude=${list(batch, (p) => p.lat)}&longitude=${list(batch, (p) => foldLongitude(p.lng))}` +
        `&hourly=${variables.join()}${ids.length > 0 ? `&models=${ids.join()}` : ''}` +
        `&wind_speed_unit=kn${pastDays > 0 ? `&past_days=${pastDays}` : ''}&forecast_days=${days}&timezone=UTC`;
      const schema = v.pipe(HourlyAnswers, v.length(batch.length));
      const answer = await ask(id, path + query, schema, { signal, onWait, isLowPriority: true });
      if (answer.phase !== 'ready') throw new TextError(('reason' in answer && answer.reason) || 'no data');
      answers.push({ points: answer.value, fetchedAt: answer.fetchedAt });
    }
    const fetchedAt = Math.min(...answers.map((answer) => answer.fetchedAt));
    batch.forEach((point, i) => {
      const parts = asked.map((part, j) => ({ ...part, hourly: answers[j]?.points[i] ?? { time: [] } }));
      found.push(join(point, parts, fetchedAt));
    });
    onProgress?.({ done: found.length, total });
  }
  return found;
}
