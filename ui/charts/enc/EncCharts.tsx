import { useEffect, useMemo } from 'react';
import { CELLS } from '../activeCharts';
import { followCharts, useChartObjects } from '../objects/useChartObjects';
import { useChartZIndexes } from '../useChartZIndexes';
import { EncChartLayer } from './EncChartLayer';
import { cellOnMap } from './sharedCells';
import { useEncConversion } from './useEncConversion';
import { useShownEncCharts } from './useShownEncCharts';

/** Draws the electronic charts (ENC) that the host has converted. Where several overlap, only the cell that suits the zoom best is drawn. */
export function EncCharts() {
  const shownCharts = useShownEncCharts();
  const lowestZIndex = useChartZIndexes().get(CELLS) ?? 0;
  const converted = useEncConversion((s) => s.convertedCharts);
  const cellsOf = useChartObjects((s) => s.cellsOf);
  const hasFailed = useChartObjects((s) => s.unread.length > 0);
  useEffect(followCharts, []);
  const cells = useMemo(
    () =>
      shownCharts.length > 1
        ? shownCharts.flatMap(({ id }) => (cellsOf.get(id) ?? []).map((cell) => cellOnMap(id, cell)))
        : undefined, // a single chart overlaps no other
    [shownCharts, cellsOf],
  );
  return shownCharts.map((chart, i) => {
    // Not drawn until its cells are known: a coarse chart would cover the islands of a fine one.
    if (cells && !hasFailed && !cellsOf.has(chart.id)) return null;
    const version = converted.find(({ id }) => id === chart.id)?.convertedAt ?? 0;
    return (
      <EncChartLayer
        key={`${chart.id} ${version}`}
        chart={chart}
        isMounted // its tiles always come from the host
        zIndex={lowestZIndex + i}
        marksZIndex={cells && lowestZIndex + shownCharts.length + i}
        cells={cells}
      />
    );
  });
}
