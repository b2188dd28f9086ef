import { openChartLibrary } from '../charts/openChartLibrary';
import { warmForecastCache } from '../core/net/pointForecast';
import { keepOverlays, setOverlay, whenSwitchedOn } from '../core/session/overlays';
import { useFlyTo } from '../core/session/useFlyTo';
import { reportProblem } from '../core/store/problems';
import { decodeSharedRoute } from '../planning/routes/shareLink';
import { planner } from '../planning/routes/texts';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import type { IsochroneResult } from '../routing/isochroneResult';
import { removeLegacyIsochroneResult, removeResultsWithoutRoute } from '../routing/storedResults';
import { timeNearPlace } from '../routing/timeNearPlace';
import { useIsochroneRouting } from '../routing/useIsochroneRouting';
import { useGribStack } from '../weather/grib/files/useGribStack';
import { importRoute, selectForecastTime, showPresentHour, showRoutingOf, turnClock } from './actions';
import { sessionSteps } from './features';
import { initialState, stored, useApp } from './state';

/** What goes on for as long as the window is open. Each begins at once and answers how it ends. */
const SESSION: readonly (() => () => void)[] = [
  keepOverlays,
  () => whenSwitchedOn('showGaleZones', () => setOverlay('showWindRoses', true)),
  () => whenSwitchedOn('showForecast', showPresentHour),
  keepMapView,
  restoreGribs,
  showDepartures,
  keepRoutingWithRoutes,
  openChartLibrary,
  watchTheDate,
  followChosenPlaces,
  ...sessionSteps,
];

/** Restores the last session and keeps this one, until the answer is called. */
export function openSession(): () => void {
  useApp.setState(initialState(), true);
  useUserRoutes.getState().nameWaypoints();
  openSharedRoute();
  void warmForecastCache();
  const ends = SESSION.map((begin) => begin());
  return () => {
    for (const end of ends.reverse()) end();
  };
}

const MAP_VIEW_PAUSE_MS = 500;

function keepMapView() {
  const write = () => {
    const { mapCenter, mapZoom } = useApp.getState();
    stored.mapView.write({ ...mapCenter, zoom: mapZoom });
  };
  let pause: ReturnType<typeof setTimeout> | undefined;
  const unsubscribe = useApp.subscribe((now, before) => {
    if (now.mapCenter === before.mapCenter && now.mapZoom === before.mapZoom) return;
    clearTimeout(pause);
    pause = setTimeout(write, MAP_VIEW_PAUSE_MS);
  });
  // A move just before the window closes counts too.
  window.addEventListener('pagehide', write);
  return () => {
    unsubscribe();
    clearTimeout(pause);
    window.removeEventListener('pagehide', write);
  };
}

function restoreGribs() {
  const unsubscribe = useGribStack.subscribe(({ stack, gribFile }, before) => {
    // A file that comes into use shows the present, not the first hour of its run.
    if (gribFile && stack[0] !== before.stack[0]) selectForecastTime(Date.now());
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
    selectForecastTime(Math.max(departure, Date.now()));
  });
}

const CLOCK_CHECK_MS = 20_000;

function watchTheDate() {
  const timer = setInterval(turnClock, CLOCK_CHECK_MS);
  return () => clearInterval(timer);
}

/** A place chosen on the routed passage is shown as it will be when the boat is there. */
function followChosenPlaces() {
  return useFlyTo.subscribe(({ chosen }, before) => {
    if (!chosen || chosen === before.chosen) return;
    const points = useIsochroneRouting.getState().lastResult?.optimizedRoute.points ?? [];
    const time = timeNearPlace(points, chosen);
    if (time !== null) selectForecastTime(time);
  });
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
