/*
 * Registers the shell's own layers, tab, panels, settings and background work in the same form as
 * other features do. `findFeatures` collects the exported `feature`, and `features.ts` then merges
 * its entries with those of the others and sorts them by `order`. The views are imported on
 * demand, while the hooks and closing functions are imported at once, so whether a panel is shown
 * can be decided without loading its view.
 */
import { Locate, MessageCircleQuestionMark, Ruler, Settings } from 'lucide-react';
import { followSilence } from '../core/alarm/alarms';
import type { Feature } from '../core/feature';
import { desktopBridge } from '../core/net/desktopBridge';
import { discovery } from './discovery/texts';
import { closeDiscovery, DISCOVERY_PANEL, moveDiscovery, useDiscovery } from './discovery/useDiscovery';
import { reportInterruptedRestore } from './settings/interruptedRestore';
import { settings } from './settings/languageModel';
import { map, tabs } from './texts';
import { closeGoTo, endMeasuring, useMeasuredLength, useTools } from './tools/useTools';
import { followUpdates, useAppUpdate } from './updates/useAppUpdate';

/** What the shell itself registers, such as the search, the chart's tools, the discovery assistant and the settings. */
export const feature: Feature = {
  // Both layers are always loaded, so that the tool takes the next click as soon as its button is pressed.
  layers: [
    {
      id: 'measuring',
      order: 90,
      view: async () => (await import('./tools/Measuring')).Measuring,
    },
    {
      id: 'picking', // draws nothing: takes the click on the chart that "Go to" asks for
      order: 91,
      // Order 91 ranks this layer above the measuring layer with its 90.
      view: async () => (await import('./tools/GoTo')).Picking,
    },
  ],
  tabs: [{ id: 'config', order: 11, icon: Settings, label: tabs.config, description: tabs.configDesc }],
  panels: [
    {
      id: 'search',
      place: 'top-bar',
      order: 0,
      view: async () => (await import('./search/SearchButton')).SearchButton,
    },
    {
      id: 'goToButton',
      place: 'chart-buttons',
      order: 4,
      // `features.ts` sorts the panels of all places together and then picks those of one place,
      // so `order` only counts among neighbours: this 4 stands before the 5 of the measure button.
      view: async () => (await import('./tools/GoTo')).GoToButton,
    },
    {
      id: 'goTo',
      place: 'chart',
      order: 2,
      icon: Locate,
      label: map.goTo,
      width: 360,
      // Layer, button and panel are separate entries from one module, so what they share has to
      // live outside them, as this flag in `useTools` does.
      useShown: () => useTools((s) => s.goToIsOpen),
      close: closeGoTo,
      view: async () => (await import('./tools/GoTo')).GoTo,
    },
    {
      id: 'measure',
      place: 'chart',
      order: 3,
      icon: Ruler,
      label: map.measure,
      width: 300,
      useShown: () => useTools((s) => s.isMeasuring),
      useFigure: useMeasuredLength,
      close: endMeasuring,
      view: async () => (await import('./tools/Measuring')).Measured,
    },
    {
      id: 'measureButton',
      place: 'chart-buttons',
      order: 5,
      view: async () => (await import('./tools/Measuring')).MeasureButton,
    },
    {
      id: DISCOVERY_PANEL,
      place: 'chart',
      order: 40,
      icon: MessageCircleQuestionMark,
      label: discovery.title,
      width: 380,
      // Stays true while the panel is folded. Whether it is unfolded is a separate question, which
      // `pressDiscovery` puts to `isPanelOpen`.
      useShown: () => useDiscovery((s) => s.isOpen),
      close: closeDiscovery,
      startsOut: { read: () => useDiscovery.getState().place, write: moveDiscovery },
      view: async () => (await import('./discovery/DiscoveryAssistantPanel')).DiscoveryAssistantPanel,
    },
    {
      id: 'settings',
      place: 'tab:config',
      order: 1,
      // A tab without a panel in it or in an inner tab is left out by `hasContent`, so this entry
      // is what keeps the tab `config` in the sidebar.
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
    {
      id: 'update',
      place: 'window-corner',
      order: 1,
      // The selector yields a boolean, so replacing one offer by another doesn't count as a change
      // here; only gaining or losing an offer does.
      useShown: () => useAppUpdate((s) => s.offer !== null),
      view: async () => (await import('./updates/UpdateNotice')).UpdateNotice,
    },
    {
      id: 'languageModel',
      place: 'window-corner',
      order: 2,
      // Subscribes to nothing: the bridge is looked up anew at each call, and without one the
      // panel isn't shown.
      useShown: () => desktopBridge() !== null,
      view: async () => (await import('../core/net/LocalAiStartupOverlay')).LocalAiStartupOverlay,
    },
    {
      id: 'assetSync',
      place: 'window-corner',
      order: 3,
      useShown: () => desktopBridge() !== null,
      view: async () => (await import('./assets/AssetSyncFailure')).AssetSyncFailure,
    },
  ],
  settings,
  session: [followUpdates, followSilence, reportInterruptedRestore],
};
