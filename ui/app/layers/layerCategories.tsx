/*
 * Builds the categories of the layers panel from a fixed table, in which a category may list
 * switches of its own, and from the switches that features contribute. The two are joined once,
 * when the module loads, so the features must be known by then. The count of active switches runs
 * over this joined list unless the caller passes other categories.
 */
import {
  Ban,
  CloudSun,
  Compass,
  Fish,
  Gauge,
  Layers,
  LifeBuoy,
  type LucideIcon,
  Route,
  Waves,
} from 'lucide-react';
import type { LayerCategoryId, LayerSwitch } from '../../core/feature';
import type { Text } from '../../core/i18n/texts';
import type { OverlaySettings } from '../../core/session/overlays';
import { switchesOf } from '../features';
import { nav } from './texts';

export interface LayerCategory {
  id: LayerCategoryId;
  title: Text;
  icon: LucideIcon;
  switches: readonly LayerSwitch[];
}

/**
 * Entries leave out `category` in their own switches; the mapping below fills it in from the `id`
 * around them, so the two can't disagree. Own switches come before those of the features.
 */
const CATEGORIES: readonly (Omit<LayerCategory, 'switches'> & {
  switches?: readonly Omit<LayerSwitch, 'category'>[];
})[] = [
  {
    id: 'weather',
    title: ['Weather', 'Météo'],
    icon: CloudSun,
  },
  { id: 'ship', title: ['My vessel', 'Mon navire'], icon: Gauge },
  {
    id: 'routing',
    title: ['Routing', 'Routage'],
    icon: Route,
    switches: [
      {
        key: 'showIsochrone',
        icon: Route,
        colour: '#22d3ee',
        label: nav.isochrone,
        tooltip: nav.isochroneTooltip,
      },
      {
        key: 'showBarriers',
        icon: Ban,
        colour: '#f87171',
        label: nav.barriers,
        tooltip: nav.barriersTooltip,
        hint: nav.barriersHint,
      },
    ],
  },
  {
    id: 'navigation',
    title: ['Navigation', 'Navigation'],
    icon: Compass,
  },
  { id: 'safety', title: ['Safety', 'Sécurité'], icon: LifeBuoy },
  {
    id: 'currents',
    title: ['Currents', 'Courants'],
    icon: Waves,
  },
  { id: 'fishing', title: ['Fishing', 'Pêche'], icon: Fish },
  {
    id: 'other',
    title: ['Other', 'Divers'],
    icon: Layers,
  },
];

/** The switches that the layers panel offers, each from the day that its layer works. */
export const LAYER_CATEGORIES: readonly LayerCategory[] = CATEGORIES.map(
  ({ switches = [], ...category }) => ({
    ...category,
    switches: [...switches.map((s) => ({ ...s, category: category.id })), ...switchesOf(category.id)],
  }),
);

/** How many switches are on, of those that the panel offers. */
export function switchesOn(overlays: OverlaySettings, categories = LAYER_CATEGORIES): number {
  // Only keys that have a switch count: with `showIsochrone` on and `showBarriers` off, these two
  // add 1.
  return categories.flatMap(({ switches }) => switches).filter(({ key }) => overlays[key]).length;
}
