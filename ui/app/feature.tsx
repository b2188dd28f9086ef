import { Settings } from 'lucide-react';
import type { Feature } from '../core/feature';
import { tabs } from './texts';

/** What the window itself has in its sidebar. */
export const feature: Feature = {
  tabs: [{ id: 'config', order: 11, icon: Settings, label: tabs.config, description: tabs.configDesc }],
  panels: [
    {
      id: 'settings',
      place: 'tab:config',
      order: 1,
      view: async () => (await import('./SettingsTab')).SettingsTab,
    },
  ],
};
