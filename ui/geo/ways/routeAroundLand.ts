import type { ClosedStretch, Leg } from '../../../common/land/closedStretches';
import { landMask } from '../../../common/land/landTest';
import type { WayByCanal } from '../../../common/land/wayByCanal';
import type { Way, WayOptions } from '../../../common/land/waysRoundLand';
import { messageOf } from '../../../common/messageOf';
import type { LatLng } from '../../../common/sphere';
import { sendInSlices } from '../../core/arraysInSlices';
import { callWorker } from '../../core/workerCalls';
import { ensureLandLoaded } from '../land/loadLand';
import type { WaysRequest } from './waysWorker';

export type SafeRouteLeg = Way;

export interface SafeRouteResult {
  /** One for each leg of the route; null if there is no way by water. */
  legs: (SafeRouteLeg | null)[];
}

const ask = callWorker<WaysRequest>('Ways round land', () => {
  const worker = new Worker(new URL('./waysWorker.ts', import.meta.url), { type: 'module' });
  const post = (input: WaysRequest, transferred: Transferable[] = []) =>
    worker.postMessage({ id: 0, input }, transferred);
  sendInSlices({ ...landMask() }, (slice, transferred) => post({ slice }, transferred)).then(
    () => post('land is complete'),
    // Ends the worker like any other error in it. Its calls would wait for the land for ever.
    (error) => worker.dispatchEvent(new ErrorEvent('error', { message: messageOf(error) })),
  );
  return worker;
});

/** Finds the ways by water between two positions, the best first. Runs in a worker; aborting stops it. */
export async function findWaysRoundLand(
  from: LatLng,
  to: LatLng,
  options: WayOptions = {},
  signal?: AbortSignal,
): Promise<Way[]> {
  await ensureLandLoaded();
  if (import.meta.env.SSR)
    return (await import('../../../common/land/waysRoundLand')).waysRoundLand(from, to, options);
  return ask({ from, to, options }, signal);
}

/** Finds the way through a canal that is shorter than the way round land. Runs in the worker. */
export async function findWayByCanal(from: LatLng, to: LatLng, roundNm: number): Promise<WayByCanal | null> {
  await ensureLandLoaded();
  return import.meta.env.SSR
    ? (await import('../../../common/land/wayByCanal')).wayByCanal(from, to, roundNm)
    : ask({ from: positionOf(from), to: positionOf(to), roundNm });
}

/** Whether a position, or the harbour there, has access to the open sea. Runs in the worker. */
export async function isNearOpenWater(place: LatLng): Promise<boolean> {
  await ensureLandLoaded();
  return import.meta.env.SSR
    ? (await import('../../../common/land/waysRoundLand')).isNearOpenWater(place)
    : ask({ place });
}

/** Drops all other fields, which may not be cloneable. */
const positionOf = ({ lat, lng }: LatLng): LatLng => ({ lat, lng });

/** Returns the closed stretches of each leg. Runs in the worker. */
export async function findClosedStretches(legs: readonly Leg[]): Promise<ClosedStretch[][]> {
  await ensureLandLoaded();
  if (!import.meta.env.SSR)
    return ask({ legs: legs.map(([from, to]) => [positionOf(from), positionOf(to)]) });
  const { closedStretches } = await import('../../../common/land/closedStretches');
  return legs.map(([from, to]) => closedStretches(from, to));
}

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
