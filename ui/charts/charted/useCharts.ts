import { useEffect, useMemo } from 'react';
import { useOverlays } from '../../core/session/overlays';
import { type ActiveMbtilesChart, activeCharts } from '../activeCharts';
import type { MbtilesChartRecord } from '../chartDatabase';
import { useEncChartDisplay } from '../enc/useEncChartDisplay';
import { followCharts, useChartObjects } from '../objects/useChartObjects';
import { useActiveMbtilesCharts } from '../useActiveMbtilesCharts';
import { type Charts, indexCell } from './chartedAt';
import { isPhoto, rasterChart } from './rasterChart';

/**
 * Returns the charts of the library in the order that they have if all are shown, the topmost first. One that isn't on the map yet is put on
 * top, and of several such the sailor can put a photo above the others.
 */
export function inOrderIfShown(
  library: readonly MbtilesChartRecord[],
  entries: readonly ActiveMbtilesChart[],
): MbtilesChartRecord[] {
  const layerIndex = ({ id }: MbtilesChartRecord) => entries.findIndex((entry) => entry.id === id);
  return library.toSorted((a, b) => layerIndex(a) - layerIndex(b) || Number(isPhoto(b)) - Number(isPhoto(a)));
}

/**
 * Returns the sailor's charts that can be read now: all of them, or only those shown on the map. Damaged charts are left out,
 * because any of their tiles can be missing. Mounted charts, which include converted electronic ones (`cells`), are read from
 * their files by the tile server. All others are copies in the browser.
 */
export function useCharts(which: 'all' | 'shown'): Charts {
  const mounted = useActiveMbtilesCharts((s) => s.mountedCharts);
  const library = useActiveMbtilesCharts((s) => s.allCharts);
  const activeEntries = useActiveMbtilesCharts((s) => s.activeEntries);
  const cellsOf = useChartObjects((s) => s.cellsOf);
  const converted = useEncChartDisplay((s) => s.encCharts);
  const showsCells = useOverlays((s) => s.showENC);
  useEffect(followCharts, []);

  const cells = useMemo(() => {
    const isShown = (id: string) =>
      which === 'all' || (showsCells && converted.some((entry) => entry.id === id && entry.visible));
    return mounted
      .filter(({ id, damaged }) => !damaged && isShown(id))
      .flatMap(({ id }) => (cellsOf.get(id) ?? []).map((cell) => indexCell(id, cell)));
  }, [which, mounted, cellsOf, converted, showsCells]);

  const rasterCharts = useMemo(() => {
    const drawn = activeCharts(activeEntries, library).filter(
      ({ visible, opacity }) => visible && opacity > 0,
    );
    const charts = which === 'all' ? inOrderIfShown(library, activeEntries) : drawn.map(({ meta }) => meta);
    const isReadable = (id: string) => mounted.some((chart) => chart.id === id && !chart.damaged);
    return charts
      .filter(({ id, source, isUnreadable }) => (source === 'mounted' ? isReadable(id) : !isUnreadable))
      .map((chart) => rasterChart(chart, chart.source === 'mounted'));
  }, [which, mounted, library, activeEntries]);

  return useMemo(() => ({ cells, rasterCharts }), [cells, rasterCharts]);
}
