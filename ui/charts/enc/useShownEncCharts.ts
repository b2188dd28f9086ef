import { useMemo } from 'react';
import type { MbtilesChartMeta } from '../../../common/mbtiles';
import { useActiveMbtilesCharts } from '../useActiveMbtilesCharts';
import { useEncChartDisplay } from './useEncChartDisplay';

/** Returns the official vector charts (ENC) that are switched on and that the host has converted and can read. */
export function useShownEncCharts(): readonly MbtilesChartMeta[] {
  const entries = useEncChartDisplay((s) => s.encCharts);
  const mounted = useActiveMbtilesCharts((s) => s.mountedCharts);
  return useMemo(
    () =>
      entries.flatMap(({ id, visible }) => {
        const chart = visible && mounted.find((record) => record.id === id);
        return chart ? [chart] : [];
      }),
    [entries, mounted],
  );
}
