import { create } from 'zustand';
import type { LayerSwitch, Tab } from '../../core/feature';
import { SUPPORTED_LANGUAGES } from '../../core/i18n/language';
import { lookUp, type Text } from '../../core/i18n/texts';
import { parentOf } from '../../core/session/useSidebar';
import { forecast } from '../../weather/texts';
import { switches, tabs, tabsIn } from '../features';
import { LAYER_CATEGORIES } from '../layers/layerCategories';
import { nav } from '../layers/texts';
import type { DiscoveryAction } from './actionTags';

/** Switches that the layers panel doesn't offer now, as their own hooks tell while the assistant is open. */
export const useWithheld = create<Readonly<Record<string, boolean>>>()(() => ({}));

const withTabsInside = (tab: Tab): Tab[] => [tab, ...tabsIn(tab.id).flatMap(withTabsInside)];

/** Each tab of the sidebar, followed by those that stand in it. */
export const allTabs = () => tabsIn('').flatMap(withTabsInside);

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

/** A head's figure follows its name. */
function firstWords(part: Element | undefined): string {
  const texts = part ? document.createTreeWalker(part, NodeFilter.SHOW_TEXT) : null;
  return texts?.nextNode()?.textContent?.trim() ?? '';
}

function nameOf(marked: Element): string {
  const buttons = marked.matches('button') ? [marked] : [...marked.querySelectorAll('button')];
  const [named] = marked.hasAttribute('aria-label') ? [marked] : buttons.length === 1 ? buttons : [];
  return named?.getAttribute('aria-label') ?? firstWords(named);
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

/**
 * What shows the thing that a label of the program names, with a ring where it is; nothing for any other label.
 * `others` are the labels that stand beside it: a tab inside another one is only meant where that one is named too, and
 * "Safety" beside "Overlays" is a category of layers.
 */
export function actionsFor(name: string, others: readonly string[]): DiscoveryAction[] {
  const isNamed = (label: Text) => others.some((other) => isCalled(label, other));
  const isParentNamed = ({ id }: Tab) => {
    const parent = tabs.find((tab) => tab.id === parentOf(id));
    return !parent || isNamed(parent.label);
  };
  const isCategory = isNamed(nav.overlays) && LAYER_CATEGORIES.some(({ title }) => isCalled(title, name));
  const tab = allTabs().find((one) => !isCategory && isCalled(one.label, name) && isParentNamed(one));
  if (tab)
    return [
      { type: 'TAB', param: tab.id },
      { type: 'HIGHLIGHT', param: `tour-tab-${tab.id}` },
    ];
  const mark = marksOnScreen().find((one) => one.name === name)?.id;
  const layer = offeredLayers().find(({ label }) => isCalled(label, name));
  const ring = mark ?? (layer && LAYERS_HEAD);
  return [
    ...(layer ? [{ type: 'OVERLAY', param: layer.key } as const] : []),
    ...(ring ? [{ type: 'HIGHLIGHT', param: ring } as const] : []),
  ];
}
