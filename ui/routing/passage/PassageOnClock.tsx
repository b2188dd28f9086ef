import { useEffect } from 'react';
import { showPassageUntil } from '../../core/session/useShown';
import { useChartedPassage } from '../compassCard/useChartedPassage';

/** Lets the chart's time go on to the end of the passage that is shown, beyond any forecast. */
export function PassageOnClock() {
  const { points, passage } = useChartedPassage();
  const endMs = Math.max(points.at(-1)?.time ?? 0, passage?.arrivalMs ?? 0) || null;
  useEffect(() => showPassageUntil(endMs), [endMs]);
  useEffect(() => () => showPassageUntil(null), []);
  return null;
}
