/*
 * Starts what must run while the window is open, and returns the function that ends it. The state
 * is restored first, and only then do the subscriptions begin that write later changes to storage.
 * Weather files, instruments and the clock follow.
 */
import { decodeSharedRoute } from '../../planning/shareLink';
import { useUserRoutes } from '../../planning/useUserRoutes';
import type { GribFile } from '../../weather/grib/gribFile';
import { nearestGribStep } from '../../weather/grib/gribLookUp';
import { useGribStack } from '../../weather/grib/useGribStack';
import { warmForecastCache } from '../net/pointForecast';
import { importRoute, setGribTimeStep, turnClock } from './actions';
import { recoverFromScenario, stopScenario } from './scenarios';
import { type AppState, initialState, stored, useApp } from './state';
import { openInstruments } from './useInstruments';

const MAP_VIEW_PAUSE_MS = 500;
const CLOCK_CHECK_MS = 20_000;

/** Restores the last session and keeps this one, until the answer is called. */
export function openSession(): () => void {
  // `true` replaces the whole state instead of merging, so no field of an earlier session
  // survives.
  useApp.setState(initialState(), true);
  recoverFromScenario();
  // Written by hand, because the subscription below doesn't exist yet and would miss these values.
  stored.overlays.write(useApp.getState().overlays);
  useUserRoutes.getState().nameWaypoints();
  openSharedRoute();

  let pause: ReturnType<typeof setTimeout> | undefined;
  const keepMapView = () => {
    // Each move restarts the wait, so a drag is written once, half a second after it ends.
    clearTimeout(pause);
    pause = setTimeout(writeMapView, MAP_VIEW_PAUSE_MS);
  };
  const unsubscribe = useApp.subscribe((now, before) => {
    if (now.overlays !== before.overlays) stored.overlays.write(now.overlays);
    if (now.mapCenter !== before.mapCenter || now.mapZoom !== before.mapZoom) keepMapView();
  });
  const unsubscribeGribs = useGribStack.subscribe(({ stack, gribFile }, before) => {
    // Reacts only when another file comes first in the stack. Subscribed before `restoreGribs` is
    // called, so that restored files count too.
    if (gribFile && stack[0] !== before.stack[0]) showPresentStep(gribFile);
  });
  void useGribStack.getState().restoreGribs();
  void warmForecastCache();
  const closeInstruments = openInstruments();
  const clock = setInterval(turnClock, CLOCK_CHECK_MS);
  // A move just before the window closes counts too.
  window.addEventListener('pagehide', writeMapView);
  return () => {
    // Comes before the unsubscribing, so that overlays changed by it would still be stored.
    if (useApp.getState().activeScenario) stopScenario();
    closeInstruments();
    unsubscribe();
    unsubscribeGribs();
    clearInterval(clock);
    clearTimeout(pause);
    window.removeEventListener('pagehide', writeMapView);
  };
}

/** Takes over the route that the page's address carries, once. */
function openSharedRoute() {
  // Null without the parameter; then, or if decoding yields nothing, the address stays untouched.
  const share = new URLSearchParams(location.search).get('share');
  const route = share && decodeSharedRoute(share);
  if (!route) return;
  importRoute(route.name, route.waypoints);
  history.replaceState(null, '', location.pathname);
}

/** A file that comes into use shows the present, not the first hour of its run. */
function showPresentStep(gribFile: GribFile) {
  const present = nearestGribStep(gribFile, Date.now());
  // `indexOf` compares by identity, so the step must be an element of this very array. Without a
  // present step the first is shown.
  setGribTimeStep(present ? gribFile.timeSteps.indexOf(present) : 0);
}

function writeMapView() {
  const { mapCenter, mapZoom }: AppState = useApp.getState();
  stored.mapView.write({ ...mapCenter, zoom: mapZoom });
}
