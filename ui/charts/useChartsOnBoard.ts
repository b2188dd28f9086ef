import { useEffect, useMemo } from 'react';
import type { Bounds } from './chartedWay';
import { useEncConversion } from './enc/useEncConversion';
import { followCharts, useChartObjects } from './objects/useChartObjects';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

const boundsOf = (ring: readonly (readonly [number, number])[]): Bounds => {
  const [lngs, lats] = [ring.map(([lng]) => lng), ring.map(([, lat]) => lat)];
  return [Math.min(...lngs), Math.min(...lats), Math.max(...lngs), Math.max(...lats)];
};

/**
 * The waters of each chart that can be shown without a network: of copied ones, of linked ones whose file is there, and of
 * converted cells.
 */
export function useChartsOnBoard(): readonly (readonly Bounds[])[] {
  const library = useActiveMbtilesCharts((s) => s.allCharts);
  const mounted = useActiveMbtilesCharts((s) => s.mountedCharts);
  const converted = useEncConversion((s) => s.convertedCharts);
  const cellsOf = useChartObjects((s) => s.cellsOf);
  useEffect(followCharts, []);
  return useMemo(() => {
    const copied = library.filter(({ source }) => source !== 'mounted');
    return [...copied, ...mounted].map(({ id, bounds }) => {
      // Cells lie scattered: the box around all of them says little.
      if (converted.some((chart) => chart.id === id))
        return (cellsOf.get(id) ?? []).flatMap(({ coverage }) => coverage.map(([rim = []]) => boundsOf(rim)));
      return bounds ? [bounds] : [];
    });
  }, [library, mounted, converted, cellsOf]);
}
