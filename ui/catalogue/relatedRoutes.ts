import { haversineNm } from '../../common/sphere';
import { type CountryGuide, DESTINATIONS } from '../countries/destinations';
import { areaOf } from './areas';
import { type CruisingRoute, ROUTES } from './passages';

/** A passage's first or last waypoint within this distance of a port of entry counts as that port. */
const PASSAGE_END_NM = 5;

/** Whether a passage begins or ends in a country. */
const isRelated = ({ areas, variants }: CruisingRoute, { id, portsOfEntry }: CountryGuide): boolean =>
  areas?.some((area) => areaOf(area).country === id) ||
  variants
    .flatMap(({ waypoints }) => [waypoints[0], waypoints.at(-1)])
    .some(
      (end) =>
        end &&
        portsOfEntry.some((port) => haversineNm(end.lat, end.lng, port.lat, port.lng) <= PASSAGE_END_NM),
    );

export const relatedRoutes = (country: CountryGuide): CruisingRoute[] =>
  ROUTES.filter((route) => isRelated(route, country));

export const relatedCountries = (route: CruisingRoute): CountryGuide[] =>
  DESTINATIONS.filter((country) => isRelated(route, country));
