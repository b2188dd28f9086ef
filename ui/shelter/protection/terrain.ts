import * as v from 'valibot';
import { isLand } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';
import type { Message } from '../../core/i18n/texts';
import { ask, hasStoredAnswer } from '../../core/net/ask';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import {
  SHELTER_PROBE_DISTANCES_M,
  SHELTER_SECTOR_COUNT,
  type ShelterSector,
  sectorsOf,
  shelterProbes,
} from './sectors';

/** The sea itself is 0; a beach reaches higher. */
const SHELTER_LAND_ELEVATION_M = 0.5;
const SHELTER_ELEVATION_BATCH = 100;

/** The Dead Sea's shore lies at -430 m; services write -9999 for what they don't know. */
const Metres = v.pipe(v.number(), v.minValue(-450));

/** One height for each place: half an answer is none. */
const heightsOf = (places: number) =>
  v.pipe(
    v.object({ elevation: v.pipe(v.array(Metres), v.length(places)) }),
    v.transform(({ elevation }) => elevation),
  );
const PLACES = 1 + SHELTER_SECTOR_COUNT * SHELTER_PROBE_DISTANCES_M.length;
const WholeBatch = heightsOf(SHELTER_ELEVATION_BATCH);
const LastBatch = heightsOf(PLACES % SHELTER_ELEVATION_BATCH);

export type Terrain =
  | { phase: 'ready'; sectors: readonly ShelterSector[] }
  /** Coast and terrain both call the place land: nobody knows what lies round the water there. */
  | { phase: 'onLand' }
  | { phase: 'failed'; reason: Message };

const batchPath = (places: readonly LatLng[]) => {
  const list = (of: (place: LatLng) => number) => places.map((place) => of(place).toFixed(4)).join(',');
  return `?latitude=${list(({ lat }) => lat)}&longitude=${list(({ lng }) => lng)}`;
};

/** The place itself comes first: one on land costs a single request. */
function elevationBatches(at: LatLng, probes: readonly LatLng[]): LatLng[][] {
  const places = [at, ...probes];
  return Array.from({ length: Math.ceil(places.length / SHELTER_ELEVATION_BATCH) }, (_, i) =>
    places.slice(i * SHELTER_ELEVATION_BATCH, (i + 1) * SHELTER_ELEVATION_BATCH),
  );
}

/**
 * The built-in coast is too coarse for many a bay, which it calls land, and lacks small islands. There the terrain decides,
 * which costs the forecasts' quota 361 points once: answers stay on board.
 */
function coastRound(at: LatLng): { probes: LatLng[]; land: boolean[]; decides: boolean } {
  const probes = shelterProbes(at);
  const land = probes.map(({ lat, lng }) => isLand(lat, lng));
  return { probes, land, decides: land.includes(true) && !isLand(at.lat, at.lng) };
}

/** Whether the surroundings of a place are known without asking for them. */
export async function isTerrainKnown(at: LatLng): Promise<boolean> {
  await ensureLandLoaded();
  const { probes, decides } = coastRound(at);
  if (decides) return true;
  for (const batch of elevationBatches(at, probes))
    if (!(await hasStoredAnswer('openMeteoElevation', batchPath(batch)))) return false;
  return true;
}

/** In which directions land lies round a place. */
export async function computeShelterSectors(at: LatLng, signal?: AbortSignal): Promise<Terrain> {
  await ensureLandLoaded();
  const { probes, land, decides } = coastRound(at);
  if (decides) return { phase: 'ready', sectors: sectorsOf(land) };
  const heights: number[] = [];
  for (const batch of elevationBatches(at, probes)) {
    const schema = batch.length === SHELTER_ELEVATION_BATCH ? WholeBatch : LastBatch;
    const answer = await ask('openMeteoElevation', batchPath(batch), schema, { signal, waitForNew: true });
    if (answer.phase === 'failed') return answer;
    if (answer.phase === 'ready') heights.push(...answer.value);
    if ((heights[0] ?? 0) > SHELTER_LAND_ELEVATION_M) return { phase: 'onLand' };
  }
  return { phase: 'ready', sectors: sectorsOf(heights.slice(1).map((m) => m > SHELTER_LAND_ELEVATION_M)) };
}

/** New places cost the day's quota a lot. */
export const MOST_NEW_PLACES = 3;

/**
 * The surroundings of several places: at once of all that are known on board, then of the first few others, one after the
 * other. `tell` hears of each, and whether the service was asked for it.
 */
export async function terrainOf<T extends LatLng>(
  places: readonly T[],
  tell: (place: T, terrain: Terrain, isNew: boolean) => void,
  { signal, mostNew = MOST_NEW_PLACES }: { signal?: AbortSignal; mostNew?: number } = {},
): Promise<void> {
  const unknown: T[] = [];
  for (const place of places) {
    if (await isTerrainKnown(place)) tell(place, await computeShelterSectors(place, signal), false);
    else unknown.push(place);
    signal?.throwIfAborted();
  }
  for (const place of unknown.slice(0, mostNew))
    tell(place, await computeShelterSectors(place, signal), true);
}
