import { onChangeOf } from '../core/kit/reportFaults';
import { lazyCalls } from '../core/lazyCalls';
import { setOverlay } from '../core/session/overlays';
import { useFlyTo } from '../core/session/useFlyTo';
import { showTime } from '../core/session/useShown';
import { removeText } from '../core/store/smallStore';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { timeNearPlace } from './chart/timeNearPlace';
import type { IsochroneResult } from './isochroneResult';
import { useDeparturePlanner } from './planner/useDeparturePlanner';
import { useIsochroneRouting } from './useIsochroneRouting';

/** The result of a version that knew one route only. */
const LEGACY_KEY = 'brivanta-isochrone-result';

const { removeResultsWithoutRoute } = lazyCalls(() => import('./storedResults'));

/** The active route's last result and plan come back, and are drawn. */
async function showRoutingOf(routeId: string | null) {
  await Promise.all([
    useDeparturePlanner.getState().showRoute(routeId),
    useIsochroneRouting.getState().showRoute(routeId),
  ]);
  if (useIsochroneRouting.getState().result || useDeparturePlanner.getState().plan)
    setOverlay('showIsochrone', true);
}

/** Each route has its own routing result. That of a deleted one goes at the next start: the route may come back. */
export function keepRoutingWithRoutes() {
  removeText(LEGACY_KEY);
  void removeResultsWithoutRoute(useUserRoutes.getState().routes.map(({ id }) => id)).catch(() => undefined);
  void showRoutingOf(useUserRoutes.getState().activeRouteId);
  return onChangeOf(useUserRoutes, (now, before) => {
    if (now.activeRouteId !== before.activeRouteId) void showRoutingOf(now.activeRouteId);
  });
}

/** Cancels what is still being written about another run. */
export function endFormerWords() {
  return onChangeOf(useIsochroneRouting, (now, before) => {
    const former = before.result?.computedAt;
    if (former === undefined || now.result?.computedAt === former) return;
    void import('../core/net/aiWriting').then(({ stopAiTexts }) => stopAiTexts(`routing ${former}`));
  });
}

/** A passage that is newly routed is shown from its departure, one that is under way at the present. */
export function showDepartures() {
  const departureOf = ({ lastResult }: { lastResult: IsochroneResult | null }) =>
    lastResult?.optimizedRoute.points[0]?.time;
  return onChangeOf(useIsochroneRouting, (now, before) => {
    const departure = departureOf(now);
    // Another trade-off of the same passage leaves the clock as it is.
    if (departure === undefined || departure === departureOf(before)) return;
    showTime(Math.max(departure, Date.now()));
  });
}

/** A place chosen on the routed passage is shown as it will be when the boat is there. */
export function followChosenPlaces() {
  return onChangeOf(useFlyTo, ({ chosen }, before) => {
    if (!chosen || chosen === before.chosen) return;
    const points = useIsochroneRouting.getState().lastResult?.optimizedRoute.points ?? [];
    const time = timeNearPlace(points, chosen);
    if (time !== null) showTime(time);
  });
}
