import { pointsAfloat } from '../../../common/land/inlandEnds';
import { type LatLng, pathLengthNm } from '../../../common/sphere';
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
  safetyOrder,
  shelterCandidatesInCorridor,
  TOWARDS_DANGER,
} from './shelters';

/** Input of a search for shelters. */
export interface ShelterQuery {
  /** The boat's way as far as the danger; only her position if she asks for shelter without one. */
  line: readonly LatLng[];
  /** Where the danger is; null if none is known. */
  danger: LatLng | null;
  departureMs: number;
  config: ShelterConfig;
  /** The weather on the way to a place and during the stay, as far as it is known. */
  weatherOf(place: ReachedHarbour): ShelterWeather;
  /** Fetches the missing forecasts along the ways. Missing in the demonstration. */
  fetchWeather?: (places: readonly ReachedHarbour[]) => Promise<void>;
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
/** Maximum number of harbours whose straight way is judged, the nearest ones. */
const MAX_STRAIGHT_WAYS = 150;

/**
 * Maximum distance of a shelter from the route: a day's sail. Offshore the corridor is widened up to it until it holds a harbour
 * that isn't behind the danger.
 */
const MAX_CORRIDOR_NM = 200;

/** Finds the way by water to a harbour; null if there is none, or if it is too far. */
async function wayTo(
  harbour: KnownHarbour,
  from: LatLng,
  signal: AbortSignal,
): Promise<ReachedHarbour | null> {
  const to = { lat: harbour.lat, lng: harbour.lng };
  const options = { maxPlacesVisited: MAX_SEARCH_STEPS, isDrawn: true };
  const [way] = await findWaysRoundLand(from, to, options, signal).catch(() => []); // fails when it takes too long
  signal.throwIfAborted();
  return way ? { ...harbour, way: pointsAfloat(way), distanceNm: way.distanceNm } : null;
}

/** Searches the harbours near a line for those that a boat can reach, and remembers the ways. */
async function harbourFinder(
  { line, danger, config, weatherOf }: ShelterQuery,
  signal: AbortSignal,
): Promise<() => Promise<{ places: ReachedHarbour[]; corridorNm: number }>> {
  const from = line[0] as LatLng;
  const harbours = await harboursOnBoard(line);
  const ways = new Map<KnownHarbour, ReachedHarbour | null>();
  const yieldToPage = breather();

  /** Sorts harbours by the weather on the straight way to them, the nearest first among equals. */
  async function bySafety(inCorridor: readonly KnownHarbour[]) {
    const rated: { harbour: KnownHarbour; order: number }[] = [];
    for (const harbour of inCorridor.slice(0, MAX_STRAIGHT_WAYS)) {
      const way = [from, { lat: harbour.lat, lng: harbour.lng }];
      const straight = { ...harbour, way, distanceNm: pathLengthNm(way) };
      rated.push({ harbour, order: safetyOrder(straight, weatherOf(straight), danger) });
      await yieldToPage();
      signal.throwIfAborted();
    }
    return rated.sort((a, b) => a.order - b.order);
  }

  return async () => {
    for (let corridorNm = config.corridorWidthNm; ; corridorNm = Math.min(2 * corridorNm, MAX_CORRIDOR_NM)) {
      const rated = await bySafety(shelterCandidatesInCorridor(line, harbours, corridorNm));
      const reached: { place: ReachedHarbour; order: number }[] = [];
      for (const { harbour, order } of rated.slice(0, EXAMINED_FACTOR * config.maxCandidates)) {
        const place = ways.has(harbour) ? ways.get(harbour) : await wayTo(harbour, from, signal);
        ways.set(harbour, place ?? null);
        if (place) reached.push({ place, order });
      }
      reached.sort((a, b) => a.order - b.order || a.place.distanceNm - b.place.distanceNm);
      const isAway = reached[0] && reached[0].order < TOWARDS_DANGER;
      if (isAway || corridorNm >= MAX_CORRIDOR_NM)
        return { places: reached.slice(0, config.maxCandidates).map(({ place }) => place), corridorNm };
    }
  };
}

/** If the first harbours turn out to lie behind bad weather, others are searched for once. */
const ROUNDS = 2;

/**
 * Finds places where a boat can take shelter. Calls `onUpdate` first with what the stored data tell, then again when the weather on
 * the ways and the terrain have arrived.
 */
export async function findShelters(
  query: ShelterQuery,
  onUpdate: (candidates: readonly ShelterCandidate[], corridorNm: number) => void,
  signal: AbortSignal,
): Promise<void> {
  const { line, danger, departureMs, config, weatherOf, fetchWeather, maxNewPlaces, onNewTerrain } = query;
  if (line.length === 0) return onUpdate([], config.corridorWidthNm);
  const findHarbours = await harbourFinder(query, signal);
  let { places, corridorNm } = await findHarbours();
  const sectors = new Map<ReachedHarbour, readonly ShelterSector[]>();
  const yieldToPage = breather();
  const evaluateAll = async () => {
    const candidates: ShelterCandidate[] = [];
    for (const place of places) {
      const terrain = sectors.get(place) ?? null;
      candidates.push(
        evaluateShelterCandidate(place, terrain, weatherOf(place), {
          danger,
          departureMs,
          nowMs: Date.now(),
        }),
      );
      if (!globalThis.document?.hidden) await yieldToPage(); // in a hidden page timers fire only once a minute
      signal.throwIfAborted();
    }
    const ranked = rankShelterCandidates(candidates, config.minProtectionScore);
    onUpdate(ranked, corridorNm);
    return ranked;
  };
  const loadTerrain = (maxRequested: number) =>
    terrainOfPlaces(
      places.filter((place) => place.kind === 'anchorage' && !sectors.has(place)),
      (place, terrain, isNew) => {
        if (isNew && terrain.phase !== 'failed') onNewTerrain?.();
        if (terrain.phase === 'ready') sectors.set(place, terrain.sectors);
      },
      { signal, maxNewPlaces: maxRequested },
    );
  await loadTerrain(0); // only terrain that is stored already
  await evaluateAll();
  for (let round = 1; fetchWeather && round <= ROUNDS; round++) {
    await fetchWeather(places);
    const [best] = await evaluateAll();
    if (round === ROUNDS || (best && best.safetyOrder < TOWARDS_DANGER)) break;
    ({ places, corridorNm } = await findHarbours());
    await loadTerrain(0);
  }
  const sizeBefore = sectors.size;
  await loadTerrain(maxNewPlaces);
  if (sectors.size > sizeBefore) await evaluateAll();
}
