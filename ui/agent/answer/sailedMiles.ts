import type { LatLng } from '../../../common/sphere';
import { findWaysRoundLand } from '../../geo/ways/routeAroundLand';

const MOST_KNOWN = 200;
const known = new Map<string, Promise<number | null>>();

/** The miles that a boat sails from one place to another, round land; null where no way leads there. */
export function sailedMiles(from: LatLng, to: LatLng): Promise<number | null> {
  const ends = [from, to].map(({ lat, lng }) => ({ lat, lng })) as [LatLng, LatLng];
  const key = JSON.stringify(ends);
  const before = known.get(key);
  if (before) return before;
  const miles = findWaysRoundLand(...ends).then(
    ([best]) => best?.distanceNm ?? null,
    () => null, // given up
  );
  if (known.size >= MOST_KNOWN) known.clear();
  known.set(key, miles);
  return miles;
}
