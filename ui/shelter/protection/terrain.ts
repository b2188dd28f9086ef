import * as v from 'valibot';
import { isLand } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';
import type { Message } from '../../core/i18n/texts';
import { ask, hasStoredResponse } from '../../core/net/ask';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import {
  SHELTER_PROBE_DISTANCES_M,
  SHELTER_SECTOR_COUNT,
  type ShelterSector,
  sectorsOf,
  shelterProbes,
} from './sectors';

/** Elevation from which a place is land. The sea is 0. */
const SHELTER_LAND_ELEVATION_M = 0.5;
const SHELTER_ELEVATION_BATCH = 100;

/** The lowest shore is the Dead Sea's, at -430 m. This refuses -9999, which services send for an unknown value. */
const Elevation = v.pipe(v.number(), v.minValue(-450));

/** Schema of a response with one elevation for each place. */
const elevationsOf = (placeCount: number) =>
  v.pipe(
    v.object({ elevation: v.pipe(v.array(Elevation), v.length(placeCount)) }),
    v.transform(({ elevation }) => elevation),
  );
/** Number of positions whose elevation is needed: the place itself and its probes, the sample points around it. */
const PLACE_COUNT = 1 + SHELTER_SECTOR_COUNT * SHELTER_PROBE_DISTANCES_M.length;
const FullBatch = elevationsOf(SHELTER_ELEVATION_BATCH);
const LastBatch = elevationsOf(PLACE_COUNT % SHELTER_ELEVATION_BATCH);

/** The terrain around a place, as far as it could be determined. */
export type Terrain =
  | { phase: 'ready'; sectors: readonly ShelterSector[] }
  /** The place is on land, according to the terrain service. Sectors around it would be meaningless. */
  | { phase: 'onLand' }
  | { phase: 'failed'; reason: Message };

const batchPath = (places: readonly LatLng[]) => {
  const list = (coordinateOf: (place: LatLng) => number) =>
    places.map((place) => coordinateOf(place).toFixed(4)).join(',');
  return `?latitude=${list(({ lat }) => lat)}&longitude=${list(({ lng }) => lng)}`;
};

/**
 * Splits the place and its probes into requests. The place comes first, so that one on land needs only a single
 * request.
 */
function elevationBatches(place: LatLng, probes: readonly LatLng[]): LatLng[][] {
  const places = [place, ...probes];
  return Array.from({ length: Math.ceil(places.length / SHELTER_ELEVATION_BATCH) }, (_, i) =>
    places.slice(i * SHELTER_ELEVATION_BATCH, (i + 1) * SHELTER_ELEVATION_BATCH),
  );
}

/**
 * Checks the probes around a place against the built-in coastline, which is too coarse for many bays. So
 * `isReliable` is false if the place lies on land in it, or has no land around: then the terrain service is needed.
 */
function coastAround(place: LatLng): { probes: LatLng[]; land: boolean[]; isReliable: boolean } {
  const probes = shelterProbes(place);
  const land = probes.map(({ lat, lng }) => isLand(lat, lng));
  return { probes, land, isReliable: land.includes(true) && !isLand(place.lat, place.lng) };
}

/** Whether the sectors of a place can be computed without a request to the terrain service. */
export async function isTerrainKnown(place: LatLng): Promise<boolean> {
  await ensureLandLoaded();
  const { probes, isReliable } = coastAround(place);
  if (isReliable) return true;
  for (const batch of elevationBatches(place, probes))
    if (!(await hasStoredResponse('openMeteoElevation', batchPath(batch)))) return false;
  return true;
}

/**
 * Finds the directions in which land lies around a place. If the terrain service is needed, this counts as 361 requests
 * towards the day's quota, but only once, because the responses are stored.
 */
export async function computeShelterSectors(place: LatLng, signal?: AbortSignal): Promise<Terrain> {
  await ensureLandLoaded();
  const { probes, land, isReliable } = coastAround(place);
  if (isReliable) return { phase: 'ready', sectors: sectorsOf(land) };
  const elevations: number[] = [];
  for (const batch of elevationBatches(place, probes)) {
    const schema = batch.length === SHELTER_ELEVATION_BATCH ? FullBatch : LastBatch;
    const answer = await ask('openMeteoElevation', batchPath(batch), schema, { signal, waitForNew: true });
    if (answer.phase === 'failed') return answer;
    if (answer.phase === 'ready') elevations.push(...answer.value);
    if ((elevations[0] ?? 0) > SHELTER_LAND_ELEVATION_M) return { phase: 'onLand' };
  }
  return { phase: 'ready', sectors: sectorsOf(elevations.slice(1).map((m) => m > SHELTER_LAND_ELEVATION_M)) };
}

/** Limits how often new terrain may be requested, to spare the day's quota. */
export function terrainLimiter(intervalMs: number) {
  let lastRequestMs = Number.NEGATIVE_INFINITY;
  return {
    mayRequest: (nowMs: number) => Math.abs(nowMs - lastRequestMs) >= intervalMs,
    noteRequest(nowMs: number) {
      lastRequestMs = nowMs;
    },
  };
}

/** Maximum number of places for which one search requests new terrain. */
export const MAX_NEW_PLACES = 3;

/**
 * Determines the terrain around several places: first around those that need no request, then around up to `maxNewPlaces` others.
 * Calls `onTerrain` for each, with `isNew` set if its terrain was requested.
 */
export async function terrainOfPlaces<T extends LatLng>(
  places: readonly T[],
  onTerrain: (place: T, terrain: Terrain, isNew: boolean) => void,
  { signal, maxNewPlaces = MAX_NEW_PLACES }: { signal?: AbortSignal; maxNewPlaces?: number } = {},
): Promise<void> {
  const unknown: T[] = [];
  for (const place of places) {
    if (await isTerrainKnown(place)) onTerrain(place, await computeShelterSectors(place, signal), false);
    else unknown.push(place);
    signal?.throwIfAborted();
  }
  for (const place of unknown.slice(0, maxNewPlaces))
    onTerrain(place, await computeShelterSectors(place, signal), true);
}
