import { create } from 'zustand';
import type { LayerSwitch, Tab } from '../../core/feature';
import { forecast } from '../../weather/texts';
import { switches, tabsIn } from '../features';
import { SETTINGS_TABS, type SettingsTab } from '../settings/settingsTabs';
import { visibleNameOf } from './visibleControls';

/** The program's tabs, layers and controls, for the language model and for labels in the manual. */

/** Switches that aren't offered now, by their key. Only up to date while the assistant is open, which checks them. */
export const useHiddenSwitches = create<Readonly<Record<string, boolean>>>()(() => ({}));

export type ListedTab = Pick<Tab, 'id' | 'label' | 'description'>;

const withTabsInside = (tab: ListedTab): ListedTab[] => [tab, ...tabsIn(tab.id).flatMap(withTabsInside)];

const settingsTabsIn = (parent: string, settingsTabs: readonly SettingsTab[]): ListedTab[] =>
  settingsTabs.flatMap(({ id, label, tabs = [] }) => [
    { id: `${parent}/${id}`, label },
    ...settingsTabsIn(`${parent}/${id}`, tabs),
  ]);

/** All tabs of the sidebar, each followed by its inner tabs, then those of the settings. */
export const allTabs = () => [
  ...tabsIn('').flatMap(withTabsInside),
  ...settingsTabsIn('config', SETTINGS_TABS),
];

export type OfferedLayer = Pick<LayerSwitch, 'key' | 'label' | 'category'>;

/** The forecast, which has a large button on the chart instead of a switch. */
export const FORECAST: OfferedLayer = { key: 'showForecast', label: forecast.title, category: 'weather' };

/** All layers that the user can switch on now. */
export const offeredLayers = (): OfferedLayer[] => {
  const hiddenSwitches = useHiddenSwitches.getState();
  return [FORECAST, ...switches].filter(({ key }) => !hiddenSwitches[key]);
};

/** A control with a `data-tour` attribute, which the assistant can highlight with a ring. */
interface Mark {
  /** Its `data-tour`. */
  id: string;
  /** Its visible name; empty for an area with several controls. */
  name: string;
}

function nameOf(marked: Element): string {
  if (marked.hasAttribute('aria-label')) return visibleNameOf(marked);
  const buttons = marked.matches('button') ? [marked] : [...marked.querySelectorAll('button')];
  const [firstButton] = buttons;
  return firstButton && buttons.length === 1 ? visibleNameOf(firstButton) : '';
}

/** All visible controls with a `data-tour`. */
export const marksOnScreen = (): Mark[] =>
  [...document.querySelectorAll<HTMLElement>('[data-tour]')]
    .filter((marked) => marked.checkVisibility())
    .map((marked) => ({ id: marked.dataset.tour ?? '', name: nameOf(marked) }));
