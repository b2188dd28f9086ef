import { REFUGE_PLACES } from '../../../common/land/gaveUp';
import { pointsAfloat, QUAY_NM } from '../../../common/land/inlandEnds';
import { type LatLng, pathLengthNm } from '../../../common/sphere';
import type { ShelterConfig } from '../../ahead/danger/useShelterConfig';
import { breather } from '../../core/breather';
import { contentLanguage } from '../../core/i18n/language';
import { pause } from '../../core/net/pause';
import { isInland, isNearLand } from '../../geo/land/landNearby';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { findWaysRoundLand } from '../../geo/ways/routeAroundLand';
import { type KnownHarbour, leadsToHarbour } from '../../harbours/nearWay/harboursNearWay';
import { mergedHarbours } from '../../harbours/nearWay/harboursOnBoard';
import {
  type askForSquares,
  nearestFirst,
  squaresOfWay,
  squaresOnBoard,
} from '../../harbours/nearWay/squaresOfWay';
import { useUserPOIs } from '../../harbours/own/useUserPOIs';
import { barsOn } from '../../harbours/pilot/isBehindBar';
import type { ShelterSector } from '../protection/sectors';
import { terrainOfPlaces } from '../protection/terrain';
import {
  evaluateShelterCandidate,
  harboursPassed,
  type ReachedHarbour,
  rankShelterCandidates,
  type ShelterCandidate,
  type ShelterWeather,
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
  /** Requests the harbours of square degrees from OpenStreetMap. Without it, those on board must do. */
  fetchSquares?: typeof askForSquares;
  /** Number of places for which new terrain may be requested. */
  maxNewPlaces: number;
  /** Called for each place whose terrain was requested and received. */
  onNewTerrain?: () => void;
}

/** Number of harbours examined for each one shown: behind a headland the nearest one can be far by water. */
const EXAMINED_FACTOR = 2;
/** Maximum number of harbours whose straight way is judged, the nearest ones. */
const MAX_STRAIGHT_WAYS = 150;

/**
 * Maximum distance of a shelter from the route: a day's sail. Offshore the corridor is widened up to it until it holds a harbour
 * that isn't behind the danger.
 */
const MAX_CORRIDOR_NM = 200;

/** The corridor isn't widened for a harbour that would be nearer by less than this. */
const MAX_DETOUR_NM = 20;

/** Number of harbours from which the sailor can choose. */
const ENOUGH_HARBOURS = 3;

const harboursIn = (candidates: readonly ShelterCandidate[]) =>
  candidates.filter(({ kind, safetyOrder }) => kind !== 'anchorage' && safetyOrder < TOWARDS_DANGER);

/** Finds the way by water to a harbour; null if there is none, or if it is too far. */
async function wayTo(
  harbour: KnownHarbour,
  from: LatLng,
  signal: AbortSignal,
): Promise<ReachedHarbour | null> {
  const to = { lat: harbour.lat, lng: harbour.lng };
  const options = { maxPlacesVisited: REFUGE_PLACES, isDrawn: true };
  const [way] = await findWaysRoundLand(from, to, options, signal).catch(() => []); // fails when it takes too long
  signal.throwIfAborted();
  if (!way || !leadsToHarbour(way, harbour, QUAY_NM)) return null;
  const hasBar = harbour.hasBar || barsOn(way.points).length > 0;
  return { ...harbour, hasBar, way: pointsAfloat(way), distanceNm: way.distanceNm };
}

/**
 * An anchorage with no land this close gives no shelter. OpenStreetMap has many where ships wait, miles out at sea. The sailor knows why
 * he has marked his own.
 */
const ANCHORAGE_TO_LAND_NM = 1;

/** The harbours with access to the sea, as far as that is seen without a search, and the anchorages that land can protect. */
function protectedPlaces(harbours: readonly KnownHarbour[], ownIds: ReadonlySet<string>): KnownHarbour[] {
  return harbours.filter(
    (place) =>
      !(place.isOnlyInOsm && isInland(place, QUAY_NM)) &&
      (place.kind !== 'anchorage' ||
        ownIds.has(place.id) ||
        isNearLand(place, ANCHORAGE_TO_LAND_NM) !== false),
  );
}

/** If the first harbours turn out to lie behind bad weather, others are searched for once. */
const ROUNDS = 2;
/** A slow service isn't waited for any longer: what it sends later counts in the next list. */
const PATIENCE_MS = 10_000;

const inTime = (request: Promise<void>, signal: AbortSignal) =>
  Promise.race([request, pause(PATIENCE_MS, signal)]);

/** Identifies a place at its position: OpenStreetMap knows that of a built-in harbour better. */
const keyOf = ({ id, lat, lng }: KnownHarbour) => `${id} ${lat} ${lng}`;

/**
 * Finds places where a boat can take shelter. Calls `onUpdate` first with what the stored data tell, then again when the weather on
 * the ways, new harbours around the boat and the terrain have arrived. Resolves with a function that adds the harbours farther along
 * the way to the danger, which takes minutes on a long coast.
 */
export async function findShelters(
  query: ShelterQuery,
  onUpdate: (candidates: readonly ShelterCandidate[], corridorNm: number) => void,
  signal: AbortSignal,
): Promise<() => Promise<void>> {
  const { line, danger, departureMs, config, weatherOf, fetchWeather, fetchSquares, maxNewPlaces } = query;
  const [from] = line;
  if (!from) {
    onUpdate([], config.corridorWidthNm);
    return async () => {};
  }
  await ensureLandLoaded();
  const squares = await squaresOfWay(line);
  const recordsBySquare = await squaresOnBoard(squares);
  const ways = new Map<string, ReachedHarbour | null>();
  const terrains = new Map<string, readonly ShelterSector[]>();
  const yieldToPage = breather();

  /** Evaluates places in the weather that is known by now, and sorts them, the best first. */
  async function ranked(places: readonly ReachedHarbour[]): Promise<ShelterCandidate[]> {
    const candidates: ShelterCandidate[] = [];
    for (const place of places) {
      const sectors = terrains.get(keyOf(place)) ?? null;
      const nowMs = Date.now();
      candidates.push(
        evaluateShelterCandidate(place, sectors, weatherOf(place), { danger, departureMs, nowMs }),
      );
      if (!globalThis.document?.hidden) await yieldToPage(); // in a hidden page timers fire only once a minute
      signal.throwIfAborted();
    }
    return rankShelterCandidates(candidates, config.minProtectionScore);
  }

  const loadTerrain = (places: readonly KnownHarbour[], maxRequested: number) =>
    terrainOfPlaces(
      places.filter((place) => place.kind === 'anchorage' && !terrains.has(keyOf(place))),
      (place, terrain, isNew) => {
        if (isNew && terrain.phase !== 'failed') query.onNewTerrain?.();
        if (terrain.phase === 'ready') terrains.set(keyOf(place), terrain.sectors);
      },
      { signal, maxNewPlaces: maxRequested },
    );

  /** The best places by rough ways to them, with the ways that a boat can sail. */
  const withWays = async (rough: readonly ReachedHarbour[]): Promise<ReachedHarbour[]> => {
    const examined = (await ranked(rough)).slice(0, EXAMINED_FACTOR * config.maxCandidates);
    for (const harbour of examined)
      if (!ways.has(keyOf(harbour))) ways.set(keyOf(harbour), await wayTo(harbour, from, signal));
    return examined.flatMap((harbour) => ways.get(keyOf(harbour)) ?? []);
  };

  /** The best places by the straight way to them. */
  const reachedIn = async (
    harbours: readonly KnownHarbour[],
    corridorNm: number,
  ): Promise<ReachedHarbour[]> => {
    const near = shelterCandidatesInCorridor(line, harbours, corridorNm).slice(0, MAX_STRAIGHT_WAYS);
    await loadTerrain(near, 0); // only terrain that is stored already
    const straight = near.map((harbour) => {
      const way = [from, { lat: harbour.lat, lng: harbour.lng }];
      // A way that was found before has shown whether the harbour lies up a river, behind the bar at its mouth.
      const hasBar = ways.get(keyOf(harbour))?.hasBar ?? harbour.hasBar;
      return { ...harbour, hasBar, way, distanceNm: pathLengthNm(way) };
    });
    return withWays(straight);
  };

  let corridorNm = 0;
  let reached: readonly ReachedHarbour[] = [];
  const bestReached = async () => (await ranked(reached)).slice(0, config.maxCandidates);
  /**
   * Whether a harbour has been found that isn't behind the danger, and that none outside the corridor can be much nearer than.
   * Anchorages alone don't do: their shelter depends on a few degrees of wind, and nobody there helps the injured.
   */
  const hasHarbour = (best: readonly ShelterCandidate[]) =>
    harboursIn(best).some(({ distanceNm }) => distanceNm <= corridorNm + MAX_DETOUR_NM);
  /** Whether there is also a choice, as far as others are hardly farther: the nearest harbour can be full, or closed by the tide. */
  const hasChoice = (best: readonly ShelterCandidate[]) => {
    const safe = harboursIn(best);
    const nearestNm = Math.min(...safe.map(({ distanceNm }) => distanceNm));
    return safe.length >= ENOUGH_HARBOURS || nearestNm + MAX_DETOUR_NM <= corridorNm;
  };

  /**
   * Widens the corridor until it holds such a harbour, and a choice. One that is near across the land can be far by water: then the
   * harbours on the way there count, too, though they lie outside the corridor.
   */
  const search = async (): Promise<ShelterCandidate[]> => {
    const { userPOIs } = useUserPOIs.getState();
    const ownIds = new Set(userPOIs.map(({ id }) => id));
    const harbours = protectedPlaces(mergedHarbours(recordsBySquare, userPOIs, contentLanguage()), ownIds);
    for (corridorNm = config.corridorWidthNm; ; corridorNm = Math.min(2 * corridorNm, MAX_CORRIDOR_NM)) {
      reached = await reachedIn(harbours, corridorNm);
      const best = await bestReached();
      if (!(hasHarbour(best) && hasChoice(best)) && corridorNm < MAX_CORRIDOR_NM) continue;
      const far = best.find(({ distanceNm }) => distanceNm > corridorNm + MAX_DETOUR_NM);
      if (!far) return best;
      const passed = await withWays(harboursPassed(far, harbours, MAX_DETOUR_NM));
      const keys = new Set(reached.map(keyOf));
      reached = [...reached, ...passed.filter((place) => !keys.has(keyOf(place)))];
      return bestReached();
    }
  };

  /** The last request for weather, which may still run. */
  let weather = Promise.resolve();

  /** Ranks the places found anew, with the weather on the ways there. */
  const listWithWeather = async (found: readonly ShelterCandidate[]) => {
    let best = found;
    for (let round = 1; fetchWeather && round <= ROUNDS; round++) {
      if (round > 1) best = await search();
      weather = fetchWeather(best);
      await inTime(weather, signal);
      best = await bestReached();
      if (hasHarbour(best)) break;
    }
    onUpdate(best, corridorNm);
  };

  let hasNewHarbours = false;
  const fetchHarbours = async (wanted: readonly string[]) => {
    await fetchSquares?.(wanted, signal, ({ square, harbours }) => {
      if (harbours.length !== (recordsBySquare.get(square)?.length ?? 0)) hasNewHarbours = true;
      recordsBySquare.set(square, harbours);
    });
  };
  const listNewHarbours = async () => {
    if (!hasNewHarbours) return false;
    hasNewHarbours = false;
    await listWithWeather(await search());
    return true;
  };

  const found = await search();
  onUpdate(found, corridorNm);
  const squaresAround = await squaresOfWay([from]);
  const around = fetchHarbours(nearestFirst(squaresAround, from));
  around.catch(() => {}); // it is awaited below
  await listWithWeather(found);
  await inTime(around, signal);
  const hasListed = await listNewHarbours();
  await Promise.all([weather, loadTerrain(await bestReached(), maxNewPlaces)]);
  onUpdate(await bestReached(), corridorNm);
  return async () => {
    await around;
    if (!hasListed) await listNewHarbours();
    await fetchHarbours(squares.filter((square) => !squaresAround.includes(square)));
    await listNewHarbours();
  };
}
