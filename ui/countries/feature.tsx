/*
 * Registers the country guides with the app: a map layer, tabs, panels, a view in cards, a finder,
 * a setting and a session task. It holds mostly descriptions, while the code behind them is
 * imported inside functions and so loads only when one of them is called. Tabs and panels are
 * joined by strings alone: a panel's `place` is `tab:` followed by the id of its tab.
 */
import { Compass } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { useSidebar } from '../core/session/useSidebar';
import { tabs } from './texts';
import { COUNTRIES_TAB } from './useOpenCountry';

/** Whether the sidebar shows the tab "POI", which has countries and harbours, or "Formalities". */
const useIsPoiOrClearanceOpen = () =>
  useSidebar(
    ({ isOpen, chosen }) =>
      isOpen &&
      chosen[''] === 'destinations' &&
      ['destinations/poi', 'destinations/clearance'].includes(chosen.destinations ?? ''),
  );

/** Guides to the countries: ports of entry, formalities and pre-arrival checklists. */
export const feature: Feature = {
  layers: [
    {
      id: 'portsOfEntry',
      order: 15.5, // below the harbours' own marks
      name: tabs.portsOfEntry,
      useShown: useIsPoiOrClearanceOpen,
      // Resolves to the component itself, not to a rendered element. `useShown` is false while the
      // sidebar is closed or another tab is chosen.
      view: async () => (await import('./DestinationPortsLayer')).DestinationPortsLayer,
    },
  ],
  tabs: [
    {
      id: 'destinations',
      order: 3,
      icon: Compass,
      label: tabs.destinations,
      description: tabs.destinationsDesc,
    },
    { id: 'destinations/poi', order: 2, label: tabs.poi, description: tabs.poiDesc },
    { id: COUNTRIES_TAB, order: 1, label: tabs.countries },
    { id: 'destinations/clearance', order: 4, label: tabs.clearance },
  ],
  panels: [
    {
      id: 'countries',
      place: `tab:${COUNTRIES_TAB}`,
      order: 1,
      // The constant gives both the tab's id and this place, so the two can't drift apart.
      view: async () => (await import('./countryLists')).Countries,
    },
    {
      id: 'clearance',
      place: 'tab:destinations/clearance',
      order: 1,
      // Comes from the same module as the panel above, so whichever tab opens first loads the code
      // for both. The place repeats the tab's id as plain text; change them together.
      view: async () => (await import('./countryLists')).ClearancePanel,
    },
  ],
  cardViews: [
    {
      id: 'formalities',
      order: 60,
      view: async () => (await import('./HarbourFormalities')).HarbourFormalities,
    },
  ],
  finders: [async () => (await import('./findCountries')).findCountries],
  settings: [
    {
      key: 'brivanta-windy-api-key',
      tab: 'apis',
      section: ['Windy webcams', 'Webcams Windy'],
      order: 1,
      label: ['Windy API Key', 'Clé API Windy'],
      placeholder: ['Your Windy API key', 'Votre clé API Windy'],
      help: [
        'Shows webcams near the ports of a country.',
        'Affiche les webcams proches des ports d’un pays.',
      ],
    },
  ],
  session: [beginLater(async () => (await import('./useClearances')).followChecklists)],
};
