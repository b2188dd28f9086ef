import { drawnCharts } from './activeCharts';
import { EncChartLayer } from './enc/EncChartLayer';
import { EnlargedCharts, MBTilesChartLayer } from './MBTilesChartLayer';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';
import { useChartZIndexes } from './useChartZIndexes';

/** Draws the library's charts that are on the map. The first one in `activeEntries` lies on top. */
export function LibraryCharts() {
  const entries = useActiveMbtilesCharts((s) => s.activeEntries);
  const library = useActiveMbtilesCharts((s) => s.allCharts);
  const mountedIds = useActiveMbtilesCharts((s) => s.mountedIds);
  const zIndexes = useChartZIndexes();
  // A "mounted" chart is a file on the disk. It can't be drawn while the host can't read that file.
  const charts = drawnCharts(entries, library).filter(
    ({ meta }) => !meta.isUnreadable && (meta.source !== 'mounted' || mountedIds?.has(meta.id)),
  );
  const images = charts.filter(({ meta }) => meta.format !== 'pbf').reverse();
  return (
    <>
      {charts.map(({ meta, opacity }) => {
        const Layer = meta.format === 'pbf' ? EncChartLayer : MBTilesChartLayer;
        return <Layer key={meta.id} chart={meta} opacity={opacity} zIndex={zIndexes.get(meta.id) ?? 0} />;
      })}
      {images.length > 0 && <EnlargedCharts key={images.map(({ id }) => id).join('/')} charts={images} />}
    </>
  );
}
