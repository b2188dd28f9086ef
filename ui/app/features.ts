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

const inOrder = <T extends { order: number }>(of: (feature: Feature) => readonly T[] | undefined) =>
  features.flatMap((feature) => of(feature) ?? []).sort((a, b) => a.order - b.order);

/** Lowest first. */
export const layers = inOrder(({ layers }) => layers);
export const tabs = inOrder(({ tabs }) => tabs);
const panels = inOrder(({ panels }) => panels);
export const menuItems = inOrder(({ menu }) => menu);
export const settingsFields = features.flatMap(({ settings = [] }) => settings);
export const cardViews = inOrder(({ cardViews }) => cardViews);
export const finders = features.flatMap(({ finders = [] }) => finders);
export const sessionSteps = features.flatMap(({ session = [] }) => session);

/** Of all layers, also those that aren't offered now. */
export const switches: readonly LayerSwitch[] = [
  ...layers.flatMap((layer) => layer.switch ?? []),
  ...features.flatMap(({ switches = [] }) => switches),
];

/** What comes and goes with a switch. */
export const viewsOf = (switchKey: string) => [
  ...layers.filter((layer) => layer.switch?.key === switchKey),
  ...panels.filter((panel) => panel.switch === switchKey),
];

/** Those with a head in the chart's row. */
export const chartPanels = panels.filter((panel): panel is ChartPanel => panel.place === 'chart');
export const panelsAt = (place: Place) =>
  panels.filter((panel): panel is PlacedPanel => panel.place === place);

const hasContent = ({ id }: Tab): boolean => panelsAt(`tab:${id}`).length > 0 || tabsIn(id).length > 0;

/** The tabs that stand in another one, or in the sidebar itself: "". */
export const tabsIn = (parent: string) =>
  tabs.filter((tab) => parentOf(tab.id) === parent && hasContent(tab));

export const switchesOf = (category: LayerCategoryId) =>
  switches
    .filter((s) => s.category === category)
    .sort((a, b) => (a.order ?? Number.POSITIVE_INFINITY) - (b.order ?? Number.POSITIVE_INFINITY));
