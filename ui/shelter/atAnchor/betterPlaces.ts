import { haversineNm, type LatLng } from '../../../common/sphere';
import type { KnownHarbour } from '../../harbours/nearWay/harboursNearWay';
import { harboursOnBoard } from '../../harbours/nearWay/harboursOnBoard';
import { seaAccess } from '../../harbours/nearWay/seaAccess';
import { leastSheltered, type ProtectionHour, protectionHours } from '../protection/protection';
import { MOST_NEW_PLACES, terrainOf } from '../protection/terrain';

const ALT_ANCHORAGE_RADIUS_NM = 5;
const MAX_ALT_ANCHORAGES = 5;
const ANCHORAGES_LOOKED_AT = 8;
const PORT_SEARCH_RADIUS_NM = 10;
const MAX_NEARBY_PORTS = 5;
/** What lies nearer is the anchorage where she lies. */
const SAME_NM = 0.3;

export interface NearHarbour extends KnownHarbour {
  /** By water. */
  distanceNm: number;
  /** The least of the next 24 hours; null for a harbour, whose entrance and moles nobody here knows. */
  lowest: number | null;
}

/** The nearest so many within a distance, by water. */
async function nearest(
  at: LatLng,
  harbours: readonly KnownHarbour[],
  withinNm: number,
  atMost: number,
): Promise<NearHarbour[]> {
  const near = harbours
    .map((harbour) => ({ harbour, nm: haversineNm(at.lat, at.lng, harbour.lat, harbour.lng) }))
    .filter(({ nm }) => nm <= withinNm && nm > SAME_NM)
    .sort((a, b) => a.nm - b.nm)
    .slice(0, atMost);
  const found: NearHarbour[] = [];
  for (const { harbour } of near) {
    const distanceNm = await seaAccess.milesByWater(at, harbour);
    if (distanceNm !== null) found.push({ ...harbour, distanceNm, lowest: null });
  }
  return found.sort((a, b) => a.distanceNm - b.distanceNm);
}

/** Each new forecast has the places looked at again, and each look could ask for others. */
let lookedFrom: LatLng | null = null;
let mayAskFor = MOST_NEW_PLACES;

export interface BetterPlaces {
  anchorages: readonly NearHarbour[];
  ports: readonly NearHarbour[];
  isSearching: boolean;
}

/**
 * The anchorages nearby that shelter better than the boat's in the same weather, the best first, and the nearest harbours.
 * `tell` hears of each step: terrain that isn't on board can take a minute.
 */
export async function findBetterPlaces(
  at: LatLng,
  hours: readonly ProtectionHour[],
  tell: (found: BetterPlaces) => void,
  signal: AbortSignal,
): Promise<void> {
  const lowest = leastSheltered(hours)?.scores?.overallScore ?? 0;
  const all = await harboursOnBoard([at]);
  const isAnchorage = ({ kind }: KnownHarbour) => kind === 'anchorage';
  const candidates = await nearest(
    at,
    all.filter(isAnchorage),
    ALT_ANCHORAGE_RADIUS_NM,
    ANCHORAGES_LOOKED_AT,
  );
  signal.throwIfAborted();
  const others = all.filter((harbour) => !isAnchorage(harbour));
  const ports = await nearest(at, others, PORT_SEARCH_RADIUS_NM, MAX_NEARBY_PORTS);
  signal.throwIfAborted();
  let anchorages: NearHarbour[] = [];
  if (lookedFrom?.lat !== at.lat || lookedFrom.lng !== at.lng)
    [lookedFrom, mayAskFor] = [at, MOST_NEW_PLACES];
  const told = (isSearching: boolean) => tell({ anchorages, ports, isSearching });
  told(true);
  await terrainOf(
    candidates,
    (place, terrain, isNew) => {
      if (isNew && terrain.phase !== 'failed') mayAskFor--;
      if (terrain.phase !== 'ready' || signal.aborted) return;
      const least = leastSheltered(protectionHours(terrain.sectors, hours))?.scores?.overallScore ?? 0;
      if (least <= lowest) return;
      anchorages = [...anchorages, { ...place, lowest: least }]
        .sort((a, b) => (b.lowest ?? 0) - (a.lowest ?? 0))
        .slice(0, MAX_ALT_ANCHORAGES);
      told(true);
    },
    { signal, mostNew: mayAskFor },
  );
  signal.throwIfAborted();
  told(false);
}
