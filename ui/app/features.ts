import type {
  ChartPanel,
  Feature,
  LayerCategoryId,
  LayerSwitch,
  Place,
  PlacedPanel,
  Tab,
} from '../core/feature';
import { parentOf } from '../core/session/useSidebar';
import { foundFeatures as features } from './foundFeatures';

/** What all features have registered, in one list for each kind. */

const inOrder = <T extends { order: number }>(entriesOf: (feature: Feature) => readonly T[] | undefined) =>
  features.flatMap((feature) => entriesOf(feature) ?? []).sort((a, b) => a.order - b.order);

/** The chart's layers in drawing order, the lowest first. */
export const layers = inOrder(({ layers }) => layers);
export const tabs = inOrder(({ tabs }) => tabs);
const panels = inOrder(({ panels }) => panels);
/** The entries of the menu that a right-click on the chart opens. */
export const menuItems = inOrder(({ menu }) => menu);
export const settingsFields = features.flatMap(({ settings = [] }) => settings);
export const cardViews = inOrder(({ cardViews }) => cardViews);
/** The features' searches by name, for the search field and "Go to". */
export const finders = features.flatMap(({ finders = [] }) => finders);
/** The features' background work, which `openSession` starts. */
export const sessionSteps = features.flatMap(({ session = [] }) => session);

/** All switches of the layers panel, including those that aren't offered now. */
export const switches: readonly LayerSwitch[] = [
  ...layers.flatMap((layer) => layer.switch ?? []),
  ...features.flatMap(({ switches = [] }) => switches),
];

/** The layers and panels that a switch shows. */
export const viewsOf = (switchKey: string) => [
  ...layers.filter((layer) => layer.switch?.key === switchKey),
  ...panels.filter((panel) => panel.switch === switchKey),
];

/** The panels that are opened by a button, their "head", in the row over the chart. */
export const chartPanels = panels.filter((panel): panel is ChartPanel => panel.place === 'chart');
export const panelsAt = (place: Place) =>
  panels.filter((panel): panel is PlacedPanel => panel.place === place);

/** A tab is only shown if there is a panel in it or in one of its inner tabs. */
const hasContent = ({ id }: Tab): boolean => panelsAt(`tab:${id}`).length > 0 || tabsIn(id).length > 0;

/** The tabs inside a parent tab; "" stands for the sidebar itself. */
export const tabsIn = (parent: string) =>
  tabs.filter((tab) => parentOf(tab.id) === parent && hasContent(tab));

/** The switches of a category, in the order of the layers panel. */
export const switchesOf = (category: LayerCategoryId) =>
  switches
    .filter((s) => s.category === category)
    .sort((a, b) => (a.order ?? Number.POSITIVE_INFINITY) - (b.order ?? Number.POSITIVE_INFINITY));
