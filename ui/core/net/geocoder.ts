import * as v from 'valibot';
import { foldLongitude } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { cachedValue } from '../store/storedValue';
import { ask } from './ask';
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
/** An error in a proper answer says that nothing is there. */
const PlaceThere = v.union([
  v.pipe(
    v.object({ error: v.string() }),
    v.transform(() => null),
  ),
  Place,
]);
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

function savePlaces() {
  const newest = [...places].sort(([, a], [, b]) => b.fetchedAt - a.fetchedAt);
  savedPlaces.write(newest.slice(0, MOST_KEPT));
}

const sharePlace = shareRequests<GeocodeResult | null>();

/**
 * The place at a position. Null at sea, and when the geocoder doesn't answer. Many names that nobody waits for give way
 * to a search.
 */
export async function reverseGeocode(
  lat: number,
  lng: number,
  isLowPriority = false,
): Promise<GeocodeResult | null> {
  const key = `${lat.toFixed(3)},${lng.toFixed(3)}`;
  const known = places.get(key);
  if (known && isKept(known)) return known.data;
  return sharePlace(key, async () => {
    const path = `/reverse?lat=${lat}&lon=${foldLongitude(lng)}&format=json&zoom=10&addressdetails=1`;
    const answer = await ask('nominatim', path, PlaceThere, { isLowPriority });
    if (answer.phase !== 'ready' || !answer.value) return null;
    const { display_name: displayName, type = null, address } = answer.value;
    const city = address.city ?? address.town ?? address.village ?? address.hamlet ?? null;
    const data = { lat, lng, displayName, city, country: address.country ?? null, type };
    places.set(key, { data, fetchedAt: answer.fetchedAt });
    savePlaces();
    return data;
  });
}

/** At most six places of that name; null when the geocoder doesn't answer. */
export async function searchPlaces(query: string): Promise<GeocodeResult[] | null> {
  const name = query.trim().toLowerCase();
  if (name.length < 3) return [];
  const path = `/search?q=${encodeURIComponent(name)}&format=json&limit=6&addressdetails=1`;
  const answer = await ask('nominatim', path, FoundPlaces);
  if (answer.phase !== 'ready') return answer.phase === 'nothing' ? [] : null;
  return answer.value.map(({ lat, lon: lng, display_name: displayName, type = '' }) => ({
    lat,
    lng,
    displayName,
    type,
  }));
}

/** The brief name of the place at a position; null where `reverseGeocode` knows none. */
export async function placeName(lat: number, lng: number, isLowPriority = false): Promise<string | null> {
  const place = await reverseGeocode(lat, lng, isLowPriority);
  return place && placeLabel(place);
}

/** A brief name: "Horta, Portugal". */
export function placeLabel({ city, country, displayName }: GeocodeResult): string {
  if (city && country) return `${city}, ${country}`;
  return city || country || displayName.split(',').slice(0, 2).join(',').trim();
}
