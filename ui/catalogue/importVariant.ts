import { contentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { showTab } from '../core/session/useSidebar';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { catalogue } from './catalogueTexts';
import type { RouteVariant } from './passages';
import { placeName } from './placeNames';
import { clearRoute } from './useSelectedPassageRoute';

/**
 * Saves a variant of a catalogue passage as one of the sailor's routes. The warning that it is only for planning goes into a
 * note at the first waypoint, so that exports contain it.
 */
export function importVariant({ waypoints }: RouteVariant, name: string) {
  const language = contentLanguage();
  const note = textsIn(language)(catalogue.forPlanning);
  const now = Date.now();
  useUserRoutes.getState().importRoute(
    name,
    waypoints.map(({ lat, lng, name: place }, i) => ({
      id: `wp-passage-${now}-${i}`,
      lat,
      lng,
      ...(place && { name: placeName(place, language) }),
      ...(i === 0 && { note }),
    })),
  );
  clearRoute();
  showTab('route/route');
}
