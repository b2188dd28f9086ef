import { shallow } from 'zustand/shallow';
import { isLandReady } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';
import { onChangeOf } from '../../core/kit/reportFaults';
import { pause } from '../../core/net/pause';
import { oneAtATime } from '../../core/oneAtATime';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { lacksDangersOn } from '../../geo/ways/osmDangersOnWays';
import { searchAgainWhenTold } from '../../geo/ways/searchAgain';
import { activeRoute, useUserRoutes } from '../routes/useUserRoutes';
import { useClosedStretches } from './useClosedLegs';
import { sailedLegs, useSafeLegs } from './useSafeLegs';

/** A route that is being dragged sends no request. */
const DEBOUNCE_MS = 500;
/** The verdict on the route waits so long for OpenStreetMap. */
const PATIENCE_MS = 12_000;
/** Pause after a failure, such as a coastline that didn't load. */
const AFTER_FAILURE_MS = 60_000;

/** Leads and checks the active route again if there are new dangers, and tells the verdict. */
async function renew() {
  await Promise.all([useSafeLegs.getState().update(), useClosedStretches.getState().update()]);
  useClosedStretches.setState({ isAsking: false });
}

async function askOn(way: readonly LatLng[], signal: AbortSignal) {
  await pause(DEBOUNCE_MS, signal);
  await ensureLandLoaded();
  pause(PATIENCE_MS, signal).then(renew, () => {}); // aborted
  await searchAgainWhenTold(way, signal, renew);
}

/**
 * Asks OpenStreetMap what lies on the active route, as it will be sailed. Where that is new, the route is led round it and checked again.
 * Returns the clean-up.
 */
export function askForDangers(): () => void {
  const begin = oneAtATime();
  let way: readonly LatLng[] = [];

  function update() {
    const { safeLegs, isComputing } = useSafeLegs.getState();
    const sailed = sailedLegs(activeRoute(useUserRoutes.getState())?.waypoints ?? [], safeLegs).flat();
    if (isComputing || shallow(sailed, way)) return;
    way = sailed;
    const signal = begin();
    const isAsking = way.length > 1 && (!isLandReady() || lacksDangersOn(way));
    useClosedStretches.setState({ isAsking });
    if (way.length > 1)
      askOn(way, signal).catch((error) => {
        if (signal.aborted) return;
        useClosedStretches.setState({ isAsking: false });
        pause(AFTER_FAILURE_MS, signal).then(askAgain, () => {}); // aborted
        throw error;
      });
  }

  function askAgain() {
    way = [];
    update();
  }

  update();
  const unsubscribes = [useUserRoutes, useSafeLegs].map((store) => onChangeOf<unknown>(store, update));
  return () => {
    begin();
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}
