import { Settings } from 'lucide-react';
import type { Feature } from '../core/feature';
import { routeTabs, tabs } from './texts';

/** What the window itself has in its sidebar. */
export const feature: Feature = {
  tabs: [
    { id: 'route/weather', order: 3, label: routeTabs.weather },
    { id: 'config', order: 11, icon: Settings, label: tabs.config, description: tabs.configDesc },
  ],
  panels: [
    {
      id: 'routeWeather',
      place: 'tab:route/weather',
      order: 1,
      view: async () => (await import('./RouteTab')).RouteWeather,
    },
    {
      id: 'settings',
      place: 'tab:config',
      order: 1,
      view: async () => (await import('./SettingsTab')).SettingsTab,
    },
  ],
};
