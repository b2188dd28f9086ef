import type { ClosedStretch, Leg } from '../../../common/land/closedStretches';
import type { WayByCanal } from '../../../common/land/wayByCanal';
import type { ClearWay } from '../../../common/land/waysRoundDangers';
import type { WayOptions } from '../../../common/land/waysRoundLand';
import type { LatLng } from '../../../common/sphere';
import { callWays } from './callWays';
import { readDangersOn } from './osmDangersOnWays';

export type SafeRouteLeg = ClearWay;

export interface SafeRouteResult {
  /** One for each leg of the route; null if there is no way by water. */
  legs: (SafeRouteLeg | null)[];
}

/** Finds the ways by water between two positions, the best first. Runs in a worker; aborting stops it. */
export async function findWaysRoundLand(
  from: LatLng,
  to: LatLng,
  options: WayOptions = {},
  signal?: AbortSignal,
): Promise<SafeRouteLeg[]> {
  const find = () => callWays<SafeRouteLeg[]>({ from, to, options }, signal);
  await readDangersOn([from, to]);
  const ways = await find();
  return (await readDangersOn(ways.flatMap(({ points }) => points))) ? find() : ways;
}

/** Finds the way through a canal that is shorter than the way round land. Runs in the worker. */
export const findWayByCanal = (from: LatLng, to: LatLng, roundNm: number): Promise<WayByCanal | null> =>
  callWays({ from: positionOf(from), to: positionOf(to), roundNm });

/** Whether a position, or the harbour there, has access to the open sea. Runs in the worker. */
export const isNearOpenWater = (place: LatLng): Promise<boolean> => callWays({ place });

/** Drops all other fields, which may not be cloneable. */
const positionOf = ({ lat, lng }: LatLng): LatLng => ({ lat, lng });

/** Returns the closed stretches of each leg. Runs in the worker. */
export const findClosedStretches = (legs: readonly Leg[]): Promise<ClosedStretch[][]> =>
  callWays({ legs: legs.map(([from, to]) => [positionOf(from), positionOf(to)]) });

/** Replaces each leg of a route by a way round land. After an abort the current leg is still finished. */
export async function routeAroundLand(
  waypoints: readonly LatLng[],
  { keepOut, signal }: Pick<WayOptions, 'keepOut'> & { signal?: AbortSignal } = {},
): Promise<SafeRouteResult> {
  const legs: (SafeRouteLeg | null)[] = [];
  for (const [i, to] of waypoints.slice(1).entries()) {
    signal?.throwIfAborted();
    const from = waypoints[i] as LatLng;
    const [best] = await findWaysRoundLand(positionOf(from), positionOf(to), { keepOut, isDrawn: true });
    legs.push(best ?? null);
  }
  signal?.throwIfAborted();
  return { legs };
}
