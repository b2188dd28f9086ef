import { create } from 'zustand';
import type { LayerSwitch, Tab } from '../../core/feature';
import { SUPPORTED_LANGUAGES } from '../../core/i18n/language';
import { lookUp, type Text } from '../../core/i18n/texts';
import { parentOf } from '../../core/session/useSidebar';
import { forecast } from '../../weather/texts';
import { switches, tabsIn } from '../features';
import { LAYER_CATEGORIES } from '../layers/layerCategories';
import { nav } from '../layers/texts';
import { SETTINGS_TABS, type SettingsTab } from '../settings/settingsTabs';
import type { DiscoveryAction } from './actionTags';
import type { Beside } from './labels';
import { nameOnIt } from './onScreen';

/** Switches that the layers panel doesn't offer now, as their own hooks tell while the assistant is open. */
export const useWithheld = create<Readonly<Record<string, boolean>>>()(() => ({}));

export type KnownTab = Pick<Tab, 'id' | 'label' | 'description'>;

const withTabsInside = (tab: KnownTab): KnownTab[] => [tab, ...tabsIn(tab.id).flatMap(withTabsInside)];

const inSettings = (parent: string, within: readonly SettingsTab[]): KnownTab[] =>
  within.flatMap(({ id, label, tabs = [] }) => [
    { id: `${parent}/${id}`, label },
    ...inSettings(`${parent}/${id}`, tabs),
  ]);

/** Each tab of the sidebar, followed by those that stand in it. */
export const allTabs = () => [...tabsIn('').flatMap(withTabsInside), ...inSettings('config', SETTINGS_TABS)];

export type OfferedLayer = Pick<LayerSwitch, 'key' | 'label' | 'category'>;

/** It has a large button in place of a switch. */
const FORECAST: OfferedLayer = { key: 'showForecast', label: forecast.title, category: 'weather' };

export const offeredLayers = (): OfferedLayer[] => {
  const withheld = useWithheld.getState();
  return [FORECAST, ...switches].filter(({ key }) => !withheld[key]);
};

interface Mark {
  id: string;
  /** What stands on it, or is read out; empty for a part with several controls. */
  name: string;
}

function nameOf(marked: Element): string {
  const buttons = marked.matches('button') ? [marked] : [...marked.querySelectorAll('button')];
  const [named] = marked.hasAttribute('aria-label') ? [marked] : buttons.length === 1 ? buttons : [];
  return named ? nameOnIt(named) : '';
}

/** The controls that are on the screen and marked with `data-tour`: a ring can be drawn round them. */
export const marksOnScreen = (): Mark[] =>
  [...document.querySelectorAll<HTMLElement>('[data-tour]')]
    .filter((marked) => marked.checkVisibility())
    .map((marked) => ({ id: marked.dataset.tour ?? '', name: nameOf(marked) }));

/** In either language: what was found before the language changed is still there. */
const isCalled = (label: Text, name: string) =>
  SUPPORTED_LANGUAGES.some(({ code }) => lookUp(label, code) === name);

const LAYERS_HEAD = 'tour-overlay-panel';
const FORECAST_BUTTON = 'tour-forecast-button';

/** Without anything named that it stands in. */
const ON_TOP = -2;
/** "Watch" after "Routes", without the "Weather" between them. */
const FAR_WITHIN = -3;
const NOT_MEANT = Number.NEGATIVE_INFINITY;

interface Meant {
  near: number;
  actions: DiscoveryAction[];
}

/**
 * What shows the thing that a label of the program names, with a ring where it is; nothing for any other label. Many things
 * have the same name. Meant is the one that stands in what was named last: "Weather" after "Routes" is a tab, after
 * "Overlays" a group of layers.
 */
export function actionsFor(name: string, { before, after }: Beside): DiscoveryAction[] {
  const nearness = (container: Text) => {
    const last = before.findLastIndex((label) => isCalled(container, label));
    return last >= 0 ? last : after.some((label) => isCalled(container, label)) ? -1 : NOT_MEANT;
  };
  const nearnessOfTab = (id: string) =>
    Math.max(...allTabs().map((tab) => (tab.id === id ? nearness(tab.label) : NOT_MEANT)));
  const tabNearness = ({ id }: KnownTab) => {
    const parent = parentOf(id);
    if (!parent) return ON_TOP;
    const isFartherOutNamed = nearnessOfTab(parentOf(parent)) > NOT_MEANT;
    return Math.max(nearnessOfTab(parent), isFartherOutNamed ? FAR_WITHIN : NOT_MEANT);
  };
  const inOverlays = nearness(nav.overlays);
  const isGroup = LAYER_CATEGORIES.some(({ title }) => isCalled(title, name)) && !before.includes(name);
  const layer = offeredLayers().find(({ label }) => isCalled(label, name));
  const meant: Meant[] = allTabs()
    .filter(({ label }) => isCalled(label, name))
    .map((tab) => ({
      near: tabNearness(tab),
      actions: [
        { type: 'TAB', param: tab.id },
        { type: 'HIGHLIGHT', param: `tour-tab-${tab.id}` },
      ],
    }));
  if (isGroup) meant.unshift({ near: inOverlays, actions: [] });
  if (layer) {
    const isForecast = layer === FORECAST;
    const ring = isForecast ? FORECAST_BUTTON : LAYERS_HEAD;
    meant.push({
      near: isForecast ? ON_TOP : inOverlays,
      actions: [
        { type: 'OVERLAY', param: layer.key },
        { type: 'HIGHLIGHT', param: ring },
      ],
    });
  }
  const nearest = Math.max(NOT_MEANT, ...meant.map(({ near }) => near));
  return meant.find(({ near }) => near === nearest && near > NOT_MEANT)?.actions ?? [];
}
