import { useNow } from '../../core/kit/useNow';
import type { PassagePlan } from '../routes/userRoute';
import { activeRoute, nextDepartureOf, planOf, useUserRoutes } from '../routes/useUserRoutes';

/** An immediate departure is rounded up to the next full ten minutes, so that all views show the same one. */
export const STEP_MS = 10 * 60_000;

/** The departure to calculate with: the planned one, but never before now. */
export const departureOf = ({ departureMs }: Pick<PassagePlan, 'departureMs'>, nowMs: number): number =>
  Math.max(departureMs ?? 0, (Math.floor(nowMs / STEP_MS) + 1) * STEP_MS);

/** The active route's plan, with its next departure, and the departure to calculate with. */
export function usePassagePlan(): { plan: PassagePlan; departureMs: number } {
  const plan = useUserRoutes((s) => planOf(activeRoute(s)));
  const departureMs = useUserRoutes((s) => nextDepartureOf(activeRoute(s)));
  return { plan: { ...plan, departureMs }, departureMs: departureOf({ departureMs }, useNow(STEP_MS)) };
}

/** The active route's departure to calculate with, for code outside of views. */
export const plannedDeparture = (): number =>
  departureOf({ departureMs: nextDepartureOf(activeRoute(useUserRoutes.getState())) }, Date.now());
