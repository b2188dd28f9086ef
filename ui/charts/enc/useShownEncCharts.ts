import { useMemo } from 'react';
import type { MbtilesChartMeta } from '../../../common/mbtiles';
import { useActiveMbtilesCharts } from '../useActiveMbtilesCharts';
import { useEncChartDisplay } from './useEncChartDisplay';

/** The converted charts that are switched on, as far as the host can read them. */
export function useShownEncCharts(): readonly MbtilesChartMeta[] {
  const entries = useEncChartDisplay((s) => s.encCharts);
  const mounted = useActiveMbtilesCharts((s) => s.mountedCharts);
  return useMemo(
    () =>
      entries.flatMap(({ id, visible }) => {
        const chart = visible && mounted.find((one) => one.id === id);
        return chart ? [chart] : [];
      }),
    [entries, mounted],
  );
}
