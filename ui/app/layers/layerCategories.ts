/*
 * Groups the layer switches under the headings of the layers panel and counts those that are on.
 * The switches come from the features: `switchesOf` is asked once per category while this module
 * loads, so features must be known before it is imported.
 */
import {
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

interface Category {
  id: LayerCategoryId;
  title: Text;
  icon: LucideIcon;
}

export interface LayerCategory extends Category {
  switches: readonly LayerSwitch[];
}

/**
 * The order here is the order of `LAYER_CATEGORIES`, since `map` keeps it.
 */
const CATEGORIES: readonly Category[] = [
  { id: 'weather', title: ['Weather', 'Météo'], icon: CloudSun },
  { id: 'ship', title: ['My vessel', 'Mon navire'], icon: Gauge },
  { id: 'routing', title: ['Routing', 'Routage'], icon: Route },
  { id: 'navigation', title: ['Navigation', 'Navigation'], icon: Compass },
  { id: 'safety', title: ['Safety', 'Sécurité'], icon: LifeBuoy },
  { id: 'currents', title: ['Currents', 'Courants'], icon: Waves },
  { id: 'fishing', title: ['Fishing', 'Pêche'], icon: Fish },
  { id: 'other', title: ['Other', 'Divers'], icon: Layers },
];

/** The categories of the layers panel with their switches. */
export const LAYER_CATEGORIES: readonly LayerCategory[] = CATEGORIES.map((category) => ({
  ...category,
  switches: switchesOf(category.id),
}));

/** Number of switches that are on, in these categories. */
export function switchesOn(overlays: OverlaySettings, categories = LAYER_CATEGORIES): number {
  // Goes by the offered switches, not by the keys of `overlays`, so a setting without a switch
  // isn't counted. Two on in one category and one in another give 3.
  return categories.flatMap(({ switches }) => switches).filter(({ key }) => overlays[key]).length;
}
