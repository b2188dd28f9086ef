import { warmForecastCache } from '../core/net/pointForecast';
import { keepOverlays, whenSwitchedOn } from '../core/session/overlays';
import { keepChartPlace } from '../core/session/useChartPlace';
import { useFlyTo } from '../core/session/useFlyTo';
import { showTime, showTimesOf, useShown, utcMidnight } from '../core/session/useShown';
import { watchTheDate } from '../core/session/watchTheDate';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import type { IsochroneResult } from '../routing/isochroneResult';
import { removeLegacyIsochroneResult, removeResultsWithoutRoute } from '../routing/storedResults';
import { timeNearPlace } from '../routing/timeNearPlace';
import { useIsochroneRouting } from '../routing/useIsochroneRouting';
import { gribStepValidTimeMs } from '../weather/grib/decode/gribFile';
import { useGribStack } from '../weather/grib/files/useGribStack';
import { showRoutingOf } from './actions';
import { sessionSteps } from './features';
import { initialState, useApp } from './state';

/** What goes on for as long as the window is open. Each begins at once and answers how it ends. */
const SESSION: readonly (() => () => void)[] = [
  keepOverlays,
  () => whenSwitchedOn('showForecast', showPresentHour),
  keepChartPlace,
  restoreGribs,
  showDepartures,
  keepRoutingWithRoutes,
  watchTheDate,
  followChosenPlaces,
  ...sessionSteps,
];

/** Restores the last session and keeps this one, until the answer is called. */
export function openSession(): () => void {
  useApp.setState(initialState(), true);
  void warmForecastCache();
  const ends = SESSION.map((begin) => begin());
  return () => {
    for (const end of ends.reverse()) end();
  };
}

function restoreGribs() {
  const unsubscribe = useGribStack.subscribe(({ stack, gribFile }, before) => {
    if (gribFile !== before.gribFile) showTimesOf(gribFile?.timeSteps.map(gribStepValidTimeMs) ?? null);
    // A file that comes into use shows the present, not the first hour of its run.
    if (gribFile && stack[0] !== before.stack[0]) showTime(Date.now());
  });
  void useGribStack.getState().restoreGribs();
  return unsubscribe;
}

/** Each route has its own routing result. That of a deleted one goes at the next start: the route may come back. */
function keepRoutingWithRoutes() {
  removeLegacyIsochroneResult();
  void removeResultsWithoutRoute(useUserRoutes.getState().routes.map(({ id }) => id)).catch(() => undefined);
  void showRoutingOf(useUserRoutes.getState().activeRouteId);
  return useUserRoutes.subscribe((now, before) => {
    if (now.activeRouteId !== before.activeRouteId) void showRoutingOf(now.activeRouteId);
  });
}

/** A passage that is newly routed is shown from its departure, one that is under way at the present. */
function showDepartures() {
  const departureOf = ({ lastResult }: { lastResult: IsochroneResult | null }) =>
    lastResult?.optimizedRoute.points[0]?.time;
  return useIsochroneRouting.subscribe((now, before) => {
    const departure = departureOf(now);
    // Another trade-off of the same passage leaves the clock as it is.
    if (departure === undefined || departure === departureOf(before)) return;
    showTime(Math.max(departure, Date.now()));
  });
}

/** Today's forecast begins with the hour that it is. */
function showPresentHour() {
  const { at, steps, today } = useShown.getState();
  if (!steps && utcMidnight(at) === today) showTime(Date.now());
}

/** A place chosen on the routed passage is shown as it will be when the boat is there. */
function followChosenPlaces() {
  return useFlyTo.subscribe(({ chosen }, before) => {
    if (!chosen || chosen === before.chosen) return;
    const points = useIsochroneRouting.getState().lastResult?.optimizedRoute.points ?? [];
    const time = timeNearPlace(points, chosen);
    if (time !== null) showTime(time);
  });
}
