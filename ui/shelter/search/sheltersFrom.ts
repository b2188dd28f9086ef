import type { LatLng } from '../../../common/sphere';
import { useShelterConfig } from '../../ahead/danger/useShelterConfig';
import { askForDangersOn } from '../../geo/ways/osmDangersOnWays';
import { askForSquares } from '../../harbours/nearWay/squaresOfWay';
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
  // The next question asks again for squares that failed.
  const fetchSquares: typeof askForSquares = async (squares) => {
    void askForSquares(squares, new AbortController().signal, () => {}).catch(() => {});
    return null;
  };
  const fetchDangers: typeof askForDangersOn = async (way) => {
    void askForDangersOn(way, new AbortController().signal).catch(() => {});
    return true;
  };
  const query = shelterQuery([position], nowMs, danger);
  const search = findShelters(
    { ...query, config, maxNewPlaces: 0, fetchSquares, fetchDangers },
    (candidates) => {
      shelters = candidates;
    },
    signal,
  ).catch((error) => {
    if (!signal.aborted) throw error;
  });
  const end = new Promise((resolve) => signal.addEventListener('abort', resolve, { once: true }));
  await Promise.race([search, end]); // a forecast that is on its way isn't waited for
  return shelters;
}
