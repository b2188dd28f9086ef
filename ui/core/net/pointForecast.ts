import * as v from 'valibot';
import {
  FORECAST_PATH,
  forecastQuery,
  forecastsQuery,
  MARINE_PATH,
  marineQuery,
  marinesQuery,
} from '../../../common/pointForecastRequests';
import type { LatLng } from '../../../common/sphere';

import { ask, type Settled } from './ask';
import { bridgeShortGaps } from './bridgeShortGaps';
import {
  FORECAST_FRESH_MS,
  isFreshForecast,
  isJustRenewed,
  isOlderThan,
  isWithin,
  RESPONSE_MS,
} from './forecastAge';
import {
  cacheForecast,
  failures,
  notifyNewerForecast,
  pointForecastCache,
  positionKey,
} from './forecastCache';
import {
  dailySeas,
  dailyWinds,
  type ForecastPoint,
  fromToday,
  hourlyPoints,
  seaFetchedAt,
} from './forecastPoint';
import {
  datedHours,
  type FetchedHours,
  type Hourly,
  HourlyResponse,
  HourlyResponses,
  hasSeries,
  type Part,
} from './hourlyResponse';
import { service } from './services';
import { readStoredHours, type StoredHours, storeHours } from './storedForecasts';

/** Fetches the forecast of weather and sea for single positions, and keeps it in `forecastCache.ts`. */

/** Back-off after a failed request or a stale response. */
const RETRY_MS = 30_000;
/** The marine service can fail for hours while the weather service works: its back-off doubles each time, up to this. */
const LONGEST_RETRY_MS = 10 * 60_000;

export interface PointForecastOptions {
  /** For a forecast that is shown all day: a cached one counts as fresh for hours instead of half an hour. */
  isLasting?: boolean;
  /** Background request: returns a stale forecast only if the request fails, and ignores short back-offs. */
  waitForNew?: boolean;
  /** Requests a new forecast even if the cached one is fresh. */
  skipCache?: boolean;
  /** Requests those parts anew that were fetched before this time, however fresh they are. */
  outdatedBeforeMs?: number;
}

/** Whether the weather or the sea part of a position's forecast has to be requested. */
function isDue(
  part: Part,
  key: string,
  { isLasting, waitForNew, skipCache, outdatedBeforeMs = 0 }: PointForecastOptions,
): boolean {
  const cached = pointForecastCache.get(key);
  if (skipCache || !cached) return true;
  const hasPart = part === 'air' ? cached.hours.length > 0 : cached.seaHours !== undefined;
  const fetchedAt = part === 'air' ? cached.fetchedAt : seaFetchedAt(cached);
  const isFresh = isFreshForecast({ fetchedAt }, isLasting ? FORECAST_FRESH_MS : RESPONSE_MS);
  if (hasPart && isFresh && fetchedAt >= outdatedBeforeMs) return false;
  const failure = failures[part].get(key);
  if (!failure || !isWithin(failure.pauseMs, failure.atMs)) return true;
  return waitForNew === true && failure.pauseMs <= RETRY_MS;
}

/** The fields of a `ForecastPoint` that come from the weather service. */
function airFields({ hourly: original, fetchedAt }: FetchedHours) {
  const { hourly, isBridged } = bridgeShortGaps(original);
  return { days: dailyWinds(hourly), hours: hourlyPoints(hourly), fetchedAt, isBridged };
}

/** The fields of a `ForecastPoint` that come from the marine service. */
function seaFields({ hourly: original, fetchedAt }: FetchedHours) {
  const { hourly, isBridged } = bridgeShortGaps(original);
  return {
    marine: dailySeas(hourly),
    seaHours: hourly,
    seaFetchedAt: fetchedAt,
    isSeaBridged: isBridged,
  };
}

/** A response without any wind counts as a failure. */
const WeatherResponse = v.pipe(
  HourlyResponse,
  v.check((hourly) => hourlyPoints(hourly).length > 0, 'no data'),
);

interface ForecastRequest<T> {
  path: string;
  schema: v.GenericSchema<unknown, T>;
  isStoredByCaller?: boolean;
}

/**
 * Sends the requests to the weather and the marine service in parallel. Null stands for no request. `onResults` is called with
 * both results, and again whenever a newer result follows a stale one.
 */
async function askBothServices<T>(
  air: ForecastRequest<T> | null,
  sea: ForecastRequest<T> | null,
  { waitForNew, skipCache, outdatedBeforeMs = 0 }: PointForecastOptions,
  onResults: (air: Settled<T> | null, sea: Settled<T> | null) => void,
): Promise<void> {
  let results: Record<Part, Settled<T> | null> | null = null;
  const newerResults: Partial<Record<Part, Settled<T>>> = {};
  const passOn = () => {
    if (results) onResults(newerResults.air ?? results.air, newerResults.sea ?? results.sea);
  };
  const options = (part: Part, { isStoredByCaller }: ForecastRequest<T>) => ({
    waitForNew,
    isStoredByCaller,
    skipCache: skipCache || outdatedBeforeMs > 0 || isJustRenewed(),
    onNewer(result: Settled<T>) {
      newerResults[part] = result;
      passOn();
      if (results) notifyNewerForecast();
    },
  });
  const [airResult, seaResult] = await Promise.all([
    air && ask('openMeteo', FORECAST_PATH + air.path, air.schema, options('air', air)),
    sea && ask('openMeteoMarine', MARINE_PATH + sea.path, sea.schema, options('sea', sea)),
  ]);
  results = { air: airResult, sea: seaResult };
  passOn();
}

const EMPTY_FORECAST = { days: [], marine: [], hours: [], fetchedAt: 0 };

/** What the services returned for a position: null after a failure, absent if not requested. */
type FetchedParts = Partial<Record<Part, FetchedHours | null>>;

/** Merges responses into the cached forecast of a position. A response older than the cached one is ignored. */
function mergeResults({ lat, lng }: LatLng, { air, sea }: FetchedParts) {
  const cached = pointForecastCache.get(positionKey(lat, lng));
  const hasWind = cached !== undefined && cached.hours.length > 0;
  const hasSea = cached?.seaHours !== undefined;
  const newAir = air && !(hasWind && isOlderThan(cached.fetchedAt, air)) && airFields(air);
  const newSea = sea && !(hasSea && isOlderThan(seaFetchedAt(cached), sea)) && seaFields(sea);
  if (newAir || newSea) {
    const ageOfSeaAlone = newSea && !hasWind && { fetchedAt: newSea.seaFetchedAt };
    cacheForecast({ ...EMPTY_FORECAST, ...cached, ...ageOfSeaAlone, ...newAir, ...newSea, lat, lng });
  }
}

/** Merges the results of a request into the cache, and notes failures, which are repeated after a pause. */
function cacheResults(place: LatLng, results: FetchedParts) {
  const { air, sea } = results;
  const key = positionKey(place.lat, place.lng);
  mergeResults(place, results);
  const lastPauseMs = failures.sea.get(key)?.pauseMs ?? RETRY_MS / 2;
  // If the weather service has failed too, the network is down: once it is back, both are needed at once.
  const seaPauseMs = air === null ? RETRY_MS : Math.min(2 * lastPauseMs, LONGEST_RETRY_MS);
  noteResult('air', key, air, RETRY_MS);
  noteResult('sea', key, sea, seaPauseMs);
}

/** Starts a back-off after a failure or a stale response, and ends it after a fresh one. */
function noteResult(part: Part, key: string, fetched: FetchedHours | null | undefined, pauseMs: number) {
  if (fetched === undefined) return;
  if (fetched && !fetched.isOld) failures[part].delete(key);
  else failures[part].set(key, { atMs: Date.now(), pauseMs });
}

/**
 * The weather at a position from today on. If the service fails, returns the last forecast, whose age `fetchedAt` shows; null
 * if there is none.
 */
export async function fetchPointForecast(
  lat: number,
  lng: number,
  options: PointForecastOptions = {},
): Promise<ForecastPoint | null> {
  const place = { lat, lng };
  const key = positionKey(lat, lng);
  const air = isDue('air', key, options) ? { path: forecastQuery(lat, lng), schema: WeatherResponse } : null;
  const sea = isDue('sea', key, options) ? { path: marineQuery(lat, lng), schema: HourlyResponse } : null;
  if (air || sea) {
    await askBothServices<Hourly>(air, sea, options, (airResult, seaResult) =>
      cacheResults(place, { air: hoursIn('air', airResult), sea: hoursIn('sea', seaResult) }),
    );
  }
  const forecast = pointForecastCache.get(key);
  return forecast ? fromToday(forecast, Date.now()) : null;
}

/** Null after a failure, undefined if not requested. */
function hoursIn(part: Part, result: Settled<Hourly> | null): FetchedHours | null | undefined {
  if (!result) return undefined;
  return result.phase === 'ready' ? datedHours(part, result.value, result) : null;
}

/** Alias of `fetchPointForecast`. */
export const fetchHourlyForecast = fetchPointForecast;

/**
 * Fetches the forecasts of many places with few requests. Afterwards `fetchPointForecast` returns them from the cache. Returns the
 * places for which the service has answered, but has no wind.
 */
export async function fetchForecastsTogether(
  places: readonly LatLng[],
  options: PointForecastOptions = {},
): Promise<LatLng[]> {
  const windless = new Set<LatLng>();
  const needs = (part: Part) => (place: LatLng) => isDue(part, positionKey(place.lat, place.lng), options);
  const placesDue = places.filter((place) => needs('air')(place) || needs('sea')(place));
  const batchSize = service('openMeteo').pointsAtATime ?? 1;
  for (let first = 0; first < placesDue.length; first += batchSize) {
    const batch = placesDue.slice(first, first + batchSize);
    const airPlaces = batch.filter(needs('air'));
    const seaPlaces = batch.filter(needs('sea'));
    const air = requestFor(airPlaces, forecastsQuery);
    const sea = requestFor(seaPlaces, marinesQuery);
    let hasResult = false;
    await askBothServices<Hourly[]>(air, sea, options, (airResult, seaResult) => {
      for (const place of batch) {
        const airHours = hoursAt('air', place, airPlaces, airResult);
        const lacksWind = airHours && hourlyPoints(airHours.hourly).length === 0;
        if (lacksWind) windless.add(place);
        cacheResults(place, {
          air: lacksWind ? null : airHours,
          sea: hoursAt('sea', place, seaPlaces, seaResult),
        });
      }
      storeResult('air', airPlaces, airResult);
      storeResult('sea', seaPlaces, seaResult);
      hasResult = airResult?.phase === 'ready' || seaResult?.phase === 'ready';
    });
    if (!hasResult) break;
    notifyNewerForecast();
  }
  return [...windless];
}

/** The request for some places; null without any. The response for a single one is stored by `ask`. */
const requestFor = (places: readonly LatLng[], query: typeof forecastsQuery) =>
  places.length > 0
    ? { path: query(places), schema: HourlyResponses, isStoredByCaller: places.length > 1 }
    : null;

function storeResult(part: Part, places: readonly LatLng[], result: Settled<Hourly[]> | null) {
  if (places.length < 2) return;
  const forecasts = places.flatMap((place) => {
    const hours = hoursAt(part, place, places, result);
    const hasValues = hours && (part === 'sea' || hourlyPoints(hours.hourly).length > 0);
    return hasValues ? { ...place, hours } : [];
  });
  void storeHours(part, forecasts).catch(() => {}); // the forecasts are good without a copy
}

/** The series of one place in the response for several. Null after a failure, undefined if not requested. */
function hoursAt(
  part: Part,
  place: LatLng,
  requestedPlaces: readonly LatLng[],
  result: Settled<Hourly[]> | null,
): FetchedHours | null | undefined {
  const i = requestedPlaces.indexOf(place);
  if (!result || i < 0) return undefined;
  const isWhole = result.phase === 'ready' && result.value.length === requestedPlaces.length;
  const hourly = isWhole && result.value[i];
  return hourly && hasSeries(hourly) ? datedHours(part, hourly, result) : null;
}

async function restoreForecasts(): Promise<number> {
  const now = Date.now();
  const hasWindAhead = ({ hours, ...place }: StoredHours) =>
    fromToday({ ...EMPTY_FORECAST, ...airFields(hours), ...place }, now) !== null;
  const air = await readStoredHours('air', hasWindAhead);
  const sea = await readStoredHours('sea');
  // All at once: with the wind alone, the sea would seem unknown for a while.
  const sizeBefore = pointForecastCache.size;
  for (const { hours, ...place } of air) mergeResults(place, { air: hours });
  for (const { hours, ...place } of sea)
    if (pointForecastCache.has(positionKey(place.lat, place.lng))) mergeResults(place, { sea: hours });
  return pointForecastCache.size - sizeBefore;
}

/** The restoration of the stored forecasts, which happens only once per page. */
let restoration: Promise<number> | null = null;

/**
 * Fills the cache at the start with the responses that the offline interceptor has stored, with their true age. Returns the
 * number of positions restored, and from the second call on the cache's size, once they are.
 */
export async function warmForecastCache(): Promise<number> {
  if (restoration) return restoration.then(() => pointForecastCache.size);
  restoration = typeof caches === 'undefined' ? Promise.resolve(0) : restoreForecasts().catch(() => 0);
  const restored = await restoration;
  if (restored > 0) notifyNewerForecast();
  return restored;
}
