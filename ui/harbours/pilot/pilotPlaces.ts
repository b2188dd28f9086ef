import { maxBy } from '../../../common/maxBy';
import { haversineNm } from '../../../common/sphere';
import type { CardPlace } from '../../core/feature';
import type { ContentLanguage } from '../../core/i18n/language';
import type { Place } from '../../core/map/places/place';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import type { PoiType, SeaSeekPoi } from './seaSeekPoi';
import { type BuiltInPoi, seaSeekPoisIn } from './seaSeekPois';

/** A place of SeaSeek, the built-in pilot guide, or one of the sailor's own, in the form that the chart and the lists need. */
export type PilotPlace = Place & SeaSeekPoi & Partial<Pick<BuiltInPoi, 'country' | 'region' | 'otherNames'>>;

export const placeOf = (poi: SeaSeekPoi | BuiltInPoi): PilotPlace => ({
  ...poi,
  kind: poi.type,
  isOwn: poi.isUserCreated === true,
});

const builtInPlaces = { en: seaSeekPoisIn('en').map(placeOf), fr: seaSeekPoisIn('fr').map(placeOf) };

/** Returns the built-in places, followed by the sailor's own. */
export const pilotPlaces = (
  userPOIs: readonly SeaSeekPoi[],
  language: ContentLanguage,
): readonly PilotPlace[] => [...builtInPlaces[language], ...userPOIs.map(placeOf)];

/** A place of the sailor's own lies in the country of the nearest built-in place, if that isn't farther away. */
const SAME_COAST_NM = 30;

/** The country of a place, for its rescue centre and weather broadcasts. */
export function countryOf({ lat, lng, country }: PilotPlace): string | undefined {
  if (country) return country;
  const milesTo = (place: PilotPlace) => haversineNm(lat, lng, place.lat, place.lng);
  const nearest = maxBy(builtInPlaces.en, (place) => -milesTo(place));
  return nearest && milesTo(nearest) <= SAME_COAST_NM ? nearest.country : undefined;
}

const CARD_KINDS: Partial<Record<PoiType, CardPlace['kind']>> = {
  port: 'port',
  marina: 'marina',
  anchorage: 'anchorage',
};

/** Converts a place to the form that `<AboutPlace>` takes. */
export const cardPlaceOf = ({ lat, lng, name, type, country }: PilotPlace): CardPlace => ({
  lat,
  lng,
  name,
  kind: CARD_KINDS[type] ?? 'other',
  country,
});

/** Appends a place to the active route, or to a new one. */
export function addPilotPlace({ id, name, lat, lng, isOwn }: PilotPlace) {
  useUserRoutes.getState().addSeaSeekWaypoint({ id, name, lat, lng, isApproximate: !isOwn });
}
