import { drawnCharts } from './activeCharts';
import { EncChartLayer } from './enc/EncChartLayer';
import { MBTilesChartLayer } from './MBTilesChartLayer';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';
import { useChartZIndexes } from './useChartZIndexes';

/** Draws the library's charts that are on the map. The first one in `activeEntries` lies on top. */
export function LibraryCharts() {
  const entries = useActiveMbtilesCharts((s) => s.activeEntries);
  const library = useActiveMbtilesCharts((s) => s.allCharts);
  const mountedIds = useActiveMbtilesCharts((s) => s.mountedIds);
  const zIndexes = useChartZIndexes();
  return drawnCharts(entries, library).map(({ meta, opacity }) => {
    // A "mounted" chart is a file on the disk. It can't be drawn while the host can't read that file.
    if (meta.isUnreadable || (meta.source === 'mounted' && !mountedIds?.has(meta.id))) return null;
    const zIndex = zIndexes.get(meta.id);
    if (!zIndex) return null;
    return meta.format === 'pbf' ? (
      <EncChartLayer key={meta.id} chart={meta} opacity={opacity} zIndex={zIndex.sharp} />
    ) : (
      <MBTilesChartLayer key={meta.id} chart={meta} opacity={opacity} zIndexes={zIndex} />
    );
  });
}
