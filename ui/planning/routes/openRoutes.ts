import { showWay } from '../../core/session/useFlyTo';
import { chooseTab } from '../../core/session/useSidebar';
import { reportProblem } from '../../core/store/problems';
import { followOtherWindows } from '../../core/store/smallStore';
import { SAVED_ROUTES_STORAGE_KEY, savedRoutes } from './savedRoutes';
import { decodeSharedRoute } from './shareLink';
import { planner } from './texts';
import { useUserRoutes } from './useUserRoutes';

/**
 * Prepares the routes at the start: names waypoints, imports a shared route and syncs with other windows. Returns the
 * clean-up.
 */
export function openRoutes(): () => void {
  void useUserRoutes.getState().nameWaypoints();
  openSharedRoute();
  // A shared link opens in a new window. Without this, the next change here would overwrite the route that it added.
  return followOtherWindows(SAVED_ROUTES_STORAGE_KEY, () =>
    useUserRoutes.setState({ routes: savedRoutes.read() }),
  );
}

/** Imports the route in the page's address, and removes it from there. */
function openSharedRoute() {
  const share = new URLSearchParams(location.search).get('share');
  if (!share) return;
  const route = decodeSharedRoute(share);
  if (!route) return reportProblem({ id: 'share', text: planner.linkUnreadable });
  useUserRoutes.getState().importRoutes([route]);
  showWay(route.waypoints);
  chooseTab('route');
  history.replaceState(null, '', location.pathname);
}
