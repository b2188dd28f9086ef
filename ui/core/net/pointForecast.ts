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
import { ask } from './ask';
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

/** When a position may be asked for again. Apart from `fetchedAt`, which always tells the true age. */
const askAgainAt = new Map<string, number>();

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
    seaHours: sea ?? undefined,
    fetchedAt,
  };
}

/** Without wind it is no forecast. */
const WeatherAnswer = v.pipe(
  HourlyAnswer,
  v.check((hourly) => hourlyPoints(hourly).length > 0, 'no data'),
);

/**
 * The weather at a position from today on. When the service gives none, the last answer, whose `fetchedAt`
 * then lies back; null when there is no answer at all.
 */
export async function fetchPointForecast(lat: number, lng: number): Promise<ForecastPoint | null> {
  const key = keyOf(lat, lng);
  const known = cache.get(key);
  if (known && Date.now() < (askAgainAt.get(key) ?? 0)) return fromToday(known, Date.now());
  const weather = await ask('openMeteo', FORECAST_PATH + forecastQuery(lat, lng), WeatherAnswer);
  if (weather.phase !== 'ready') {
    askAgainAt.set(key, Date.now() + RETRY_MS);
    return known ? fromToday(known, Date.now()) : null;
  }
  const sea = await ask('openMeteoMarine', MARINE_PATH + marineQuery(lat, lng), HourlyAnswer);
  const seaHours = sea.phase === 'ready' ? sea.value : null;
  const forecast = forecastOf(lat, lng, weather.value, seaHours, weather.fetchedAt);
  keep(forecast, weather.isOld || !seaHours ? Date.now() + RETRY_MS : weather.fetchedAt + FRESH_MS);
  return fromToday(forecast, Date.now());
}

/** Fetches the forecasts of many places together. Afterwards `fetchPointForecast` has them on hand. */
export async function fetchForecastsTogether(places: readonly LatLng[]): Promise<void> {
  const wanted = places.filter(({ lat, lng }) => Date.now() >= (askAgainAt.get(keyOf(lat, lng)) ?? 0));
  const atATime = service('openMeteo').pointsAtATime ?? 1;
  for (let first = 0; first < wanted.length; first += atATime) {
    const batch = wanted.slice(first, first + atATime);
    const weather = await ask('openMeteo', FORECAST_PATH + forecastsQuery(batch), HourlyAnswers);
    if (weather.phase !== 'ready' || weather.value.length !== batch.length) return;
    const sea = await ask('openMeteoMarine', MARINE_PATH + marinesQuery(batch), HourlyAnswers);
    const seas = sea.phase === 'ready' && sea.value.length === batch.length ? sea.value : [];
    batch.forEach(({ lat, lng }, i) => {
      const [air, water = null] = [weather.value[i], seas[i]];
      if (!air || hourlyPoints(air).length === 0) return;
      const again = weather.isOld || !water ? Date.now() + RETRY_MS : weather.fetchedAt + FRESH_MS;
      keep(forecastOf(lat, lng, air, water, weather.fetchedAt), again);
    });
  }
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

/** Takes over what the offline interceptor has stored, with its true age. Answers how many positions. */
export async function warmForecastCache(): Promise<number> {
  if (warmed) return cache.size;
  warmed = true;
  if (typeof caches === 'undefined') return 0;
  return restoreForecasts().catch(() => 0);
}
