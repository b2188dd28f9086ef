import { useMemo } from 'react';
import { useOverlays } from '../core/session/overlays';
import { chartHeights, type Heights, withCells } from './activeCharts';
import { useShownEncCharts } from './enc/useShownEncCharts';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

/** The z-indexes of the charts on the map. The entry `CELLS` has that of the chart cells. */
export function useChartHeights(): ReadonlyMap<string, Heights> {
  const entries = useActiveMbtilesCharts((s) => s.activeEntries);
  const hasCells = useOverlays((s) => s.showENC);
  const convertedCount = useShownEncCharts().length;
  // If there are several converted charts, each has a second layer with its marks, above the areas of all.
  const cellLayers = convertedCount > 1 ? 2 * convertedCount : convertedCount;
  return useMemo(
    () =>
      chartHeights(
        withCells(entries).map(({ id }) => id),
        hasCells ? cellLayers : 0,
      ),
    [entries, hasCells, cellLayers],
  );
}
