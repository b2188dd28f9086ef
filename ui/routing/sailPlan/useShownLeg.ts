import { create } from 'zustand';
import { HOUR_MS } from '../../../common/utcTime';
import { showTime } from '../../core/session/useShown';
import { type RoutedRoute, type RoutePoint, trackOf } from '../isochroneResult';
import { computeSailPlan, type SailSegment } from './sailPlan';

interface ShownLeg {
  /** The route that the leg belongs to. If another route is shown, no leg is selected. */
  route: RoutedRoute | null;
  leg: SailSegment | null;
}

/** The selected leg of the sail plan, highlighted in the lists and on the chart. */
export const useShownLeg = create<ShownLeg>()(() => ({ route: null, leg: null }));

/** The selected leg if it belongs to this route. */
export const useLegOf = (route: RoutedRoute | undefined) =>
  useShownLeg((s) => (s.route === route ? s.leg : null));

export const hideLeg = () => useShownLeg.setState({ route: null, leg: null });

/** Selects a leg, and sets the chart's time to its middle. */
export function showLeg(route: RoutedRoute, leg: SailSegment) {
  useShownLeg.setState({ route, leg });
  const start = trackOf(route)[leg.startIndex] as RoutePoint;
  showTime(start.time + (leg.durationHours * HOUR_MS) / 2);
}

/** Cache of the sail plans by route. */
const plans = new WeakMap<RoutedRoute, readonly SailSegment[]>();

/** The sail plan of a route; null if the route has no track, as direct ones. */
export function sailPlanOf(route: RoutedRoute): readonly SailSegment[] | null {
  if (!route.track) return null;
  const plan = plans.get(route) ?? computeSailPlan(route.track);
  plans.set(route, plan);
  return plan;
}
