import { useEffect, useState } from 'react';
import { type ChartedWay, chartedWay } from '../charts/charted/chartedWay';
import { useCharts } from '../charts/charted/useCharts';
import { asyncEffect } from '../core/asyncEffect';
import type { UserRoute } from '../planning/routes/userRoute';

/**
 * The share of each route that the sailor's own charts cover; null until it is known. `which` selects all charts, or only
 * those that aren't hidden on the map.
 */
export function useChartedWays(
  routes: readonly UserRoute[],
  which: 'all' | 'shown',
): readonly ChartedWay[] | null {
  const charts = useCharts(which);
  const [ways, setWays] = useState<readonly ChartedWay[] | null>(null);
  // Serialized, so that the effect runs again only when a position has changed.
  const positions = JSON.stringify(
    routes.map(({ waypoints }) => waypoints.map(({ lat, lng }) => [lat, lng])),
  );
  useEffect(() => {
    const lines = (JSON.parse(positions) as [number, number][][]).map((line) =>
      line.map(([lat, lng]) => ({ lat, lng })),
    );
    return asyncEffect(async (signal) => {
      // Fails only when the coast hasn't loaded. The coast's own layer reports that.
      const charted = await Promise.all(lines.map((line) => chartedWay(line, charts))).catch(() => null);
      if (!signal.aborted) setWays(charted);
    });
  }, [positions, charts]);
  return ways;
}
