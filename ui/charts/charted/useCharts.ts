import { useEffect, useMemo } from 'react';
import { useOverlays } from '../../core/session/overlays';
import { activeCharts } from '../activeCharts';
import { useEncChartDisplay } from '../enc/useEncChartDisplay';
import { followCharts, useChartObjects } from '../objects/useChartObjects';
import { useActiveMbtilesCharts } from '../useActiveMbtilesCharts';
import { type Charts, cellOnBoard } from './chartedAt';
import { pictureChart } from './pictureChart';

/**
 * The sailor's charts that can be read now, without a network: all of them, or those that the map shows. A damaged chart
 * isn't among them: where one of its tiles is missing nobody knows what it would say.
 */
export function useCharts(which: 'all' | 'shown'): Charts {
  const mounted = useActiveMbtilesCharts((s) => s.mountedCharts);
  const library = useActiveMbtilesCharts((s) => s.allCharts);
  const onMap = useActiveMbtilesCharts((s) => s.activeEntries);
  const cellsOf = useChartObjects((s) => s.cellsOf);
  const converted = useEncChartDisplay((s) => s.encCharts);
  const showsCells = useOverlays((s) => s.showENC);
  useEffect(followCharts, []);

  const cells = useMemo(() => {
    const isShown = (id: string) =>
      which === 'all' || (showsCells && converted.some((entry) => entry.id === id && entry.visible));
    return mounted
      .filter(({ id, damaged }) => !damaged && isShown(id))
      .flatMap(({ id }) => (cellsOf.get(id) ?? []).map((cell) => cellOnBoard(id, cell)));
  }, [which, mounted, cellsOf, converted, showsCells]);

  const pictures = useMemo(() => {
    const drawn = activeCharts(onMap, library).filter(({ visible, opacity }) => visible && opacity > 0);
    const charts = which === 'all' ? library : drawn.map(({ meta }) => meta);
    const isReadable = (id: string) => mounted.some((chart) => chart.id === id && !chart.damaged);
    return charts
      .filter(({ id, source, isUnread }) => (source === 'mounted' ? isReadable(id) : !isUnread))
      .map((chart) => pictureChart(chart, chart.source === 'mounted'));
  }, [which, mounted, library, onMap]);

  return useMemo(() => ({ cells, pictures }), [cells, pictures]);
}
