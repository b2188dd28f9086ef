import * as v from 'valibot';
import { foldLongitude } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { cachedValue } from '../store/storedValue';
import { geocoderBase, resolveApiProxyPort } from './apiProxy';
import { clearServiceError, httpFailure, reportServiceError } from './serviceStatus';
import { shareRequests } from './shareRequests';

const GeocodeResult = v.object({
  lat: v.number(),
  lng: v.number(),
  displayName: v.string(),
  city: v.optional(v.nullable(v.string())),
  country: v.optional(v.nullable(v.string())),
  type: v.nullable(v.string()),
});
export type GeocodeResult = v.InferOutput<typeof GeocodeResult>;

const optionalText = v.optional(v.string());

/** What the geocoder says of a place. It writes numbers as texts. */
const Place = v.object({
  display_name: v.optional(v.string(), ''),
  type: optionalText,
  address: v.optional(
    v.object({
      city: optionalText,
      town: optionalText,
      village: optionalText,
      hamlet: optionalText,
      country: optionalText,
    }),
    {},
  ),
});
const Coordinate = v.pipe(v.string(), v.transform(Number), v.finite());
const FoundPlaces = v.array(v.object({ ...Place.entries, lat: Coordinate, lon: Coordinate }));

const KEPT_MS = DAY_MS;
const MOST_KEPT = 500;

interface Kept<T> {
  data: T;
  fetchedAt: number;
}

const savedPlaces = cachedValue(
  'brivanta-geocache',
  v.array(v.tuple([v.string(), v.object({ data: GeocodeResult, fetchedAt: v.number() })])),
  [],
);

const isKept = ({ fetchedAt }: Kept<unknown>) => Date.now() - fetchedAt < KEPT_MS;
const places = new Map<string, Kept<GeocodeResult>>(savedPlaces.read().filter(([, kept]) => isKept(kept)));
const searches = new Map<string, Kept<GeocodeResult[]>>();

function savePlaces() {
  const newest = [...places].sort(([, a], [, b]) => b.fetchedAt - a.fetchedAt);
  savedPlaces.write(newest.slice(0, MOST_KEPT));
}

/** The geocoder allows one request a second. */
const SPACING_MS = 1000;
let nextStart = 0;

async function waitForTurn() {
  const start = Math.max(Date.now(), nextStart);
  nextStart = start + SPACING_MS;
  if (start > Date.now()) await new Promise((resolve) => setTimeout(resolve, start - Date.now()));
}

/** The answer of the geocoder, or null when it gives none; the service banner then says so. */
async function ask<T>(query: string, read: (answer: unknown) => T): Promise<T | null> {
  await resolveApiProxyPort();
  await waitForTurn();
  try {
    const answer = await fetch(geocoderBase() + query);
    if (!answer.ok) throw new Error(httpFailure(answer));
    const found = read(await answer.json());
    clearServiceError('nominatim');
    return found;
  } catch (error) {
    reportServiceError('nominatim', 'Nominatim', (error as Error).message || 'Connection failed');
    return null;
  }
}

const sharePlace = shareRequests<GeocodeResult | null>();

/** The place at a position. Null at sea, and when the geocoder doesn't answer. */
export async function reverseGeocode(lat: number, lng: number): Promise<GeocodeResult | null> {
  const key = `${lat.toFixed(3)},${lng.toFixed(3)}`;
  const known = places.get(key);
  if (known && isKept(known)) return known.data;
  return sharePlace(key, () =>
    ask(`/reverse?lat=${lat}&lon=${foldLongitude(lng)}&format=json&zoom=10&addressdetails=1`, (answer) => {
      if (v.is(v.object({ error: v.unknown() }), answer)) return null; // nothing there
      const { display_name: displayName, type = null, address } = v.parse(Place, answer);
      const city = address.city ?? address.town ?? address.village ?? address.hamlet ?? null;
      const data = { lat, lng, displayName, city, country: address.country ?? null, type };
      places.set(key, { data, fetchedAt: Date.now() });
      savePlaces();
      return data;
    }),
  );
}

const shareSearch = shareRequests<GeocodeResult[] | null>();

/** At most six places of that name; null when the geocoder doesn't answer. */
export async function searchPlaces(query: string): Promise<GeocodeResult[] | null> {
  const key = query.trim().toLowerCase();
  if (key.length < 3) return [];
  const known = searches.get(key);
  if (known && isKept(known)) return known.data;
  return shareSearch(key, () =>
    ask(`/search?q=${encodeURIComponent(query)}&format=json&limit=6&addressdetails=1`, (answer) => {
      const data = v.parse(FoundPlaces, answer).map(({ lat, lon, display_name, type = '' }) => ({
        lat,
        lng: lon,
        displayName: display_name,
        type,
      }));
      searches.set(key, { data, fetchedAt: Date.now() });
      return data;
    }),
  );
}

/** A brief name: "Horta, Portugal". */
export function placeLabel({ city, country, displayName }: GeocodeResult): string {
  if (city && country) return `${city}, ${country}`;
  return city || country || displayName.split(',').slice(0, 2).join(',').trim();
}
