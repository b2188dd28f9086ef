import { landMask } from '../../../common/land/landTest';
import { shoreSquares } from '../../../common/land/shoreSquares';
import type { LatLng } from '../../../common/sphere';
import type { Told } from '../../core/i18n/texts';
import { ask, readOnBoard } from '../../core/net/ask';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { routeAroundLand } from '../../geo/ways/routeAroundLand';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import { harbourQuestion } from '../osm/harbourSquares';
import { type OsmHarbour, OsmHarbours } from '../osm/osmHarbour';
import { NEAR_WAY_NM } from './harboursNearWay';

const APART_NM = 15;

/** The squares of `harbourQuestion` that have a coast near a way, or near a single place, in its order. */
export async function squaresOfWay(way: readonly LatLng[]): Promise<string[]> {
  await ensureLandLoaded();
  const places = way.length > 1 ? resampleRouteEveryNm(way, APART_NM) : way;
  const squares = shoreSquares(landMask(), places, NEAR_WAY_NM);
  return squares.map(({ lat, lng }) => `${lat},${lng}`);
}

/** Those of a route, as it is drawn and as it leads round land. */
export async function squaresOfRoute(waypoints: readonly LatLng[], signal: AbortSignal): Promise<string[]> {
  // Without the ways the route as it is drawn tells the coast.
  const { legs } = await routeAroundLand(waypoints, { signal }).catch(() => ({ legs: [] }));
  signal.throwIfAborted();
  const ways = [waypoints, ...legs.flatMap((leg) => (leg ? [leg.points] : []))];
  return [...new Set((await Promise.all(ways.map(squaresOfWay))).flat())];
}

/** What is on board of these squares, by square. */
export async function squaresOnBoard(
  squares: readonly string[],
): Promise<Map<string, readonly OsmHarbour[]>> {
  const records = new Map<string, readonly OsmHarbour[]>();
  for (const square of squares) {
    const onBoard = await readOnBoard('overpass', harbourQuestion(square), OsmHarbours);
    if (onBoard) records.set(square, onBoard);
  }
  return records;
}

interface SquareAnswer {
  square: string;
  harbours: readonly OsmHarbour[];
}

/**
 * Asks for the harbours of squares, one after the other: the service is a public one. A square of which an answer of today
 * is on board costs no request. Returns why one didn't come, or null.
 */
export async function askForSquares(
  squares: readonly string[],
  signal: AbortSignal,
  onAnswer: (answer: SquareAnswer) => void,
): Promise<Told | null> {
  let failure: Told | null = null;
  for (const square of squares) {
    signal.throwIfAborted();
    const answer = await ask('overpass', harbourQuestion(square), OsmHarbours, {
      signal,
      hasTime: true,
      givesWay: true,
    });
    if (answer.phase === 'failed') {
      failure = answer.reason;
      if (answer.isCut) break; // none of the others would come either
    } else onAnswer({ square, harbours: answer.phase === 'ready' ? answer.value : [] });
  }
  return failure;
}
