import { useEffect, useMemo } from 'react';
import { CELLS } from '../activeCharts';
import { followCharts, useChartObjects } from '../objects/useChartObjects';
import { useChartHeights } from '../useChartHeights';
import { EncChartLayer } from './EncChartLayer';
import { cellOnMap } from './sharedWaters';
import { useEncConversion } from './useEncConversion';
import { useShownEncCharts } from './useShownEncCharts';

/** The converted charts. Each spot shows one of them. */
export function EncCharts() {
  const shown = useShownEncCharts();
  const lowest = useChartHeights().get(CELLS)?.sharp ?? 0;
  const converted = useEncConversion((s) => s.convertedCharts);
  const cellsOf = useChartObjects((s) => s.cellsOf);
  const hasFailed = useChartObjects((s) => s.unread.length > 0);
  useEffect(followCharts, []);
  const cells = useMemo(
    () =>
      shown.length > 1
        ? shown.flatMap(({ id }) => (cellsOf.get(id) ?? []).map((cell) => cellOnMap(id, cell)))
        : undefined, // a chart by itself has the sea to itself
    [shown, cellsOf],
  );
  return shown.map((chart, i) => {
    // Until its cells are known, a coarse chart would cover the islands of a fine one.
    if (cells && !hasFailed && !cellsOf.has(chart.id)) return null;
    const version = converted.find((one) => one.id === chart.id)?.convertedAt ?? 0;
    return (
      <EncChartLayer
        key={`${chart.id} ${version}`}
        chart={chart}
        isMounted
        zIndex={lowest + i}
        marksZIndex={cells && lowest + shown.length + i}
        cells={cells}
      />
    );
  });
}
