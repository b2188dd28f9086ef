import { Settings } from 'lucide-react';
import type { Feature } from '../core/feature';
import { settings } from './settings/languageModel';
import { routeTabs, tabs } from './texts';

/** What the window itself has in its sidebar. */
export const feature: Feature = {
  tabs: [
    { id: 'route/weather', order: 3, label: routeTabs.weather },
    { id: 'route/routing', order: 4, label: routeTabs.routing },
    { id: 'config', order: 11, icon: Settings, label: tabs.config, description: tabs.configDesc },
  ],
  settings,
  panels: [
    {
      id: 'polars',
      place: 'tab:route/route',
      order: 1,
      view: async () => (await import('../routing/PolarSelector')).PolarSelector,
    },
    {
      id: 'routeWeather',
      place: 'tab:route/weather',
      order: 1,
      view: async () => (await import('./RouteTab')).RouteWeather,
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
      view: async () => (await import('./settings/SettingsPanel')).SettingsPanel,
    },
    {
      id: 'backup',
      place: 'settings:offline',
      order: 1,
      view: async () => (await import('./settings/BackupButtons')).BackupButtons,
    },
    {
      id: 'services',
      place: 'settings:diagnostics',
      order: 1,
      view: async () => (await import('../core/services/ServicesPanel')).ServicesPanel,
    },
  ],
};
