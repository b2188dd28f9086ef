import type { LatLng } from '../../../common/sphere';
import { pause } from '../../core/net/pause';
import { type HarbourNearWay, harboursNearWay } from '../../harbours/nearWay/harboursNearWay';
import { harboursOnBoard } from '../../harbours/nearWay/harboursOnBoard';
import { seaAccess } from '../../harbours/nearWay/seaAccess';
import type { AgentAppContext } from './agentContext';

const MOST = 10;
/** Ways round land take time on a long coast, and a question doesn't wait for them. */
const PATIENCE_MS = 4000;

export interface NearbyHarbours {
  around: 'route' | 'boat' | 'chart';
  /** The nearest first, by water. That there is none says nothing about the coast. */
  harbours: readonly HarbourNearWay[];
}

/** The harbours that a boat can run to from a place. */
export async function harboursAround(
  place: LatLng,
  signal?: AbortSignal,
): Promise<readonly HarbourNearWay[]> {
  return near([place, place], signal);
}

async function near(way: readonly LatLng[], signal?: AbortSignal): Promise<readonly HarbourNearWay[]> {
  const legs = way.slice(1).map((to, i) => [way[i] as LatLng, to]);
  const found = harboursOnBoard(way)
    .then((known) => harboursNearWay(legs, known, seaAccess))
    .catch(() => []);
  const late = pause(PATIENCE_MS, signal).then(
    () => [],
    () => [],
  );
  const harbours = await Promise.race([found, late]);
  return [...harbours].sort((a, b) => a.offNm - b.offNm).slice(0, MOST);
}

/** Along the active route, else around the boat, else where the chart looks. */
export async function nearbyHarbours(
  { activeRoute, boat, mapCenter }: AgentAppContext,
  signal?: AbortSignal,
): Promise<NearbyHarbours> {
  const waypoints = activeRoute?.waypoints ?? [];
  if (waypoints.length > 1) return { around: 'route', harbours: await near(waypoints, signal) };
  const around = boat ? 'boat' : 'chart';
  return { around, harbours: await harboursAround(boat ?? mapCenter, signal) };
}

const LABELS = {
  route: 'by water from the active route',
  boat: 'by water from the boat',
  chart: 'by water from the map center',
};

export const harbourLine = ({ name, kind, lat, lng, offNm, isApproximate }: HarbourNearWay) =>
  `- ${name} (${kind}, ${lat.toFixed(3)},${lng.toFixed(3)}${isApproximate ? ', approximate' : ''}) — ${offNm.toFixed(0)} nm`;

/** For the language model; empty where none is known. */
export function buildNearbyPoisSection({ around, harbours }: NearbyHarbours): string {
  if (harbours.length === 0) return '';
  return [`## Pilot guide: known harbours nearby (${LABELS[around]})`, ...harbours.map(harbourLine)].join(
    '\n',
  );
}
