import * as v from 'valibot';
import {
  FORECAST_PATH,
  forecastsQuery,
  MARINE_PATH,
  marinesQuery,
} from '../../../common/pointForecastRequests';
import { API_CACHE, cachedAt, isTooOld } from '../../../common/responseCaches';
import { serialQueue } from '../../../common/serialQueue';
import type { LatLng } from '../../../common/sphere';
import { isOlderThan } from './forecastAge';
import {
  datedHours,
  type FetchedHours,
  forPlacesIn,
  HourlyResponses,
  hasSeries,
  type Part,
} from './hourlyResponse';
import { storeResponse } from './responseStore';
import { service } from './services';

/** The forecasts of places, stored for days without a network. */

export interface StoredHours extends LatLng {
  hours: FetchedHours;
}

/** The address of a request for the forecasts of some places, under which the response is stored. */
const addressFor = (part: Part, places: readonly LatLng[]) =>
  new URL(
    part === 'air'
      ? service('openMeteo').url + FORECAST_PATH + forecastsQuery(places)
      : service('openMeteoMarine').url + MARINE_PATH + marinesQuery(places),
  ).href;

/**
 * Ends the address of a place that was requested with others. Without it, a request for a harbour nearby would be answered with that place's
 * forecast.
 */
const ON_WAY = '&on=way';
/** Follows where the wind ends early. Such a forecast doesn't replace one that goes on. */
const IS_SHORT = '&is=short';

const ownAddress = (part: Part, { hours, ...place }: StoredHours) =>
  addressFor(part, [place]) + ON_WAY + (hours.hourly.windspeed_10m?.at(-1) === null ? IS_SHORT : '');

const inOrder = serialQueue();

/**
 * Stores forecasts that were fetched together, each for itself: the places of a way change as the boat sails, and a newer forecast of a place
 * replaces the stored one. Rejects when the disk is full.
 */
export const storeHours = (part: Part, forecasts: readonly StoredHours[]): Promise<void> =>
  inOrder(async () => {
    if (typeof caches === 'undefined') return;
    const store = await caches.open(API_CACHE);
    for (const forecast of forecasts) {
      const { lat: latitude, lng: longitude, hours } = forecast;
      const address = ownAddress(part, forecast);
      const stored = await store.match(address);
      if (stored && isOlderThan(cachedAt(stored) ?? 0, hours)) continue;
      const text = JSON.stringify({ latitude, longitude, hourly: hours.hourly });
      await storeResponse(address, { text, fetchedAt: hours.fetchedAt });
    }
  });

/** The series in a stored response, for each place of its request. Empty for other requests, and if it is unreadable or too old. */
async function hoursIn(part: Part, store: Cache, url: string): Promise<StoredHours[]> {
  const numbersIn = (name: string) => (new URL(url).searchParams.get(name) ?? '').split(',').map(Number);
  const lngs = numbersIn('longitude');
  const places = numbersIn('latitude').map((lat, i): LatLng => ({ lat, lng: lngs[i] ?? Number.NaN }));
  const isForecast = url.replace(ON_WAY, '').replace(IS_SHORT, '') === addressFor(part, places);
  const response = isForecast ? await store.match(url) : undefined;
  if (!response?.ok || isTooOld(response)) return [];
  const body = response.json().then((json) => forPlacesIn(url, json));
  const answers = v.safeParse(HourlyResponses, await body.catch(() => null));
  if (!answers.success || answers.output.length !== places.length) return [];
  const fetchedAt = cachedAt(response) ?? 0;
  return places.flatMap((place, i) => {
    const hourly = answers.output[i];
    return hourly && hasSeries(hourly) ? { ...place, hours: datedHours(part, hourly, { fetchedAt }) } : [];
  });
}

/**
 * The stored forecasts, of each place the newest that is usable. Earlier versions stored all places of a way together, which left hundreds of
 * megabytes after a week at sea. So one response is read after the other, and those are replaced.
 */
export async function readStoredHours(
  part: Part,
  isUsable: (forecast: StoredHours) => boolean = () => true,
): Promise<StoredHours[]> {
  const store = await caches.open(API_CACHE);
  const newest = new Map<string, StoredHours>();
  const urlsOfMany: string[] = [];
  for (const { url } of await store.keys()) {
    const forecasts = await hoursIn(part, store, url);
    if (forecasts.length > 1) urlsOfMany.push(url);
    for (const forecast of forecasts) {
      const address = ownAddress(part, forecast);
      const known = newest.get(address);
      if ((known && isOlderThan(known.hours.fetchedAt, forecast.hours)) || !isUsable(forecast)) continue;
      newest.delete(address); // so that it moves to the end, as in `cacheForecast`
      newest.set(address, forecast);
    }
  }
  const found = [...newest.values()];
  const replaceMany = async () => {
    await storeHours(part, found);
    for (const url of urlsOfMany) await store.delete(url);
  };
  if (urlsOfMany.length > 0) void replaceMany().catch(() => {}); // they stay while the disk is full
  return found;
}
