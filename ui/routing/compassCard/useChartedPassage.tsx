import { useDeferredValue, useMemo } from 'react';
import { useLoadedWeatherForWarnings } from '../../weather/at/useWeatherAt';
import { pointsOnBoard } from '../chart/pointsOnBoard';
import { type RoutedRoute, type RoutePoint, trackOf } from '../isochroneResult';
import type { Passage } from '../passage/simulatePassage';
import { usePassage } from '../passage/usePassage';
import { routePoint } from '../router/routeFigures';
import { useIsochroneRouting } from '../useIsochroneRouting';

interface ChartedPassage {
  points: readonly RoutePoint[];
  /** The routed passage; null if there is none, and the route is sailed as drawn. */
  routed: RoutedRoute | null;
  /** The passage along the route as drawn. Also set if there is a routed one. */
  passage: Passage | null;
}

/** The passage that the chart shows: the routed one if there is one, otherwise the route as drawn. */
export function useChartedPassage(): ChartedPassage {
  const passage = usePassage();
  const routed = useIsochroneRouting((s) => s.lastResult?.optimizedRoute) ?? null;
  const onHand = useDeferredValue(useLoadedWeatherForWarnings());
  const points = useMemo(
    () =>
      routed
        ? trackOf(pointsOnBoard(routed, onHand))
        : (passage?.legs.flatMap(({ sailed }) => sailed.map(routePoint)) ?? []),
    [routed, onHand, passage],
  );
  return { points, routed, passage };
}
