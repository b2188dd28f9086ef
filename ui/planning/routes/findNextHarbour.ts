import { openSearch } from '../../core/session/searchDialog';
import { chooseTab } from '../../core/session/useSidebar';

/** Opens the search for the route's next harbour. What the sailor chooses there is added to the active route. */
export function findNextHarbour() {
  chooseTab('route/route');
  openSearch({ isForRoute: true });
}
