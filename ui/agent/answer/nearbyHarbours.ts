import type { LatLng } from '../../../common/sphere';
import { harboursNearWay } from '../../harbours/nearWay/harboursNearWay';
import { harboursOnBoard, type KnownHarbour } from '../../harbours/nearWay/knownHarbours';
import { sheltersFrom } from '../../shelter/search/sheltersFrom';
import { mentionsIn } from '../knowledge/mentionsIn';
import type { NamedPlace } from '../knowledge/namedPlaces';
import { asksAbout } from '../knowledge/subjects';
import type { AgentAppContext } from './agentContext';

const MAX_HARBOURS = 8;
/** Timeout of the searches for ways round land and for the weather on them, long enough for a slow computer. */
const TIMEOUT_MS = 20_000;

export interface NearbyHarbour extends KnownHarbour {
  /** Distance by water. */
  offNm: number;
}

/** Harbours near the sailor. An empty list doesn't mean that the coast has none. */
export interface NearbyHarbours {
  /** What the first list lies around. */
  around: 'boat' | 'chart' | 'place';
  /** The place that the question names, if the pilot guide has no harbour there or the program doesn't know it. */
  place?: NamedPlace | undefined;
  /** The nearest first; for a question about shelter in the order of the tab "Shelter". */
  harbours: readonly NearbyHarbour[];
  /** Further ones, along the active route. */
  alongRoute: readonly NearbyHarbour[];
}

/** Returns the harbours that a boat can reach from a place, the nearest first. */
export async function harboursAround(place: LatLng, signal?: AbortSignal): Promise<readonly NearbyHarbour[]> {
  return harboursNear([place, place], signal); // a way without length
}

async function harboursNear(way: readonly LatLng[], signal?: AbortSignal): Promise<readonly NearbyHarbour[]> {
  const legs = way.slice(1).map((to, i) => [way[i] as LatLng, to]);
  const timeout = AbortSignal.timeout(TIMEOUT_MS);
  const end = signal ? AbortSignal.any([signal, timeout]) : timeout;
  const harbours = await harboursOnBoard(way)
    .then((candidates) => harboursNearWay(legs, candidates, end))
    .catch(() => []);
  return [...harbours].sort((a, b) => a.offNm - b.offNm).slice(0, MAX_HARBOURS);
}

async function shelters(place: LatLng, signal: AbortSignal): Promise<readonly NearbyHarbour[]> {
  const timeout = AbortSignal.timeout(TIMEOUT_MS);
  const found = await sheltersFrom(place, AbortSignal.any([signal, timeout])).catch(() => []);
  return found.map((shelter) => ({ ...shelter, offNm: shelter.distanceNm }));
}

/** Returns the nearest harbours, also those a day's sail away if a boat at sea has none closer. */
async function harboursFromSea(boat: LatLng, signal: AbortSignal): Promise<readonly NearbyHarbour[]> {
  const harbours = await harboursAround(boat, signal);
  return harbours.length > 0
    ? harbours
    : [...(await shelters(boat, signal))].sort((a, b) => a.offNm - b.offNm);
}

/**
 * Returns the harbours around a named place that has none in the pilot guide, otherwise around the boat or, if its position is unknown,
 * the centre of the chart. Adds those along the active route.
 */
export async function nearbyHarbours(
  { activeRoute, boat, mapCenter }: AgentAppContext,
  question: string,
  signal: AbortSignal,
): Promise<NearbyHarbours> {
  const isForShelter = asksAbout(question, 'shelter');
  const named = (await mentionsIn(question, [boat ?? mapCenter])).map(({ place }) => place);
  const place = named.find(
    ({ position, harbour, isUnknown }) => isUnknown || (position && (isForShelter || !harbour)),
  );
  const centre = place?.position ?? boat ?? mapCenter;
  const way = place ? [] : (activeRoute?.waypoints ?? []);
  const isFromBoat = boat !== null && !place && asksAbout(question, 'harbours');
  const search = isForShelter ? shelters : isFromBoat ? harboursFromSea : harboursAround;
  const [harbours, alongRoute] = await Promise.all([
    search(centre, signal),
    way.length > 1 && !isForShelter ? harboursNear(way, signal) : [],
  ]);
  const listedIds = new Set(harbours.map(({ id }) => id));
  return {
    around: place?.position ? 'place' : boat ? 'boat' : 'chart',
    place,
    harbours,
    alongRoute: alongRoute.filter(({ id }) => !listedIds.has(id)),
  };
}

const LABELS = {
  route: 'by water from the active route',
  boat: 'by water from the boat',
  chart: 'by water from the map center',
  place: 'by water from the place that the user names',
};

/** Returns the prompt's line about a harbour. */
export function harbourLine({ name, kind, lat, lng, offNm, isApproximate, hasBar }: NearbyHarbour): string {
  const position = `${lat.toFixed(3)},${lng.toFixed(3)}`;
  const notes = [isApproximate && 'approximate', hasBar && 'breaks in an onshore sea'];
  return `- ${name} (${[kind, position, ...notes].filter(Boolean).join(', ')}) — ${offNm.toFixed(0)} NM`;
}

/** Returns the sections of the prompt that list the harbours; empty without any. */
export function buildNearbyPoisSection({ around, harbours, alongRoute }: NearbyHarbours): string {
  const section = (from: keyof typeof LABELS, listed: readonly NearbyHarbour[]) =>
    listed.length === 0
      ? []
      : [`## Pilot guide: known harbours nearby (${LABELS[from]})`, ...listed.map(harbourLine)];
  return [...section(around, harbours), ...section('route', alongRoute)].join('\n');
}
