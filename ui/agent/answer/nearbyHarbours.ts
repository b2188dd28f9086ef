import type { LatLng } from '../../../common/sphere';
import { pause } from '../../core/net/pause';
import { type HarbourNearWay, harboursNearWay } from '../../harbours/nearWay/harboursNearWay';
import { harboursOnBoard } from '../../harbours/nearWay/harboursOnBoard';
import { seaAccess } from '../../harbours/nearWay/seaAccess';
import type { AgentAppContext } from './agentContext';

const MAX_HARBOURS = 10;
/** Timeout of the search for ways round land, which is slow on a long coast. */
const TIMEOUT_MS = 4000;

export interface NearbyHarbours {
  around: 'route' | 'boat' | 'chart';
  /** The nearest first, by water. An empty list doesn't mean that the coast has no harbour. */
  harbours: readonly HarbourNearWay[];
}

/**
 * Returns the harbours that a boat can reach from a place, the nearest first. One within a mile is left out: `harboursNearWay`
 * takes it for the harbour that the boat is leaving.
 */
export async function harboursAround(
  place: LatLng,
  signal?: AbortSignal,
): Promise<readonly HarbourNearWay[]> {
  return harboursNear([place, place], signal); // a way without length
}

async function harboursNear(
  way: readonly LatLng[],
  signal?: AbortSignal,
): Promise<readonly HarbourNearWay[]> {
  const legs = way.slice(1).map((to, i) => [way[i] as LatLng, to]);
  const search = harboursOnBoard(way)
    .then((candidates) => harboursNearWay(legs, candidates, seaAccess))
    .catch(() => []);
  const timeout = pause(TIMEOUT_MS, signal).then(
    () => [],
    () => [],
  );
  const harbours = await Promise.race([search, timeout]);
  return [...harbours].sort((a, b) => a.offNm - b.offNm).slice(0, MAX_HARBOURS);
}

/**
 * Returns the harbours along the active route. Without a route, those around the boat or, if its position is unknown,
 * around the centre of the chart.
 */
export async function nearbyHarbours(
  { activeRoute, boat, mapCenter }: AgentAppContext,
  signal?: AbortSignal,
): Promise<NearbyHarbours> {
  const waypoints = activeRoute?.waypoints ?? [];
  if (waypoints.length > 1) return { around: 'route', harbours: await harboursNear(waypoints, signal) };
  const around = boat ? 'boat' : 'chart';
  return { around, harbours: await harboursAround(boat ?? mapCenter, signal) };
}

const LABELS = {
  route: 'by water from the active route',
  boat: 'by water from the boat',
  chart: 'by water from the map center',
};

/** Returns the prompt's line about a harbour. */
export const harbourLine = ({ name, kind, lat, lng, offNm, isApproximate }: HarbourNearWay) =>
  `- ${name} (${kind}, ${lat.toFixed(3)},${lng.toFixed(3)}${isApproximate ? ', approximate' : ''}) — ${offNm.toFixed(0)} NM`;

/** Returns the section of the prompt that lists the harbours; empty without any. */
export function buildNearbyPoisSection({ around, harbours }: NearbyHarbours): string {
  if (harbours.length === 0) return '';
  return [`## Pilot guide: known harbours nearby (${LABELS[around]})`, ...harbours.map(harbourLine)].join(
    '\n',
  );
}
