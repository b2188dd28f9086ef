import type { Feature } from '../core/feature';
import { leadRouteRoundLand } from './passage/leadRouteRoundLand';
import { followOtherWindows } from './routes/followOtherWindows';
import { useHighlightedWaypoint } from './waypoint/useHighlightedWaypoint';

/** The sailor's own routes: drawing them, and what is known of the way before it is sailed. */
export const feature: Feature = {
  layers: [
    {
      id: 'userRoutes',
      order: 62,
      view: async () => (await import('./routes/UserRoutesLayer')).UserRoutesLayer,
    },
    {
      id: 'waypointHighlight',
      order: 68,
      useShown: () => useHighlightedWaypoint((s) => s.index !== null),
      view: async () => (await import('./waypoint/HighlightedWaypoint')).HighlightedWaypoint,
    },
  ],
  panels: [
    {
      id: 'waypointCount',
      place: 'top-bar',
      order: 10,
      view: async () => (await import('./routes/WaypointCount')).WaypointCount,
    },
  ],
  session: [followOtherWindows, leadRouteRoundLand],
};
