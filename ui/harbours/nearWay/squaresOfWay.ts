import { landMask } from '../../../common/land/landTest';
import { shoreSquares } from '../../../common/land/shoreSquares';
import { haversineNm, type LatLng } from '../../../common/sphere';
import type { Message } from '../../core/i18n/texts';
import { ask, readStoredData } from '../../core/net/ask';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { routeAroundLand } from '../../geo/ways/routeAroundLand';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import { harboursQuery } from '../osm/harbourSquares';
import { type OsmHarbour, OsmHarbours } from '../osm/osmHarbour';

/** Maximum distance between a harbour and the way, the boat's planned path. */
export const NEAR_WAY_NM = 30;
/** Spacing of the points along the way that are checked for a coast nearby. */
const SPACING_NM = 15;

/**
 * Returns the square degrees that have a coast near a way, or near a single place, in the order of the way. Each is an argument
 * for `harboursQuery`: "48,-5".
 */
export async function squaresOfWay(way: readonly LatLng[]): Promise<string[]> {
  await ensureLandLoaded();
  const places = way.length > 1 ? resampleRouteEveryNm(way, SPACING_NM) : way;
  const squares = shoreSquares(landMask(), places, NEAR_WAY_NM);
  return squares.map(({ lat, lng }) => `${lat},${lng}`);
}

/** Like `squaresOfWay`, but for a route: the squares along its straight legs, and along the way that leads round land. */
export async function squaresOfRoute(waypoints: readonly LatLng[], signal: AbortSignal): Promise<string[]> {
  // If the search for a way fails, the squares along the straight legs remain.
  const { legs } = await routeAroundLand(waypoints, { signal }).catch(() => ({ legs: [] }));
  signal.throwIfAborted();
  const ways = [waypoints, ...legs.flatMap((leg) => (leg ? [leg.points] : []))];
  return [...new Set((await Promise.all(ways.map(squaresOfWay))).flat())];
}

/** Sorts squares by the distance of their middles from a place, so that the most useful are requested first. */
export const nearestFirst = (squares: readonly string[], { lat, lng }: LatLng): string[] => {
  const distanceNm = (square: string) => {
    const [south = 0, west = 0] = square.split(',').map(Number);
    return haversineNm(lat, lng, south + 0.5, west + 0.5);
  };
  return squares.toSorted((a, b) => distanceNm(a) - distanceNm(b));
};

/** Returns the cached harbours of these squares, by square. Squares that aren't in the cache are missing. */
export async function squaresOnBoard(
  squares: readonly string[],
): Promise<Map<string, readonly OsmHarbour[]>> {
  const records = new Map<string, readonly OsmHarbour[]>();
  for (const square of squares) {
    const harbours = await readStoredData('overpass', harboursQuery(square), OsmHarbours);
    if (harbours) records.set(square, harbours);
  }
  return records;
}

interface SquareHarbours {
  square: string;
  harbours: readonly OsmHarbour[];
}

/**
 * Requests the harbours of squares from OpenStreetMap, one after the other, because the service is a public one. A square that
 * was cached less than a day ago costs no request. Returns the reason of the last failure, or null.
 */
export async function askForSquares(
  squares: readonly string[],
  signal: AbortSignal,
  onLoaded: (loaded: SquareHarbours) => void,
): Promise<Message | null> {
  let failure: Message | null = null;
  for (const square of squares) {
    signal.throwIfAborted();
    const answer = await ask('overpass', harboursQuery(square), OsmHarbours, {
      signal,
      waitForNew: true,
      isLowPriority: true,
    });
    if (answer.phase === 'failed') {
      failure = answer.reason;
      if (answer.isOffline) break; // no connection: the other requests would fail too
    } else onLoaded({ square, harbours: answer.phase === 'ready' ? answer.value : [] });
  }
  return failure;
}
