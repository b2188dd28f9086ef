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
import { HOUR_MS } from '../../../common/utcTime';
import { ask, type Settled } from './ask';
import { bridgeShortGaps } from './bridgedHours';
import {
  dailySeas,
  dailyWinds,
  type ForecastPoint,
  fromToday,
  hourlyPoints,
  seaFetchedAt,
} from './forecastPoint';
import { type Hourly, HourlyAnswer, HourlyAnswers } from './hourlyAnswer';
import { service } from './services';

const FRESH_MS = 30 * 60_000;
/** What is shown all day is asked for again after so long: weather models run every six hours, some of the sea's every twelve. */
export const LASTING_MS = { air: 3 * HOUR_MS, sea: 6 * HOUR_MS };
/** Pause after an answer that was old or didn't come. */
const RETRY_MS = 30_000;
/** The marine service can fail for hours while the other answers: each pause is twice the one before, up to this. */
const LONGEST_RETRY_MS = 10 * 60_000;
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

const keyOf = (lat: number, lng: number) => `${lat},${lng}`;

/** The weather service's half of a forecast, and the marine service's. */
type Part = 'air' | 'sea';

/** Failed requests by position. Apart from `fetchedAt`, which always tells the true age. */
const failures: Record<Part, Map<string, { atMs: number; pauseMs: number }>> = {
  air: new Map(),
  sea: new Map(),
};

export interface PointForecastOptions {
  /** Shown all day, so that a forecast serves for hours instead of half an hour. */
  isLasting?: boolean;
  /** Background request: gets a stale forecast only where no new one comes, and heeds no short pause after a failure. */
  waitForNew?: boolean;
  /** The sailor wants a new one, however fresh the last is. */
  skipCache?: boolean;
}

/** Times far in the future were noted before the clock was set back. */
const isWithin = (spanMs: number, thenMs: number) => Math.abs(Date.now() - thenMs) < spanMs;

function isDue(part: Part, key: string, { isLasting, waitForNew, skipCache }: PointForecastOptions) {
  const known = cache.get(key);
  if (skipCache || !known) return true;
  const isKnown = part === 'air' ? known.hours.length > 0 : known.seaHours !== undefined;
  const maxAgeMs = isLasting ? LASTING_MS[part] : FRESH_MS;
  if (isKnown && isWithin(maxAgeMs, part === 'air' ? known.fetchedAt : seaFetchedAt(known))) return false;
  const { atMs, pauseMs } = failures[part].get(key) ?? { atMs: 0, pauseMs: 0 };
  return !isWithin(pauseMs, atMs) || (waitForNew === true && pauseMs <= RETRY_MS);
}

function keep(forecast: ForecastPoint) {
  const key = keyOf(forecast.lat, forecast.lng);
  cache.delete(key); // the newest stand last
  cache.set(key, forecast);
  all = null;
  const [oldest] = cache.keys();
  if (cache.size > MOST_POSITIONS && oldest !== undefined) forget(oldest);
}

function forget(key: string) {
  cache.delete(key);
  all = null;
  failures.air.delete(key);
  failures.sea.delete(key);
}

interface HourlyFound {
  hourly: Hourly;
  fetchedAt: number;
  isOld?: boolean;
}

function airOf({ hourly: told, fetchedAt }: HourlyFound) {
  const { hourly, isBridged } = bridgeShortGaps(told);
  return { days: dailyWinds(hourly), hours: hourlyPoints(hourly), fetchedAt, isBridged };
}

function seaOf({ hourly: told, fetchedAt }: HourlyFound) {
  const { hourly, isBridged } = bridgeShortGaps(told);
  return {
    marine: dailySeas(hourly),
    seaHours: hourly,
    seaFetchedAt: fetchedAt,
    isSeaBridged: isBridged,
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

/**
 * Asks for air and sea at once; a null question isn't asked. `take` gets both answers, and again when a newer one follows
 * an old one.
 */
async function askForBoth<T>(
  air: Question<T> | null,
  sea: Question<T> | null,
  { waitForNew, skipCache }: PointForecastOptions,
  take: (air: Settled<T> | null, sea: Settled<T> | null) => void,
): Promise<void> {
  const newer: Partial<Record<Part, Settled<T>>> = {};
  let first: [Settled<T> | null, Settled<T> | null] | null = null;
  const takeNewest = () => first && take(newer.air ?? first[0], newer.sea ?? first[1]);
  const options = (part: Part) => ({
    waitForNew,
    skipCache,
    onNewer(answer: Settled<T>) {
      newer[part] = answer;
      takeNewest();
      if (first) for (const listener of newerListeners) listener();
    },
  });
  first = await Promise.all([
    air && ask('openMeteo', FORECAST_PATH + air.path, air.schema, options('air')),
    sea && ask('openMeteoMarine', MARINE_PATH + sea.path, sea.schema, options('sea')),
  ]);
  takeNewest();
}

const NOTHING = { days: [], marine: [], hours: [], fetchedAt: 0 };

/** What has come of a position; null where nothing did, absent where nothing was asked. */
type Found = Partial<Record<Part, HourlyFound | null>>;

/** Keeps what has come of a position beside what is known of its other half. An older answer takes no newer one's place. */
function keepAnswers({ lat, lng }: LatLng, { air, sea }: Found) {
  const key = keyOf(lat, lng);
  const known = cache.get(key);
  const knowsWind = known !== undefined && known.hours.length > 0;
  const knowsSea = known?.seaHours !== undefined;
  const newAir = air && !(knowsWind && known.fetchedAt > air.fetchedAt) && airOf(air);
  const newSea = sea && !(knowsSea && seaFetchedAt(known) > sea.fetchedAt) && seaOf(sea);
  if (newAir || newSea) {
    const ofSeaAlone = newSea && !knowsWind && { fetchedAt: newSea.seaFetchedAt };
    keep({ ...NOTHING, ...known, ...ofSeaAlone, ...newAir, ...newSea, lat, lng });
  }
  const note = (part: Part, found: HourlyFound | null | undefined, pauseMs: number) => {
    if (found && !found.isOld) failures[part].delete(key);
    else if (found !== undefined) failures[part].set(key, { atMs: Date.now(), pauseMs });
  };
  const lastPauseMs = failures.sea.get(key)?.pauseMs ?? RETRY_MS / 2;
  note('air', air, RETRY_MS);
  // Where neither came there is no network, and once it is back both are wanted.
  note('sea', sea, air === null ? RETRY_MS : Math.min(2 * lastPauseMs, LONGEST_RETRY_MS));
}

/**
 * The weather at a position from today on. When the service gives none, the last answer, whose `fetchedAt`
 * then lies back; null when there is no answer at all.
 */
export async function fetchPointForecast(
  lat: number,
  lng: number,
  options: PointForecastOptions = {},
): Promise<ForecastPoint | null> {
  const key = keyOf(lat, lng);
  const air = isDue('air', key, options) ? { path: forecastQuery(lat, lng), schema: WeatherAnswer } : null;
  const sea = isDue('sea', key, options) ? { path: marineQuery(lat, lng), schema: HourlyAnswer } : null;
  const hourlyOf = (answer: Settled<Hourly> | null) =>
    answer ? (answer.phase === 'ready' ? { ...answer, hourly: answer.value } : null) : undefined;
  if (air || sea) {
    await askForBoth<Hourly>(air, sea, options, (weather, waves) =>
      keepAnswers({ lat, lng }, { air: hourlyOf(weather), sea: hourlyOf(waves) }),
    );
  }
  const forecast = cache.get(key);
  return forecast ? fromToday(forecast, Date.now()) : null;
}

/** Fetches the forecasts of many places together. Afterwards `fetchPointForecast` has them cached. */
export async function fetchForecastsTogether(
  places: readonly LatLng[],
  options: PointForecastOptions = {},
): Promise<void> {
  const isWanted = (part: Part) => (place: LatLng) => isDue(part, keyOf(place.lat, place.lng), options);
  const wanted = places.filter((place) => isWanted('air')(place) || isWanted('sea')(place));
  const atATime = service('openMeteo').pointsAtATime ?? 1;
  for (let first = 0; first < wanted.length; first += atATime) {
    const batch = wanted.slice(first, first + atATime);
    const [ofAir, ofSea] = [batch.filter(isWanted('air')), batch.filter(isWanted('sea'))];
    const air = ofAir.length > 0 ? { path: forecastsQuery(ofAir), schema: HourlyAnswers } : null;
    const sea = ofSea.length > 0 ? { path: marinesQuery(ofSea), schema: HourlyAnswers } : null;
    let cameAny = false;
    const hourlyOf = (answer: Settled<Hourly[]> | null, asked: readonly LatLng[], place: LatLng) => {
      const i = asked.indexOf(place);
      if (!answer || i < 0) return undefined;
      const hourly = answer.phase === 'ready' && answer.value.length === asked.length && answer.value[i];
      return hourly ? { ...answer, hourly } : null;
    };
    await askForBoth<Hourly[]>(air, sea, options, (weather, waves) => {
      for (const place of batch) {
        const found = hourlyOf(weather, ofAir, place);
        const hasWind = found && hourlyPoints(found.hourly).length > 0;
        keepAnswers(place, { air: found && !hasWind ? null : found, sea: hourlyOf(waves, ofSea, place) });
      }
      cameAny = weather?.phase === 'ready' || waves?.phase === 'ready';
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
  return hourly.success ? { hourly: hourly.output, fetchedAt: cachedAt(answer) ?? 0 } : null;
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
    const forecast = { lat, lng, marine: [], ...airOf(weather), ...(sea && seaOf(sea)) };
    if (!fromToday(forecast, Date.now())) continue;
    keep(forecast);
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
