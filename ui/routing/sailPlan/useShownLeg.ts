import { create } from 'zustand';
import { HOUR_MS } from '../../../common/utcTime';
import { showTime } from '../../core/session/useShown';
import { type RoutedRoute, type RoutePoint, trackOf } from '../isochroneResult';
import { computeSailPlan, type SailSegment } from './sailPlan';

interface ShownLeg {
  /** The passage that the leg belongs to: with another one no leg is shown. */
  route: RoutedRoute | null;
  leg: SailSegment | null;
}

/** The leg of the sail plan that the sailor looks at, in the lists and on the chart. */
export const useShownLeg = create<ShownLeg>()(() => ({ route: null, leg: null }));

export const useLegOf = (route: RoutedRoute | undefined) =>
  useShownLeg((s) => (s.route === route ? s.leg : null));

export const hideLeg = () => useShownLeg.setState({ route: null, leg: null });

/** Everything on the chart goes to the time when the boat is half-way. */
export function showLeg(route: RoutedRoute, leg: SailSegment) {
  useShownLeg.setState({ route, leg });
  const start = trackOf(route)[leg.startIndex] as RoutePoint;
  showTime(start.time + (leg.durationHours * HOUR_MS) / 2);
}

const plans = new WeakMap<RoutedRoute, readonly SailSegment[]>();

/** Null for a passage from before its whole track was kept. */
export function sailPlanOf(route: RoutedRoute): readonly SailSegment[] | null {
  if (!route.track) return null;
  const plan = plans.get(route) ?? computeSailPlan(route.track);
  plans.set(route, plan);
  return plan;
}
