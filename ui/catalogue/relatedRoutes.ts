import { haversineNm } from '../../common/sphere';
import type { CountryGuide } from '../countries/destinations';
import { areaOf } from './areas';
import { type CruisingRoute, ROUTES } from './passages';

/** A harbour of the catalogue and a port of entry so near are the same place. */
const SAME_NM = 5;

/** The passages that begin or end in a country. */
export function relatedRoutes({ id, portsOfEntry }: CountryGuide): CruisingRoute[] {
  return ROUTES.filter(
    ({ areas, variants }) =>
      areas?.some((area) => areaOf(area).country === id) ||
      variants
        .flatMap(({ waypoints }) => [waypoints[0], waypoints.at(-1)])
        .some(
          (end) =>
            end && portsOfEntry.some((port) => haversineNm(end.lat, end.lng, port.lat, port.lng) <= SAME_NM),
        ),
  );
}
