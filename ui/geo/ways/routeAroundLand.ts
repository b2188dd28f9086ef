import type { Leg, Stretch } from '../../../common/land/landOnLeg';
import { landMask } from '../../../common/land/landTest';
import type { Way, WayOptions } from '../../../common/land/waysRoundLand';
import type { LatLng } from '../../../common/sphere';
import { callWorker } from '../../core/workerCalls';
import { ensureLandLoaded } from '../land/loadLand';
import type { WaysQuestion } from './waysWorker';

export type SafeRouteLeg = Way;

export interface SafeRouteResult {
  /** One for each pair of waypoints; null where there is no way by water. */
  legs: (SafeRouteLeg | null)[];
}

const ask = callWorker<WaysQuestion>('Ways round land', () => {
  const worker = new Worker(new URL('./waysWorker.ts', import.meta.url), { type: 'module' });
  worker.postMessage({ id: 0, question: { land: landMask() } });
  return worker;
});

/** The ways from one position to another, the best first, worked out in a thread of their own until it is cancelled. */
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

/** Whether a boat gets from a position, or from the harbour there, to the open sea. */
export async function isNearOpenWater(place: LatLng): Promise<boolean> {
  await ensureLandLoaded();
  return import.meta.env.SSR
    ? (await import('../../../common/land/waysRoundLand')).isNearOpenWater(place)
    : ask({ place });
}

const placeOf = ({ lat, lng }: LatLng): LatLng => ({ lat, lng });

/** Where each of these legs leads over land, worked out there too. */
export async function findLandOnLegs(legs: readonly Leg[]): Promise<Stretch[][]> {
  await ensureLandLoaded();
  if (!import.meta.env.SSR) return ask({ legs: legs.map(([from, to]) => [placeOf(from), placeOf(to)]) });
  const { landOnLeg } = await import('../../../common/land/landOnLeg');
  return legs.map(([from, to]) => landOnLeg(from, to));
}

/** Each leg of a route kept on the water. A cancelled run stops after the leg that it is at. */
export async function routeAroundLand(
  waypoints: readonly LatLng[],
  { keepOut, signal }: Pick<WayOptions, 'keepOut'> & { signal?: AbortSignal } = {},
): Promise<SafeRouteResult> {
  const legs: (SafeRouteLeg | null)[] = [];
  for (const [i, to] of waypoints.slice(1).entries()) {
    signal?.throwIfAborted();
    const from = waypoints[i] as LatLng;
    const [best] = await findWaysRoundLand(
      { lat: from.lat, lng: from.lng },
      { lat: to.lat, lng: to.lng },
      { keepOut, isDrawn: true },
    );
    legs.push(best ?? null);
  }
  signal?.throwIfAborted();
  return { legs };
}
