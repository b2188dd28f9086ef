import { useMemo } from 'react';
import { useOverlays } from '../core/session/overlays';
import { chartHeights, type Heights, withCells } from './activeCharts';
import { useShownEncCharts } from './enc/useShownEncCharts';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

/** How high each of the sailor's charts lies on the map, the cells among them. */
export function useChartHeights(): ReadonlyMap<string, Heights> {
  const entries = useActiveMbtilesCharts((s) => s.activeEntries);
  const hasCells = useOverlays((s) => s.showENC);
  const count = useShownEncCharts().length;
  const layers = count > 1 ? 2 * count : count; // their marks lie above the waters of all
  return useMemo(
    () =>
      chartHeights(
        withCells(entries).map(({ id }) => id),
        hasCells ? layers : 0,
      ),
    [entries, hasCells, layers],
  );
}
