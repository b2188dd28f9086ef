import * as v from 'valibot';
import { isPossiblePlace } from '../../../common/possible';
import { foldLongitude } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { cachedValue } from '../store/storedValue';
import { ask } from './ask';
import { shareRequests } from './shareRequests';

/** A place that the geocoder has found, by its name or at a position. */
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

/** A place in the geocoder's responses. */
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
/** The response for a position: at sea it is an error message, which becomes null. */
const PlaceAtPosition = v.union([
  v.pipe(
    v.object({ error: v.string() }),
    v.transform(() => null),
  ),
  Place,
]);
/** The geocoder sends coordinates as strings. */
const Coordinate = v.pipe(v.string(), v.transform(Number), v.finite());
const FoundPlaces = v.array(v.object({ ...Place.entries, lat: Coordinate, lon: Coordinate }));

/** Cache lifetime. */
const FRESH_MS = DAY_MS;
const MAX_STORED = 500;

interface CachedPlace {
  data: GeocodeResult;
  fetchedAt: number;
}

const savedPlaces = cachedValue(
  'brivanta-geocache',
  v.array(v.tuple([v.string(), v.object({ data: GeocodeResult, fetchedAt: v.number() })])),
  [],
);

const isFresh = ({ fetchedAt }: CachedPlace) => Date.now() - fetchedAt < FRESH_MS;
/** The cached places by position, rounded to about 100 m. */
const places = new Map<string, CachedPlace>(savedPlaces.read().filter(([, place]) => isFresh(place)));

function savePlaces() {
  const newestFirst = [...places].sort(([, a], [, b]) => b.fetchedAt - a.fetchedAt);
  savedPlaces.write(newestFirst.slice(0, MAX_STORED));
}

const sharePlace = shareRequests<GeocodeResult | null>();

/**
 * The place at a position. Null at sea, and when the geocoder doesn't respond. Set `isLowPriority` for names that the program
 * looks up in the background, so that the sailor's searches go first.
 */
export async function reverseGeocode(
  lat: number,
  lng: number,
  isLowPriority = false,
): Promise<GeocodeResult | null> {
  const key = `${lat.toFixed(3)},${lng.toFixed(3)}`;
  const cached = places.get(key);
  if (cached && isFresh(cached)) return cached.data;
  return sharePlace(key, async () => {
    const path = `/reverse?lat=${lat}&lon=${foldLongitude(lng)}&format=json&zoom=10&addressdetails=1`;
    const result = await ask('nominatim', path, PlaceAtPosition, { isLowPriority });
    if (result.phase !== 'ready' || !result.value) return null;
    const { display_name: displayName, type = null, address } = result.value;
    const city = address.city ?? address.town ?? address.village ?? address.hamlet ?? null;
    const data = { lat, lng, displayName, city, country: address.country ?? null, type };
    places.set(key, { data, fetchedAt: result.fetchedAt });
    savePlaces();
    return data;
  });
}

/** Up to six places that match a name; null when the geocoder doesn't respond. */
export async function searchPlaces(query: string): Promise<GeocodeResult[] | null> {
  const name = query.trim().toLowerCase();
  if (name.length < 3) return [];
  const path = `/search?q=${encodeURIComponent(name)}&format=json&limit=6&addressdetails=1`;
  const result = await ask('nominatim', path, FoundPlaces);
  if (result.phase !== 'ready') return result.phase === 'nothing' ? [] : null;
  return result.value
    .map(({ lat, lon: lng, display_name: displayName, type = '' }) => ({ lat, lng, displayName, type }))
    .filter(isPossiblePlace);
}

/** The short name of the place at a position; null where `reverseGeocode` returns null. */
export async function placeName(lat: number, lng: number, isLowPriority = false): Promise<string | null> {
  const place = await reverseGeocode(lat, lng, isLowPriority);
  return place && placeLabel(place);
}

/** The short name of a place: "Horta, Portugal". */
export function placeLabel({ city, country, displayName }: GeocodeResult): string {
  if (city && country) return `${city}, ${country}`;
  return city || country || displayName.split(',').slice(0, 2).join(',').trim();
}
