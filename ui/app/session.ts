import { openChartLibrary } from '../charts/openChartLibrary';
import { warmForecastCache } from '../core/net/pointForecast';
import { keepOverlays, whenSwitchedOn } from '../core/session/overlays';
import { keepChartPlace } from '../core/session/useChartPlace';
import { showTime, showTimesOf, useShown, utcMidnight } from '../core/session/useShown';
import { watchTheDate } from '../core/session/watchTheDate';
import { reportProblem } from '../core/store/problems';
import { openBoat } from '../onboard/ship/openBoat';
import { openInstruments } from '../onboard/signalk/useInstruments';
import { useSafeLegs } from '../planning/passage/useSafeLegs';
import { SAVED_ROUTES_STORAGE_KEY, savedRoutes } from '../planning/routes/savedRoutes';
import { decodeSharedRoute } from '../planning/routes/shareLink';
import { planner } from '../planning/routes/texts';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import type { IsochroneResult } from '../routing/isochroneResult';
import { removeIsochroneResult, removeLegacyIsochroneResult } from '../routing/storedResults';
import { useIsochroneRouting } from '../routing/useIsochroneRouting';
import { gribStepValidTimeMs } from '../weather/grib/decode/gribFile';
import { useGribStack } from '../weather/grib/files/useGribStack';
import { importRoute, showRoutingOf } from './actions';
import { sessionSteps } from './features';
import { recoverFromScenario, stopScenario } from './scenarios';
import { initialState, useApp } from './state';

/** What goes on for as long as the window is open. Each begins at once and answers how it ends. */
const SESSION: readonly (() => () => void)[] = [
  keepOverlays,
  () => whenSwitchedOn('showForecast', showPresentHour),
  keepChartPlace,
  restoreGribs,
  followOtherWindows,
  leadRouteRoundLand,
  showDepartures,
  keepRoutingWithRoutes,
  openInstruments,
  openBoat,
  openChartLibrary,
  watchTheDate,
  endScenario,
  ...sessionSteps,
];

/** Restores the last session and keeps this one, until the answer is called. */
export function openSession(): () => void {
  useApp.setState(initialState(), true);
  recoverFromScenario();
  useUserRoutes.getState().nameWaypoints();
  openSharedRoute();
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

/** A shared link opens a window of its own. What it adds must outlast the next change made in this one. */
function followOtherWindows() {
  const onStorage = ({ key, newValue }: StorageEvent) => {
    if (key === SAVED_ROUTES_STORAGE_KEY && newValue) useUserRoutes.setState({ routes: savedRoutes.read() });
  };
  window.addEventListener('storage', onStorage);
  return () => window.removeEventListener('storage', onStorage);
}

function leadRouteRoundLand() {
  const follow = () => {
    const waypoints = activeRoute(useUserRoutes.getState())?.waypoints ?? [];
    useSafeLegs.getState().follow(waypoints, useApp.getState().safeRouteEnabled);
  };
  const unsubscribeRoute = useUserRoutes.subscribe((now, before) => {
    if (activeRoute(now)?.waypoints !== activeRoute(before)?.waypoints) follow();
  });
  const unsubscribeSwitch = useApp.subscribe((now, before) => {
    if (now.safeRouteEnabled !== before.safeRouteEnabled) follow();
  });
  return () => {
    unsubscribeRoute();
    unsubscribeSwitch();
  };
}

/** Each route has its own routing result, for as long as the route is there. */
function keepRoutingWithRoutes() {
  removeLegacyIsochroneResult();
  void showRoutingOf(useUserRoutes.getState().activeRouteId);
  return useUserRoutes.subscribe((now, before) => {
    if (now.activeRouteId !== before.activeRouteId) void showRoutingOf(now.activeRouteId);
    if (now.routes === before.routes) return;
    const ids = new Set(now.routes.map(({ id }) => id));
    for (const { id } of before.routes)
      if (!ids.has(id)) void removeIsochroneResult(id).catch(() => undefined);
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

function endScenario() {
  return () => {
    if (useApp.getState().activeScenario) stopScenario();
  };
}

/** Takes over the route that the page's address carries, once. */
function openSharedRoute() {
  const share = new URLSearchParams(location.search).get('share');
  if (!share) return;
  const route = decodeSharedRoute(share);
  if (!route) return reportProblem({ id: 'share', text: planner.linkUnreadable });
  importRoute(route.name, route.waypoints);
  history.replaceState(null, '', location.pathname);
}
