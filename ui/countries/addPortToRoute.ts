import { contentLanguage } from '../core/i18n/language';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { type CountryGuide, type PortOfEntry, portName } from './destinations';

/** Adds a port of entry to the route, in the same way as a place of the pilot guide ("SeaSeek"). */
export function addPortToRoute(country: CountryGuide, port: PortOfEntry) {
  const { lat, lng } = port;
  const id = `${country.id}-${port.name}`;
  const name = portName(country, port, contentLanguage());
  useUserRoutes.getState().addSeaSeekWaypoint({ id, name, lat, lng, isApproximate: true });
}
