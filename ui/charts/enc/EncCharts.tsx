import { useActiveMbtilesCharts } from '../useActiveMbtilesCharts';
import { EncChartLayer } from './EncChartLayer';
import { useEncChartDisplay } from './useEncChartDisplay';
import { useEncConversion } from './useEncConversion';

/** Above the seamarks of the web, below the charts of the library. */
const LOWEST = 3;
const HIGHEST = 9;

/** The converted charts that are switched on, as far as the host can read them. */
export function EncCharts() {
  const entries = useEncChartDisplay((s) => s.encCharts);
  const mounted = useActiveMbtilesCharts((s) => s.mountedCharts);
  const converted = useEncConversion((s) => s.convertedCharts);
  return entries.map(({ id, visible }, i) => {
    const chart = mounted.find((one) => one.id === id);
    if (!visible || !chart) return null;
    const version = converted.find((one) => one.id === id)?.convertedAt ?? 0;
    return (
      <EncChartLayer
        key={`${id} ${version}`}
        chart={chart}
        isMounted
        zIndex={Math.min(HIGHEST, LOWEST + i)}
      />
    );
  });
}
