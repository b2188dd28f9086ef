import { useNow } from '../../core/kit/useNow';
import type { PassagePlan } from '../routes/userRoute';
import { activeRoute, planOf, useUserRoutes } from '../routes/useUserRoutes';

/** An immediate departure is rounded up to the next full ten minutes, so that all views name the same one. */
const STEP_MS = 10 * 60_000;

/** When a passage begins: as planned, but never before now. */
export const departureOf = ({ departureMs }: Pick<PassagePlan, 'departureMs'>, nowMs: number): number =>
  Math.max(departureMs ?? 0, (Math.floor(nowMs / STEP_MS) + 1) * STEP_MS);

/** What the sailor plans the active route with, and the departure from which it is reckoned. */
export function usePassagePlan(): { plan: PassagePlan; departureMs: number } {
  const plan = useUserRoutes((s) => planOf(activeRoute(s)));
  return { plan, departureMs: departureOf(plan, useNow(STEP_MS)) };
}

export const plannedDeparture = (): number =>
  departureOf(planOf(activeRoute(useUserRoutes.getState())), Date.now());
