import { haversineNm, type LatLng } from '../../../common/sphere';
import { harboursOnBoard, type KnownHarbour } from '../../harbours/nearWay/knownHarbours';
import { wayToHarbour } from '../../harbours/nearWay/wayToHarbour';
import { leastSheltered, type ProtectionHour, protectionHours } from '../protection/protection';
import { MAX_NEW_PLACES, terrainOfPlaces } from '../protection/terrain';

const ALT_ANCHORAGE_RADIUS_NM = 5;
const MAX_ALT_ANCHORAGES = 5;
const MAX_JUDGED_ANCHORAGES = 8;
const PORT_SEARCH_RADIUS_NM = 10;
const MAX_NEARBY_PORTS = 5;
/** A place nearer than this is the one where the boat lies. */
const AT_BOAT_NM = 0.3;

export interface NearHarbour extends KnownHarbour {
  /** By water. */
  distanceNm: number;
  /**
   * Lowest protection score of the next 24 hours. Null for a harbour, whose moles and entrance aren't in the terrain
   * data.
   */
  lowestScore: number | null;
}

/**
 * The harbours nearest to a position, sorted by their distance by water. Those that can't be reached by water are left
 * out.
 */
async function nearestByWater(
  position: LatLng,
  harbours: readonly KnownHarbour[],
  radiusNm: number,
  maxCount: number,
  signal: AbortSignal,
): Promise<NearHarbour[]> {
  const nearest = harbours
    .map((harbour) => ({ harbour, nm: haversineNm(position.lat, position.lng, harbour.lat, harbour.lng) }))
    .filter(({ nm }) => nm <= radiusNm && nm > AT_BOAT_NM)
    .sort((a, b) => a.nm - b.nm)
    .slice(0, maxCount);
  const reachable: NearHarbour[] = [];
  for (const { harbour } of nearest) {
    const way = await wayToHarbour(harbour, position, signal);
    if (way) reachable.push({ ...harbour, ...way, lowestScore: null });
  }
  return reachable.sort((a, b) => a.distanceNm - b.distanceNm);
}

/**
 * Number of places whose terrain may still be requested while the boat stays at a position. A singleton, because each new
 * forecast repeats the search, which could request other places each time.
 */
const quota = { position: null as LatLng | null, newPlacesLeft: MAX_NEW_PLACES };

function newPlacesLeftAt(position: LatLng): number {
  if (quota.position?.lat !== position.lat || quota.position.lng !== position.lng) {
    quota.position = position;
    quota.newPlacesLeft = MAX_NEW_PLACES;
  }
  return quota.newPlacesLeft;
}

export interface BetterPlaces {
  anchorages: readonly NearHarbour[];
  ports: readonly NearHarbour[];
  isSearching: boolean;
}

/**
 * Finds anchorages nearby that are better protected than the boat's own in the same weather, the best first, and the nearest
 * harbours. Calls `onUpdate` after each step, since requests for terrain can take a minute.
 */
export async function findBetterPlaces(
  position: LatLng,
  hours: readonly ProtectionHour[],
  onUpdate: (places: BetterPlaces) => void,
  signal: AbortSignal,
): Promise<void> {
  const lowestScoreIn = (weather: readonly ProtectionHour[]) =>
    leastSheltered(weather)?.scores?.overallScore ?? 0;
  const ownScore = lowestScoreIn(hours);
  const harbours = await harboursOnBoard([position]);
  const candidates = await nearestByWater(
    position,
    harbours.filter(({ kind }) => kind === 'anchorage'),
    ALT_ANCHORAGE_RADIUS_NM,
    MAX_JUDGED_ANCHORAGES,
    signal,
  );
  const ports = await nearestByWater(
    position,
    harbours.filter(({ kind }) => kind !== 'anchorage'),
    PORT_SEARCH_RADIUS_NM,
    MAX_NEARBY_PORTS,
    signal,
  );
  let anchorages: NearHarbour[] = [];
  onUpdate({ anchorages, ports, isSearching: true });
  await terrainOfPlaces(
    candidates,
    (place, terrain, isNew) => {
      if (isNew && terrain.phase !== 'failed') quota.newPlacesLeft--;
      if (terrain.phase !== 'ready' || signal.aborted) return;
      const lowestScore = lowestScoreIn(protectionHours(terrain.sectors, hours));
      if (lowestScore <= ownScore) return;
      anchorages = [...anchorages, { ...place, lowestScore }]
        .sort((a, b) => (b.lowestScore ?? 0) - (a.lowestScore ?? 0))
        .slice(0, MAX_ALT_ANCHORAGES);
      onUpdate({ anchorages, ports, isSearching: true });
    },
    { signal, maxNewPlaces: newPlacesLeftAt(position) },
  );
  signal.throwIfAborted();
  onUpdate({ anchorages, ports, isSearching: false });
}
