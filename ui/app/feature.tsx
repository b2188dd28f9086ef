import { Route, Settings } from 'lucide-react';
import type { Feature } from '../core/feature';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { routeTabs, tabs } from './texts';

/** What the window itself has in its sidebar. */
export const feature: Feature = {
  tabs: [
    {
      id: 'route',
      order: 2,
      icon: Route,
      label: tabs.routes,
      description: tabs.routesDesc,
      useBadge: () => useUserRoutes((s) => s.routes.length),
      keepsWorking: true,
    },
    { id: 'route/route', order: 1, label: routeTabs.route },
    { id: 'route/stats', order: 2, label: routeTabs.stats },
    { id: 'route/routing', order: 4, label: routeTabs.routing },
    { id: 'config', order: 11, icon: Settings, label: tabs.config, description: tabs.configDesc },
  ],
  panels: [
    {
      id: 'routes',
      place: 'tab:route/route',
      order: 1,
      view: async () => (await import('./RouteTab')).RouteSelection,
    },
    {
      id: 'routeStats',
      place: 'tab:route/stats',
      order: 1,
      view: async () => (await import('../planning/passage/RouteStatsPanel')).RouteStatsPanel,
    },
    {
      id: 'routing',
      place: 'tab:route/routing',
      order: 1,
      view: async () => (await import('./RouteTab')).Routing,
    },
    {
      id: 'settings',
      place: 'tab:config',
      order: 1,
      view: async () => (await import('./SettingsTab')).SettingsTab,
    },
  ],
};
