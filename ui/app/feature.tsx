import { Settings } from 'lucide-react';
import type { Feature } from '../core/feature';
import { routeTabs, tabs } from './texts';

/** What the window itself has in its sidebar. */
export const feature: Feature = {
  tabs: [
    { id: 'route/routing', order: 4, label: routeTabs.routing },
    { id: 'config', order: 11, icon: Settings, label: tabs.config, description: tabs.configDesc },
  ],
  panels: [
    {
      id: 'polars',
      place: 'tab:route/route',
      order: 1,
      view: async () => (await import('../routing/PolarSelector')).PolarSelector,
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
