import { drawnCharts } from './activeCharts';
import { EncChartLayer } from './enc/EncChartLayer';
import { MBTilesChartLayer } from './MBTilesChartLayer';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

/** The lowest of the sailor's charts lies above the base map and the seamarks. */
const LOWEST = 10;

/** The charts that the sailor has put on the map, the first of the list on top. */
export function LibraryCharts() {
  const entries = useActiveMbtilesCharts((s) => s.activeEntries);
  const library = useActiveMbtilesCharts((s) => s.allCharts);
  const mountedIds = useActiveMbtilesCharts((s) => s.mountedIds);
  const charts = drawnCharts(entries, library);
  return charts.map(({ meta, opacity }, i) => {
    if (meta.isUnread || (meta.source === 'mounted' && !mountedIds?.has(meta.id))) return null;
    const zIndex = LOWEST + charts.length - 1 - i;
    const Layer = meta.format === 'pbf' ? EncChartLayer : MBTilesChartLayer;
    return <Layer key={meta.id} chart={meta} opacity={opacity} zIndex={zIndex} />;
  });
}
