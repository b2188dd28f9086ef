import type { LatLng } from '../../../common/sphere';
import { useShelterConfig } from '../../ahead/danger/useShelterConfig';
import { askForSquares, nearestFirst, squaresOfWay } from '../../harbours/nearWay/squaresOfWay';
import { findShelters } from './findShelters';
import type { ShelterCandidate } from './shelters';
import { dangerOnRoute, shelterQuery } from './situation';

/**
 * Returns shelters for a boat at any position, in the order in which the tab "Shelter" lists them. Resolves with what is known by then
 * when the signal aborts. Harbours that aren't on board are requested for the next time, but not waited for.
 */
export async function sheltersFrom(
  position: LatLng,
  signal: AbortSignal,
): Promise<readonly ShelterCandidate[]> {
  const nowMs = Date.now();
  const { config } = useShelterConfig.getState();
  const danger = dangerOnRoute(nowMs)?.alert ?? null;
  let shelters: readonly ShelterCandidate[] = [];
  const { fetchSquares: _, ...query } = shelterQuery([position], nowMs);
  const search = findShelters(
    { ...query, danger, config, maxNewPlaces: 0 },
    (candidates) => {
      shelters = candidates;
    },
    signal,
  ).catch((error) => {
    if (!signal.aborted) throw error;
  });
  const end = new Promise((resolve) => signal.addEventListener('abort', resolve, { once: true }));
  await Promise.race([search, end]); // a forecast that is on its way isn't waited for
  void fetchHarboursAround(position).catch(() => {}); // the next question asks again
  return shelters;
}

async function fetchHarboursAround(place: LatLng): Promise<void> {
  const squares = nearestFirst(await squaresOfWay([place]), place);
  await askForSquares(squares, new AbortController().signal, () => {});
}
