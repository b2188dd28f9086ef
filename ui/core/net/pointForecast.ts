import * as v from 'valibot';
import {
  FORECAST_PATH,
  forecastQuery,
  forecastsQuery,
  MARINE_PATH,
  marineQuery,
  marinesQuery,
} from '../../../common/pointForecastRequests';
import { API_CACHE, cachedAt } from '../../../common/responseCaches';
import type { LatLng } from '../../../common/sphere';
import { ask, type Settled } from './ask';
import { dailySeas, dailyWinds, type ForecastPoint, fromToday, hourlyPoints } from './forecastPoint';
import { type Hourly, HourlyAnswer, HourlyAnswers } from './hourlyAnswer';
import { service } from './services';

const FRESH_MS = 30 * 60_000;
/** When an answer was old, or without waves, or didn't come. */
const RETRY_MS = 30_000;
/** A week of hours takes some 20 kB. */
const MOST_POSITIONS = 2000;

const cache = new Map<string, ForecastPoint>();

/**
 * The last forecast of each position, by "lat,lng" as asked. It may be old, then `fetchedAt` says so, and it
 * may begin on an earlier day: find hours and days by their time.
 */
export const pointForecastCache: ReadonlyMap<string, ForecastPoint> = cache;

let all: readonly ForecastPoint[] | null = null;

/** All that is cached: the same list until another forecast comes. */
export function cachedForecasts(): readonly ForecastPoint[] {
  all ??= [...cache.values()];
  return all;
}

/** Retry time of a position. Apart from `fetchedAt`, which always tells the true age. */
const askAgainAt = new Map<string, number>();

const keyOf = (lat: number, lng: number) => `${lat},${lng}`;

/** Times far in the future were noted before the clock was set back. */
const isOnHand = (key: string) => {
  const waitMs = (askAgainAt.get(key) ?? 0) - Date.now();
  return cache.has(key) && waitMs > 0 && waitMs <= FRESH_MS;
};
const isNew = (key: string) =>
  Math.abs(Date.now() - (cache.get(key)?.fetchedAt ?? Number.NEGATIVE_INFINITY)) < FRESH_MS;

function keep(forecast: ForecastPoint, againMs: number) {
  const key = keyOf(forecast.lat, forecast.lng);
  cache.delete(key); // the newest stand last
  cache.set(key, forecast);
  all = null;
  askAgainAt.set(key, againMs);
  const [oldest] = cache.keys();
  if (cache.size > MOST_POSITIONS && oldest !== undefined) forget(oldest);
}

function forget(key: string) {
  cache.delete(key);
  all = null;
  askAgainAt.delete(key);
}

function forecastOf(
  lat: number,
  lng: number,
  weather: Hourly,
  sea: Hourly | null,
  fetchedAt: number,
): ForecastPoint {
  return {
    lat,
    lng,
    days: dailyWinds(weather),
    marine: sea ? dailySeas(sea) : [],
    hours: hourlyPoints(weather),
    seaHours: sea ?? undefined,
    fetchedAt,
  };
}

/** Without wind it is no forecast. */
const WeatherAnswer = v.pipe(
  HourlyAnswer,
  v.check((hourly) => hourlyPoints(hourly).length > 0, 'no data'),
);

const newerListeners = new Set<() => void>();

/**
 * Subscribes to newer forecasts: for several places together, or a slow service's after an old one was given in its
 * place.
 */
export function onNewerForecast(listener: () => void): () => void {
  newerListeners.add(listener);
  return () => void newerListeners.delete(listener);
}

interface Question<T> {
  path: string;
  schema: v.GenericSchema<unknown, T>;
}

/** Asks for air and sea at once. `take` gets both answers, and again when a newer one follows an old one. */
async function askForBoth<T>(
  air: Question<T>,
  sea: Question<T>,
  hasTime: boolean,
  take: (air: Settled<T>, sea: Settled<T>) => void,
): Promise<void> {
  const newer: { air?: Settled<T>; sea?: Settled<T> } = {};
  let first: [Settled<T>, Settled<T>] | null = null;
  const takeNewest = () => first && take(newer.air ?? first[0], newer.sea ?? first[1]);
  const options = (part: 'air' | 'sea') => ({
    hasTime,
    onNewer(answer: Settled<T>) {
      newer[part] = answer;
      takeNewest();
      if (first) for (const listener of newerListeners) listener();
    },
  });
  first = await Promise.all([
    ask('openMeteo', FORECAST_PATH + air.path, air.schema, options('air')),
    ask('openMeteoMarine', MARINE_PATH + sea.path, sea.schema, options('sea')),
  ]);
  takeNewest();
}

interface HourlyFound {
  hourly: Hourly;
  fetchedAt: number;
  isOld: boolean;
}

/** Keeps what has come of a position. The sea alone is worth keeping too, unless a whole forecast is known. */
function keepAnswers({ lat, lng }: LatLng, air: HourlyFound | null, sea: HourlyFound | null) {
  const soon = Date.now() + RETRY_MS;
  const key = keyOf(lat, lng);
  const known = cache.get(key);
  const knowsWind = known !== undefined && known.hours.length > 0;
  // An old answer for several places together can be older than what came of this one since.
  if (air && !(air.isOld && knowsWind && known.fetchedAt > air.fetchedAt)) {
    const again = air.isOld || !sea || sea.isOld ? soon : air.fetchedAt + FRESH_MS;
    keep(forecastOf(lat, lng, air.hourly, sea?.hourly ?? null, air.fetchedAt), again);
  } else if (sea && !knowsWind) {
    keep(forecastOf(lat, lng, { time: [] }, sea.hourly, sea.fetchedAt), soon);
  } else askAgainAt.set(key, soon);
}

/**
 * The weather at a position from today on. When the service gives none, the last answer, whose `fetchedAt`
 * then lies back; null when there is no answer at all.
 */
export async function fetchPointForecast(lat: number, lng: number): Promise<ForecastPoint | null> {
  const key = keyOf(lat, lng);
  const known = () => {
    const forecast = cache.get(key);
    return forecast ? fromToday(forecast, Date.now()) : null;
  };
  if (isOnHand(key)) return known();
  const air = { path: forecastQuery(lat, lng), schema: WeatherAnswer };
  const sea = { path: marineQuery(lat, lng), schema: HourlyAnswer };
  const hourlyOf = (answer: Settled<Hourly>) =>
    answer.phase === 'ready' ? { ...answer, hourly: answer.value } : null;
  await askForBoth<Hourly>(air, sea, false, (weather, waves) =>
    keepAnswers({ lat, lng }, hourlyOf(weather), hourlyOf(waves)),
  );
  return known();
}

/**
 * Fetches the forecasts of many places together. Afterwards `fetchPointForecast` has them cached. A background
 * request gets a stale forecast only where no new one comes, and retries at once after a failure: the network may be
 * back.
 */
export async function fetchForecastsTogether(
  places: readonly LatLng[],
  { hasTime = false } = {},
): Promise<void> {
  const isEnough = hasTime ? isNew : isOnHand;
  const wanted = places.filter(({ lat, lng }) => !isEnough(keyOf(lat, lng)));
  const atATime = service('openMeteo').pointsAtATime ?? 1;
  for (let first = 0; first < wanted.length; first += atATime) {
    const batch = wanted.slice(first, first + atATime);
    const air = { path: forecastsQuery(batch), schema: HourlyAnswers };
    const sea = { path: marinesQuery(batch), schema: HourlyAnswers };
    let cameAny = false;
    const hourlyOf = (answer: Settled<Hourly[]>, i: number) => {
      const hourly = answer.phase === 'ready' && answer.value.length === batch.length && answer.value[i];
      return hourly ? { ...answer, hourly } : null;
    };
    await askForBoth<Hourly[]>(air, sea, hasTime, (weather, waves) => {
      batch.forEach((place, i) => {
        const hourly = hourlyOf(weather, i);
        keepAnswers(
          place,
          hourly && hourlyPoints(hourly.hourly).length > 0 ? hourly : null,
          hourlyOf(waves, i),
        );
      });
      cameAny = weather.phase === 'ready' || waves.phase === 'ready';
    });
    if (!cameAny) return;
    for (const listener of newerListeners) listener();
  }
}

/** The same function under its second name. */
export const fetchHourlyForecast = fetchPointForecast;

export function newestForecastFetchTime(): number | null {
  return cache.size > 0 ? Math.max(...Array.from(cache.values(), ({ fetchedAt }) => fetchedAt)) : null;
}

const sweepListeners = new Set<() => void>();
let sweepTimer: ReturnType<typeof setInterval> | undefined;

function sweep() {
  for (const [key, forecast] of cache) if (!fromToday(forecast, Date.now())) forget(key);
  for (const listener of sweepListeners) listener();
}

/** Subscribes to the half-hourly sweep, which drops what is over and lets forecasts be asked for anew. */
export function onForecastCacheSweep(listener: () => void): () => void {
  sweepListeners.add(listener);
  sweepTimer ??= setInterval(sweep, FRESH_MS);
  return () => {
    sweepListeners.delete(listener);
    if (sweepListeners.size > 0) return;
    clearInterval(sweepTimer);
    sweepTimer = undefined;
  };
}

/** A stored answer, or null when it isn't there or isn't readable. */
async function storedHourly(store: Cache, address: string) {
  const answer = await store.match(address);
  if (!answer?.ok) return null;
  const hourly = v.safeParse(HourlyAnswer, await answer.json().catch(() => null));
  return hourly.success ? { hourly: hourly.output, at: cachedAt(answer) ?? 0 } : null;
}

const publicForecastBase = () => service('openMeteo').url + FORECAST_PATH;
const publicMarineBase = () => service('openMeteoMarine').url + MARINE_PATH;

async function restoreForecasts(): Promise<number> {
  const store = await caches.open(API_CACHE);
  const base = publicForecastBase();
  let restored = 0;
  for (const { url } of await store.keys()) {
    const query = new URL(url).searchParams;
    const [lat, lng] = [
      Number(query.get('latitude') ?? Number.NaN),
      Number(query.get('longitude') ?? Number.NaN),
    ];
    // Other requests for the same place hold other series.
    if (url !== new URL(base + forecastQuery(lat, lng)).href || cache.has(keyOf(lat, lng))) continue;
    const weather = await storedHourly(store, url);
    if (!weather) continue;
    const sea = await storedHourly(store, publicMarineBase() + marineQuery(lat, lng));
    const forecast = forecastOf(lat, lng, weather.hourly, sea?.hourly ?? null, weather.at);
    if (!fromToday(forecast, Date.now())) continue;
    keep(forecast, sea ? weather.at + FRESH_MS : 0);
    restored++;
  }
  return restored;
}

let warmed = false;

/** Fills the cache with what the offline interceptor has stored, with its true age. Returns how many positions. */
export async function warmForecastCache(): Promise<number> {
  if (warmed) return cache.size;
  warmed = true;
  if (typeof caches === 'undefined') return 0;
  const restored = await restoreForecasts().catch(() => 0);
  if (restored > 0) for (const listener of newerListeners) listener();
  return restored;
}
