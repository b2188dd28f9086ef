import { haversineNm, type LatLng } from '../../../common/sphere';
import { isNearLand } from '../../geo/land/landNearby';
import type { AisTarget } from '../ais/aisTarget';
import type { CpaResult, Moving } from './collision';

/** Below this speed a ship counts as lying still. */
export const TARGET_MIN_KN = 0.3;

/** Below this speed many transponders send no course. Such a ship counts as lying still, too. */
const NO_COURSE_KN = 1;

/** Whether a ship reports that it lies still: at anchor, adrift, hove to or hauling its nets. */
export const isAtRest = ({ sog, cog, liesStill }: AisTarget) =>
  liesStill || (sog !== null && sog < (cog === null ? NO_COURSE_KN : TARGET_MIN_KN));

/** This many ships at rest within this distance make a harbour or an anchorage. */
const NEIGHBOURS = 3;
const NEIGHBOUR_NM = 0.25;

const isAmongShipsAtRest = ({ lat, lng }: LatLng, others: readonly AisTarget[]) =>
  others.filter((ship) => isAtRest(ship) && haversineNm(ship.lat, ship.lng, lat, lng) <= NEIGHBOUR_NM)
    .length >= NEIGHBOURS;

/**
 * A boat that lies still farther than this from land is becalmed or hove to, unless she lies among ships at rest. A ship that far
 * out is an obstacle, whatever it reports: the crew sets "moored" by hand, and may forget it.
 */
const OFF_LAND_NM = 2;

/** Whether a boat that lies still may be in a harbour or an anchorage. */
export const mayBeInHarbour = (boat: LatLng, targets: readonly AisTarget[]): boolean =>
  isAmongShipsAtRest(boat, targets) || (isNearLand(boat, OFF_LAND_NM) ?? true);

/** So close to land somebody is on deck, and ships at rest are moored or at anchor. */
const CLOSE_TO_LAND_NM = 0.25;

/** Whether a ship at rest lies in a harbour or an anchorage, where boats pass close on purpose. */
function isInHarbour(ship: AisTarget, targets: readonly AisTarget[]): boolean {
  const others = targets.filter(({ mmsi }) => mmsi !== ship.mmsi);
  const seemsMoored = ship.state === 'moored' || isAmongShipsAtRest(ship, others);
  // While the land isn't loaded, a needless alarm in a harbour is better than none at sea.
  return isNearLand(ship, seemsMoored ? OFF_LAND_NM : CLOSE_TO_LAND_NM) ?? false;
}

/** A ship lying still is a danger from this many minutes before the boat passes it. */
export const STILL_SOON_MIN = 10;
/**
 * Whether a ship lying still is worth an alarm: a slower boat hardly runs into it. She has time to see it, or means to go there.
 */
const OWN_MIN_KN = 2;
/** The limit while the ship is a danger already, so that a lull doesn't end it. */
const OWN_MIN_ON_KN = 1.5;
export const STILL_DANGER_NM = 0.1;
/** The limit for a ship that is a danger already. Else the boat's yawing would end the danger and start it again. */
const STILL_DANGER_ON_NM = 0.2;

/**
 * The CPA in miles below which a ship lying still is a danger: 0 while the boat is slow, null in a harbour or an anchorage.
 * `lastNm` is the result of the last check.
 */
export function stillDangerNm(
  ship: AisTarget,
  { cpa, tcpa }: CpaResult,
  ownShip: Moving,
  targets: readonly AisTarget[],
  lastNm = 0,
): number | null {
  if (isInHarbour(ship, targets)) return null;
  const wasOn = lastNm === STILL_DANGER_ON_NM;
  if (ownShip.sog < (wasOn ? OWN_MIN_ON_KN : OWN_MIN_KN)) return 0;
  return wasOn || (cpa < STILL_DANGER_NM && tcpa < STILL_SOON_MIN) ? STILL_DANGER_ON_NM : STILL_DANGER_NM;
}
