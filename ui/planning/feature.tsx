import { MapPinPlus, Route } from 'lucide-react';
import type { Feature } from '../core/feature';
import { chooseTab } from '../core/session/useSidebar';
import { useChosenZoneId } from '../geo/climate/zoneChoice';
import { askForDangers } from './passage/askForDangers';
import { watchClosedStretches } from './passage/useClosedLegs';
import { leadRoutesRoundLand } from './passage/useSafeLegs';
import { forActiveRoute } from './routes/forActiveRoute';
import { openRoutes } from './routes/openRoutes';
import { useHasPassage, useUserRoutes } from './routes/useUserRoutes';
import { settings } from './settings';
import { useHighlightedWaypoint } from './waypoint/useHighlightedWaypoint';

/** The sailor's own routes: planning, land checks, import and export. */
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
      view: async () => (await import('./waypoint/WaypointHighlightLayer')).WaypointHighlightLayer,
    },
  ],
  tabs: [
    {
      id: 'route',
      order: 2,
      icon: Route,
      label: ['Routes', 'Routes'],
      description: ['Your routes, their weather and routing', 'Vos routes, leur météo et leur routage'],
      useBadge: () => useUserRoutes((s) => s.routes.length),
      keepsWorking: true,
    },
    { id: 'route/route', order: 1, label: ['Route', 'Route'] },
    { id: 'route/stats', order: 2, label: ['Stats', 'Stats'] },
    { id: 'route/stats/summary', order: 1, label: ['Summary', 'Résumé'], useShown: useHasPassage },
    { id: 'route/stats/weather', order: 2, label: ['Weather', 'Météo'], useShown: useHasPassage },
    { id: 'route/stats/safety', order: 3, label: ['Safety', 'Sécurité'], useShown: useHasPassage },
  ],
  panels: [
    {
      id: 'waypointCount',
      place: 'top-bar',
      order: 10,
      view: async () => (await import('./routes/WaypointCount')).WaypointCount,
    },
    {
      id: 'nextStep',
      place: 'tab:zone/climate',
      order: 0,
      useShown: () => useChosenZoneId() === null,
      view: async () => (await import('./routes/NextStep')).NextStep,
    },
    {
      id: 'routes',
      place: 'tab:route/route',
      order: 10,
      view: async () => (await import('./routes/SavedRoutesList')).SavedRoutesList,
    },
    {
      id: 'waypoints',
      place: 'tab:route/route',
      order: 20,
      view: async () => (await import('./routes/WaypointListEditor')).WaypointListEditor,
    },
    {
      id: 'noPassage',
      place: 'tab:route/stats',
      order: 1,
      useShown: () => !useHasPassage(),
      view: async () => (await import('./routes/NoRoute')).NoRoute,
    },
    {
      id: 'routeExport',
      place: 'tab:route/stats/summary',
      order: 10,
      view: async () => forActiveRoute((await import('./export/RouteExport')).RouteExport),
    },
    {
      id: 'passageSafety',
      place: 'tab:route/stats/safety',
      order: 1,
      view: async () => forActiveRoute((await import('./passage/RouteSafety')).RouteSafety),
    },
  ],
  menu: [
    {
      order: 1,
      label: ['Add waypoint', 'Ajouter un waypoint'],
      icon: MapPinPlus,
      choose({ lat, lng }) {
        useUserRoutes.getState().addWaypoint(lat, lng);
        chooseTab('route');
      },
    },
  ],
  settings,
  cardViews: [
    {
      id: 'planTrip',
      order: 3,
      isOnTop: true,
      view: async () => (await import('./routes/PlanTripHere')).PlanTripHere,
    },
  ],
  finders: [async () => (await import('./routes/findRoutes')).findRoutes],
  session: [openRoutes, leadRoutesRoundLand, watchClosedStretches, askForDangers],
};
