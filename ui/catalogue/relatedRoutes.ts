import { haversineNm } from '../../common/sphere';
import type { CountryGuide } from '../countries/destinations';
import { areaOf } from './areas';
import { type CruisingRoute, ROUTES } from './passages';

/** A passage's first or last waypoint within this distance of a port of entry counts as that port. */
const SAME_PLACE_NM = 5;

/** Returns the passages that begin or end in a country. */
export function relatedRoutes({ id, portsOfEntry }: CountryGuide): CruisingRoute[] {
  return ROUTES.filter(
    ({ areas, variants }) =>
      areas?.some((area) => areaOf(area).country === id) ||
      variants
        .flatMap(({ waypoints }) => [waypoints[0], waypoints.at(-1)])
        .some(
          (end) =>
            end &&
            portsOfEntry.some((port) => haversineNm(end.lat, end.lng, port.lat, port.lng) <= SAME_PLACE_NM),
        ),
  );
}
