import type { LatLng } from '../../../common/sphere';
import type { ShelterConfig } from '../../ahead/danger/useShelterConfig';
import { breather } from '../../core/breather';
import { findWaysRoundLand } from '../../geo/ways/routeAroundLand';
import { harboursOnBoard } from '../../harbours/nearWay/harboursOnBoard';
import type { ShelterSector } from '../protection/sectors';
import { terrainOf } from '../protection/terrain';
import {
  evaluateShelterCandidate,
  type ReachedHarbour,
  rankShelterCandidates,
  type ShelterCandidate,
  type ShelterWeather,
  shelterCandidatesInCorridor,
} from './shelters';

export interface ShelterQuestion {
  /** From the boat as far as the danger. */
  line: readonly LatLng[];
  departureMs: number;
  config: ShelterConfig;
  /** What is known by now of the way to a place, and of the stay there; null when there is no route any more. */
  weatherOf(place: ReachedHarbour): ShelterWeather | null;
  /** Has forecasts fetched for places of which none is known. Nothing where they must do with what there is. */
  fetchForecasts?: (places: readonly LatLng[]) => Promise<void>;
  /** How many places may be asked for their terrain. */
  mostNew: number;
  /** Hears of each that has come. */
  onNewTerrain?: () => void;
}

/** Of a way: as much work as a fifth of a second does. What takes longer is no shelter. */
const PATIENCE = 20_000;
/** Behind a headland the nearest by air is far by water: some more are looked at than are shown. */
const LOOKED_AT = 2;

/** Offshore no harbour lies near the route, and one a day's sail off is reached before the gale of the day after. */
const WIDEST_CORRIDOR_NM = 200;

/** The nearest of them that a boat can reach, by water. */
async function reachedFrom(
  from: LatLng,
  harbours: Awaited<ReturnType<typeof harboursOnBoard>>,
  atMost: number,
  signal: AbortSignal,
): Promise<ReachedHarbour[]> {
  const reached: ReachedHarbour[] = [];
  for (const harbour of harbours.slice(0, LOOKED_AT * atMost)) {
    const to = { lat: harbour.lat, lng: harbour.lng };
    const options = { patience: PATIENCE, isDrawn: true };
    const [way] = await findWaysRoundLand(from, to, options, signal).catch(() => []); // given up
    signal.throwIfAborted();
    if (way) reached.push({ ...harbour, way: way.points, distanceNm: way.distanceNm });
  }
  return reached.sort((a, b) => a.distanceNm - b.distanceNm).slice(0, atMost);
}

/**
 * Where a boat can run to before she meets a danger. `tell` hears at once of what is known on board, and again as services
 * tell more.
 */
export async function findShelters(
  { line, departureMs, config, weatherOf, fetchForecasts, mostNew, onNewTerrain }: ShelterQuestion,
  tell: (candidates: readonly ShelterCandidate[], corridorNm: number) => void,
  signal: AbortSignal,
): Promise<void> {
  const [from] = line;
  const { corridorWidthNm, maxCandidates, minProtectionScore } = config;
  if (!from) return tell([], corridorWidthNm);
  const all = await harboursOnBoard(line);
  let corridorNm = corridorWidthNm;
  let tried = shelterCandidatesInCorridor(line, all, corridorNm);
  let reached = await reachedFrom(from, tried, maxCandidates, signal);
  while (reached.length === 0 && 2 * corridorNm <= WIDEST_CORRIDOR_NM) {
    corridorNm *= 2;
    const near = shelterCandidatesInCorridor(line, all, corridorNm);
    reached = await reachedFrom(
      from,
      near.filter((harbour) => !tried.includes(harbour)),
      maxCandidates,
      signal,
    );
    tried = near;
  }
  const sectors = new Map<ReachedHarbour, readonly ShelterSector[]>();
  const breathe = breather();
  const tellAll = async () => {
    const candidates: ShelterCandidate[] = [];
    for (const place of reached) {
      const weather = weatherOf(place);
      if (weather)
        candidates.push(
          evaluateShelterCandidate(place, sectors.get(place) ?? null, weather, departureMs, Date.now()),
        );
      if (!globalThis.document?.hidden) await breathe(); // there its timers fire once a minute
      signal.throwIfAborted();
    }
    tell(rankShelterCandidates(candidates, minProtectionScore), corridorNm);
    return candidates;
  };
  const anchorages = reached.filter(({ kind }) => kind === 'anchorage');
  const learn = (most: number) =>
    terrainOf(
      anchorages.filter((place) => !sectors.has(place)),
      (place, terrain, isNew) => {
        if (isNew && terrain.phase !== 'failed') onNewTerrain?.();
        if (terrain.phase === 'ready') sectors.set(place, terrain.sectors);
      },
      { signal, mostNew: most },
    );
  await learn(0);
  const lacking = (await tellAll()).filter(({ arrivalWind }) => !arrivalWind);
  if (fetchForecasts && lacking.length > 0) {
    await fetchForecasts(lacking);
    await tellAll();
  }
  const known = sectors.size;
  await learn(mostNew);
  if (sectors.size > known) await tellAll();
}
