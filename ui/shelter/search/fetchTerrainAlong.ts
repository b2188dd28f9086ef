import type { LatLng } from '../../../common/sphere';
import { useShelterConfig } from '../../ahead/danger/useShelterConfig';
import { TextError } from '../../core/i18n/textError';
import type { Message } from '../../core/i18n/texts';
import { harboursOnBoard } from '../../harbours/nearWay/knownHarbours';
import { terrainOfPlaces } from '../protection/terrain';
import { shelterCandidatesInCorridor } from './corridor';

/**
 * Downloads the missing terrain around a few anchorages near a route, so that their protection is known without a network. Those
 * nearest to its start come first.
 */
export async function fetchTerrainAlong(
  waypoints: readonly LatLng[],
  signal: AbortSignal,
  report: (progress: { done: number; total: number }) => void,
): Promise<void> {
  const { corridorWidthNm } = useShelterConfig.getState().config;
  const near = shelterCandidatesInCorridor(waypoints, await harboursOnBoard(waypoints), corridorWidthNm);
  const anchorages = near.filter(({ kind }) => kind === 'anchorage');
  let failure: Message | null = null;
  let checkedCount = 0;
  await terrainOfPlaces(
    anchorages,
    (_, terrain) => {
      report({ done: ++checkedCount, total: anchorages.length });
      if (terrain.phase === 'failed') failure = terrain.reason;
    },
    { signal },
  );
  if (failure) throw new TextError(failure);
}
