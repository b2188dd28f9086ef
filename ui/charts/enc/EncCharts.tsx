import { useEffect, useMemo } from 'react';
import { CELLS } from '../activeCharts';
import { followCharts, useChartObjects } from '../objects/useChartObjects';
import { useChartHeights } from '../useChartHeights';
import { EncChartLayer } from './EncChartLayer';
import { cellOnMap } from './sharedCells';
import { useEncConversion } from './useEncConversion';
import { useShownEncCharts } from './useShownEncCharts';

/** Draws the converted charts. Where several overlap, only the finest cell is drawn. */
export function EncCharts() {
  const shown = useShownEncCharts();
  const lowestZIndex = useChartHeights().get(CELLS)?.sharp ?? 0;
  const converted = useEncConversion((s) => s.convertedCharts);
  const cellsOf = useChartObjects((s) => s.cellsOf);
  const hasFailed = useChartObjects((s) => s.unread.length > 0);
  useEffect(followCharts, []);
  const cells = useMemo(
    () =>
      shown.length > 1
        ? shown.flatMap(({ id }) => (cellsOf.get(id) ?? []).map((cell) => cellOnMap(id, cell)))
        : undefined, // a single chart overlaps no other
    [shown, cellsOf],
  );
  return shown.map((chart, i) => {
    // Not drawn until its cells are known: a coarse chart would cover the islands of a fine one.
    if (cells && !hasFailed && !cellsOf.has(chart.id)) return null;
    const version = converted.find(({ id }) => id === chart.id)?.convertedAt ?? 0;
    return (
      <EncChartLayer
        key={`${chart.id} ${version}`}
        chart={chart}
        isMounted
        zIndex={lowestZIndex + i}
        marksZIndex={cells && lowestZIndex + shown.length + i}
        cells={cells}
      />
    );
  });
}
