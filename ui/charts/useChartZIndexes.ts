import { useMemo } from 'react';
import { useOverlays } from '../core/session/overlays';
import { chartZIndexes, withCells } from './activeCharts';
import { useShownEncCharts } from './enc/useShownEncCharts';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

/** The z-indexes of the charts on the map. The entry `CELLS` is for the ENC cells. */
export function useChartZIndexes(): ReadonlyMap<string, number> {
  const entries = useActiveMbtilesCharts((s) => s.activeEntries);
  const hasCells = useOverlays((s) => s.showENC);
  const convertedCount = useShownEncCharts().length;
  // If there are several converted charts, each has a second layer with its marks, above the areas of all charts.
  const cellLayers = convertedCount > 1 ? 2 * convertedCount : convertedCount;
  return useMemo(
    () =>
      chartZIndexes(
        withCells(entries).map(({ id }) => id),
        hasCells ? cellLayers : 0,
      ),
    [entries, hasCells, cellLayers],
  );
}
