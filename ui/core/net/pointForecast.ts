import {
  FORECAST_PATH,
  forecastQuery,
  MARINE_PATH,
  marineQuery,
} from '../../../common/pointForecastRequests';
import { API_CACHE, cachedAt, stamped } from '../../../common/responseCaches';
import { forecastApiBase, marineApiBase, resolveApiProxyPort } from './apiProxy';
import { dailySeas, dailyWinds, type ForecastPoint, fromToday, hourlyPoints } from './forecastPoint';
import { type Hourly, readHourly } from './hourlyAnswer';
import { isServiceWorkerControlling } from './interceptor';
import { rateLimitedFetch } from './rateLimitedFetch';
import { clearServiceError, httpFailure, reportServiceError } from './serviceStatus';
import { service } from './services';
import { shareRequests } from './shareRequests';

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

/** When a position may be asked for again. Apart from `fetchedAt`, which always tells the true age. */
const askAgainAt = new Map<string, number>();

const share = shareRequests<ForecastPoint | null>();

const keyOf = (lat: number, lng: number) => `${lat},${lng}`;

function keep(forecast: ForecastPoint, againMs: number) {
  const key = keyOf(forecast.lat, forecast.lng);
  cache.delete(key); // the newest stand last
  cache.set(key, forecast);
  askAgainAt.set(key, againMs);
  const [oldest] = cache.keys();
  if (cache.size > MOST_POSITIONS && oldest !== undefined) forget(oldest);
}

function forget(key: string) {
  cache.delete(key);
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
    fetchedAt,
  };
}

/** Before the offline interceptor is at work, on the first visit, the page stores what it gets. */
async function storeAnswer(publicAddress: string, answer: Response) {
  if (isServiceWorkerControlling() || typeof caches === 'undefined') return;
  const copy = stamped(answer.clone());
  await caches.open(API_CACHE).then((cache) => cache.put(publicAddress, copy));
}

async function askService(base: string, publicBase: string, query: string) {
  const answer = await rateLimitedFetch(base + query);
  if (!answer.ok) throw new Error(httpFailure(answer));
  const hourly = readHourly(await answer.clone().json());
  await storeAnswer(publicBase + query, answer).catch(() => {});
  return { hourly, at: cachedAt(answer) ?? Date.now() };
}

const publicForecastBase = () => service('openMeteo').url + FORECAST_PATH;
const publicMarineBase = () => service('openMeteoMarine').url + MARINE_PATH;

/** Throws with the reason when the service gives no forecast. Without waves it is worth having all the same. */
async function ask(lat: number, lng: number): Promise<ForecastPoint> {
  await resolveApiProxyPort();
  const weather = await askService(forecastApiBase(), publicForecastBase(), forecastQuery(lat, lng));
  const sea = await askService(marineApiBase(), publicMarineBase(), marineQuery(lat, lng)).catch(() => null);
  const forecast = forecastOf(lat, lng, weather.hourly, sea?.hourly ?? null, weather.at);
  if (forecast.hours.length === 0) throw new Error('no data');
  return forecast;
}

/**
 * The weather at a position from today on. When the service gives none, the last answer, whose `fetchedAt`
 * then lies back; null when there is no answer at all.
 */
export async function fetchPointForecast(lat: number, lng: number): Promise<ForecastPoint | null> {
  const key = keyOf(lat, lng);
  const known = cache.get(key);
  if (known && Date.now() < (askAgainAt.get(key) ?? 0)) return fromToday(known, Date.now());
  return share(key, async () => {
    try {
      const forecast = await ask(lat, lng);
      const freshUntil = forecast.fetchedAt + FRESH_MS;
      const isFresh = freshUntil > Date.now(); // else it was stored, and the service could not be reached
      if (isFresh) clearServiceError('open-meteo');
      keep(forecast, isFresh && forecast.marine.length > 0 ? freshUntil : Date.now() + RETRY_MS);
      return fromToday(forecast, Date.now());
    } catch (error) {
      reportServiceError('open-meteo', 'Open-Meteo', (error as Error).message || 'Connection failed');
      askAgainAt.set(key, Date.now() + RETRY_MS);
      return known ? fromToday(known, Date.now()) : null;
    }
  });
}

/** For who reads the hours. */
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

/** Calls back every half hour, when forecasts may be asked for anew. What is over is forgotten then. */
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
  try {
    return { hourly: readHourly(await answer.json()), at: cachedAt(answer) ?? 0 };
  } catch {
    return null;
  }
}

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

/** Takes over what the offline interceptor has stored, with its true age. Answers how many positions. */
export async function warmForecastCache(): Promise<number> {
  if (warmed) return cache.size;
  warmed = true;
  if (typeof caches === 'undefined') return 0;
  return restoreForecasts().catch(() => 0);
}
