import type { ChartPanel, Feature, LayerCategoryId, LayerSwitch, Place, PlacedPanel } from '../core/feature';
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

const switches: readonly LayerSwitch[] = [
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
export const switchesOf = (category: LayerCategoryId) =>
  switches
    .filter((s) => s.category === category)
    .sort((a, b) => (a.order ?? Number.POSITIVE_INFINITY) - (b.order ?? Number.POSITIVE_INFINITY));
