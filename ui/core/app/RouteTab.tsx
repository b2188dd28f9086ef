import { SavedRoutesList } from '../../planning/SavedRoutesList';
import { WaypointListEditor } from '../../planning/WaypointListEditor';
import { flyTo, selectZone } from './actions';

/** The user's routes and the waypoints of the active one. */
export function RouteTab() {
  return (
    <>
      <SavedRoutesList />
      <WaypointListEditor onFlyTo={flyTo} onSelectZone={selectZone} />
    </>
  );
}
