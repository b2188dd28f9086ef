import { cachedAt } from '../../../common/responseCaches';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { utcMs } from '../../../common/utcTime';
import { contentLanguage } from '../i18n/language';
import { defineTexts, textsIn } from '../i18n/texts';
import { forecastApiBase, marineApiBase, resolveApiProxyPort } from './apiProxy';
import { type Hourly, Refusal, readHourly, seriesOf } from './hourlyAnswer';
import { pause } from './pause';
import { rateLimitedFetch, ratePause } from './rateLimitedFetch';
import { clearServiceError, reportServiceError } from './serviceStatus';
import { service } from './services';

const weatherService = defineTexts({
  hour: [
    'The weather service gives no more this hour. Try again after the full hour.',
    "Le service météo ne donne plus rien pour cette heure. Réessayez après l'heure pleine.",
  ],
  day: [
    'The weather service gives no more today. Try again after midnight UTC.',
    "Le service météo ne donne plus rien aujourd'hui. Réessayez après minuit UTC.",
  ],
  unreachable: ['The weather service does not answer.', 'Le service météo ne répond pas.'],
  refused: ['The weather service answers: {{reason}}', 'Réponse du service météo : {{reason}}'],
});

/** Variables by the service's names. At least one of the two lists. */
export interface ManyPointsRequest {
  weather?: readonly string[];
  marine?: readonly string[];
  /** From today 00:00 UTC; 7 when absent. */
  days?: number;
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

function readAnswer(body: unknown): Hourly[] {
  return (Array.isArray(body) ? body : [body]).map(readHourly);
}

async function ask(
  address: string,
  signal: AbortSignal | undefined,
  onWait: (untilMs: number) => void,
): Promise<{ points: Hourly[]; fetchedAt: number }> {
  const t = textsIn(contentLanguage());
  const answer = await rateLimitedFetch(address, { signal }).catch((error) => {
    throw signal?.aborted ? error : new Error(t(weatherService.unreachable));
  });
  if (answer.statusText === 'Offline') throw new Error(t(weatherService.unreachable));
  if (answer.status === 429) {
    const { untilMs, limit } = ratePause() ?? { untilMs: Date.now(), limit: 'minute' };
    if (limit !== 'minute') throw new Error(t(weatherService[limit]));
    onWait(untilMs);
    await pause(untilMs - Date.now(), signal);
    return ask(address, signal, onWait);
  }
  try {
    return { points: readAnswer(await answer.json()), fetchedAt: cachedAt(answer) ?? Date.now() };
  } catch (error) {
    if (signal?.aborted) throw error;
    const reason = answer.ok || error instanceof Refusal ? (error as Error).message : `HTTP ${answer.status}`;
    throw new Error(t(weatherService.refused, { reason }));
  }
}

/** As the banner of failing services names them. */
type Watched = readonly [id: string, label: string];
const WEATHER: Watched = ['open-meteo', 'Open-Meteo'];
const MARINE: Watched = ['open-meteo-marine', 'Open-Meteo Marine'];

const JUST_NOW_MS = 60_000;

/** Has the banner name a service for as long as it fails. A stored answer doesn't tell that it is well again. */
async function watched<T extends { fetchedAt: number }>(
  [id, label]: Watched,
  answer: Promise<T>,
): Promise<T> {
  try {
    const found = await answer;
    if (Date.now() - found.fetchedAt < JUST_NOW_MS) clearServiceError(id);
    return found;
  } catch (error) {
    if ((error as Error).name !== 'AbortError') reportServiceError(id, label, (error as Error).message);
    throw error;
  }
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
  { weather = [], marine = [], days = 7, models = [], marineModels = [] }: ManyPointsRequest,
  signal?: AbortSignal,
  onProgress?: (progress: ManyPointsProgress) => void,
): Promise<PointSeries[]> {
  await resolveApiProxyPort();
  const asked = [
    { name: WEATHER, base: forecastApiBase(), variables: weather, models },
    { name: MARINE, base: marineApiBase(), variables: marine, models: marineModels },
  ].filter(({ variables }) => variables.length > 0);
  const atATime = service('openMeteo').pointsAtATime ?? 1;
  const total = points.length;
  const found: PointSeries[] = [];
  while (found.length < total) {
    const batch = points.slice(found.length, found.length + atATime);
    const done = found.length;
    const answers: Awaited<ReturnType<typeof ask>>[] = [];
    for (const { name, base, variables, models: ids } of asked) {
      const query =
        `?latitude=${list(batch, (p) => p.lat)}&longitude=${list(batch, (p) => foldLongitude(p.lng))}` +
        `&hourly=${variables.join()}${ids.length > 0 ? `&models=${ids.join()}` : ''}` +
        `&wind_speed_unit=kn&forecast_days=${days}&timezone=UTC`;
      const answer = ask(base + query, signal, (waitsUntilMs) => onProgress?.({ done, total, waitsUntilMs }));
      answers.push(await watched(name, answer));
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
