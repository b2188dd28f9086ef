import type { LatLng } from '../../../common/sphere';
import type { ShelterConfig } from '../../ahead/danger/useShelterConfig';
import { breather } from '../../core/breather';
import { findWaysRoundLand } from '../../geo/ways/routeAroundLand';
import type { KnownHarbour } from '../../harbours/nearWay/harboursNearWay';
import { harboursOnBoard } from '../../harbours/nearWay/harboursOnBoard';
import type { ShelterSector } from '../protection/sectors';
import { terrainOfPlaces } from '../protection/terrain';
import {
  evaluateShelterCandidate,
  type ReachedHarbour,
  rankShelterCandidates,
  type ShelterCandidate,
  type ShelterWeather,
  shelterCandidatesInCorridor,
} from './shelters';

/** Input of a search for shelters. */
export interface ShelterQuery {
  /** The boat's way as far as the danger. */
  line: readonly LatLng[];
  departureMs: number;
  config: ShelterConfig;
  /**
   * The weather on the way to a place and during the stay, as far as it is known. Null if the route was deleted
   * meanwhile.
   */
  weatherOf(place: ReachedHarbour): ShelterWeather | null;
  /** Fetches the forecasts for places without any. Missing in the demonstration. */
  fetchForecasts?: (places: readonly LatLng[]) => Promise<unknown>;
  /** Number of places for which new terrain may be requested. */
  maxNewPlaces: number;
  /** Called for each place whose terrain was requested and received. */
  onNewTerrain?: () => void;
}

/**
 * Maximum steps of the search for one way by water, about 0.2 seconds. A place that needs more is too far off to be a shelter.
 */
const MAX_SEARCH_STEPS = 20_000;
/** Number of harbours examined for each one shown: behind a headland the nearest one can be far by water. */
const EXAMINED_FACTOR = 2;

/**
 * Maximum distance of a shelter from the route: a day's sail. Offshore the corridor is widened up to it until it holds a harbour.
 */
const MAX_CORRIDOR_NM = 200;

/** Finds the way by water to each harbour. Returns the nearest that can be reached. */
async function reachableFrom(
  from: LatLng,
  harbours: readonly KnownHarbour[],
  maxCount: number,
  signal: AbortSignal,
): Promise<ReachedHarbour[]> {
  const reached: ReachedHarbour[] = [];
  for (const harbour of harbours.slice(0, EXAMINED_FACTOR * maxCount)) {
    const to = { lat: harbour.lat, lng: harbour.lng };
    const options = { maxPlacesVisited: MAX_SEARCH_STEPS, isDrawn: true };
    const [way] = await findWaysRoundLand(from, to, options, signal).catch(() => []); // fails when it takes too long
    signal.throwIfAborted();
    if (way) reached.push({ ...harbour, way: way.points, distanceNm: way.distanceNm });
  }
  return reached.sort((a, b) => a.distanceNm - b.distanceNm).slice(0, maxCount);
}

/** The harbours near the line that can be reached by water. Offshore the corridor is doubled until it holds one. */
async function findReachable(
  line: readonly LatLng[],
  { corridorWidthNm, maxCandidates }: ShelterConfig,
  signal: AbortSignal,
): Promise<{ places: ReachedHarbour[]; corridorNm: number }> {
  const from = line[0] as LatLng;
  const harbours = await harboursOnBoard(line);
  let corridorNm = corridorWidthNm;
  let examined: KnownHarbour[] = [];
  while (true) {
    const inCorridor = shelterCandidatesInCorridor(line, harbours, corridorNm);
    const added = inCorridor.filter((harbour) => !examined.includes(harbour));
    const places = await reachableFrom(from, added, maxCandidates, signal);
    if (places.length > 0 || 2 * corridorNm > MAX_CORRIDOR_NM) return { places, corridorNm };
    examined = inCorridor;
    corridorNm *= 2;
  }
}

/**
 * Finds places where a boat can take shelter before she meets a danger. Calls `onUpdate` first with what the
 * stored data tell, then again as forecasts and terrain arrive.
 */
export async function findShelters(
  { line, departureMs, config, weatherOf, fetchForecasts, maxNewPlaces, onNewTerrain }: ShelterQuery,
  onUpdate: (candidates: readonly ShelterCandidate[], corridorNm: number) => void,
  signal: AbortSignal,
): Promise<void> {
  if (line.length === 0) return onUpdate([], config.corridorWidthNm);
  const { places, corridorNm } = await findReachable(line, config, signal);
  const sectors = new Map<ReachedHarbour, readonly ShelterSector[]>();
  const yieldToPage = breather();
  const evaluateAll = async () => {
    const candidates: ShelterCandidate[] = [];
    for (const place of places) {
      const weather = weatherOf(place);
      if (weather)
        candidates.push(
          evaluateShelterCandidate(place, sectors.get(place) ?? null, weather, departureMs, Date.now()),
        );
      if (!globalThis.document?.hidden) await yieldToPage(); // in a hidden page timers fire only once a minute
      signal.throwIfAborted();
    }
    onUpdate(rankShelterCandidates(candidates, config.minProtectionScore), corridorNm);
    return candidates;
  };
  const anchorages = places.filter(({ kind }) => kind === 'anchorage');
  const loadTerrain = (maxRequested: number) =>
    terrainOfPlaces(
      anchorages.filter((place) => !sectors.has(place)),
      (place, terrain, isNew) => {
        if (isNew && terrain.phase !== 'failed') onNewTerrain?.();
        if (terrain.phase === 'ready') sectors.set(place, terrain.sectors);
      },
      { signal, maxNewPlaces: maxRequested },
    );
  await loadTerrain(0); // only terrain that is stored already
  const withoutForecast = (await evaluateAll()).filter(({ arrivalWind }) => !arrivalWind);
  if (fetchForecasts && withoutForecast.length > 0) {
    await fetchForecasts(withoutForecast);
    await evaluateAll();
  }
  const sizeBefore = sectors.size;
  await loadTerrain(maxNewPlaces);
  if (sectors.size > sizeBefore) await evaluateAll();
}
