import { useEffect } from 'react';
import { showPassage } from '../../core/session/useShown';
import { useChartedPassage } from '../compassCard/useChartedPassage';
import { useIsRoutingDrawn } from '../useIsRoutingDrawn';

/** Extends the chart's time range to the whole passage, also beyond the forecast. Draws nothing. */
export function PassageOnClock() {
  const { points, passage } = useChartedPassage();
  const endMs = Math.max(points.at(-1)?.time ?? 0, passage?.arrivalMs ?? 0) || null;
  const startMs = points[0]?.time ?? passage?.departureMs ?? endMs;
  const isRouted = useIsRoutingDrawn();
  useEffect(
    () => showPassage(startMs === null || endMs === null ? null : { startMs, endMs, isRouted }),
    [startMs, endMs, isRouted],
  );
  useEffect(() => () => showPassage(null), []);
  return null;
}
