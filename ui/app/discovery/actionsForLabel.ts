import { SUPPORTED_LANGUAGES } from '../../core/i18n/language';
import { lookUp, type Text } from '../../core/i18n/texts';
import { parentOf } from '../../core/session/useSidebar';
import { LAYER_CATEGORIES } from '../layers/layerCategories';
import { nav } from '../layers/texts';
import type { DiscoveryAction } from './actionTags';
import { allTabs, FORECAST, offeredLayers } from './appFeatures';
import type { LabelContext } from './labels';

const LAYERS_HEAD = 'tour-overlay-panel';
const FORECAST_BUTTON = 'tour-forecast-button';

/** Something in the program that a label in the manual may stand for: a tab, a layer or a category of layers. */
interface Candidate {
  /** Rates how near to the label the manual mentions the candidate's container, such as its parent tab. Higher is nearer. */
  closeness: number;
  actions: DiscoveryAction[];
}

/** The closeness of a tab of the sidebar, which has no container. */
const TOP_LEVEL = -2;
/**
 * The closeness of an inner tab if only its grandparent is named: "Watch" after "Routes", without "Weather" between.
 */
const GRANDPARENT_NAMED = -3;
const NOT_NAMED = Number.NEGATIVE_INFINITY;

/**
 * Whether a label has that name in either language. The assistant's replies keep their language when the program's
 * language changes.
 */
const isCalled = (label: Text, name: string) =>
  SUPPORTED_LANGUAGES.some(({ code }) => lookUp(label, code) === name);

/**
 * Returns the closeness of a container: the index of its last mention among the labels before, -1 if it is only mentioned after
 * the label in the same line, or `NOT_NAMED`.
 */
function closenessOf(container: Text, { before, after }: LabelContext): number {
  const lastIndex = before.findLastIndex((label) => isCalled(container, label));
  if (lastIndex >= 0) return lastIndex;
  return after.some((label) => isCalled(container, label)) ? -1 : NOT_NAMED;
}

function closenessOfTab(id: string, context: LabelContext): number {
  const tab = allTabs().find((candidate) => candidate.id === id);
  return tab ? closenessOf(tab.label, context) : NOT_NAMED;
}

function closenessOfParent(parent: string, context: LabelContext): number {
  const isGrandparentNamed = closenessOfTab(parentOf(parent), context) > NOT_NAMED;
  return Math.max(closenessOfTab(parent, context), isGrandparentNamed ? GRANDPARENT_NAMED : NOT_NAMED);
}

const tabCandidates = (name: string, context: LabelContext): Candidate[] =>
  allTabs()
    .filter(({ label }) => isCalled(label, name))
    .map(({ id }) => ({
      closeness: parentOf(id) ? closenessOfParent(parentOf(id), context) : TOP_LEVEL,
      actions: [
        { type: 'TAB', param: id },
        { type: 'HIGHLIGHT', param: `tour-tab-${id}` },
      ],
    }));

/**
 * A category of layers has no actions: the assistant can't select it. It is a candidate only so that the label isn't taken for
 * that of a tab.
 */
function categoryCandidates(name: string, context: LabelContext): Candidate[] {
  const isCategory = LAYER_CATEGORIES.some(({ title }) => isCalled(title, name));
  // If the label appears a second time, it means the layer of that name in the category.
  if (!isCategory || context.before.includes(name)) return [];
  return [{ closeness: closenessOf(nav.overlays, context), actions: [] }];
}

function layerCandidates(name: string, context: LabelContext): Candidate[] {
  const layer = offeredLayers().find(({ label }) => isCalled(label, name));
  if (!layer) return [];
  const isForecast = layer === FORECAST;
  return [
    {
      closeness: isForecast ? TOP_LEVEL : closenessOf(nav.overlays, context),
      actions: [
        { type: 'OVERLAY', param: layer.key },
        { type: 'HIGHLIGHT', param: isForecast ? FORECAST_BUTTON : LAYERS_HEAD },
      ],
    },
  ];
}

/**
 * Returns the actions that show what a label in the manual stands for; none if the program can't show it. Many things
 * have the same label. The one whose container was named last is meant: "Weather" after "Routes" is a tab, after
 * "Overlays" a category of layers.
 */
export function actionsFor(name: string, context: LabelContext): DiscoveryAction[] {
  const candidates = [
    ...categoryCandidates(name, context),
    ...tabCandidates(name, context),
    ...layerCandidates(name, context),
  ];
  const closest = Math.max(NOT_NAMED, ...candidates.map(({ closeness }) => closeness));
  if (closest === NOT_NAMED) return [];
  return candidates.find(({ closeness }) => closeness === closest)?.actions ?? [];
}
