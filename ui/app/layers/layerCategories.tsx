import {
  CloudSun,
  Compass,
  Fish,
  Gauge,
  Layers,
  LifeBuoy,
  type LucideIcon,
  Route,
  Ship,
  SquareDashed,
  Waves,
} from 'lucide-react';
import type { LayerCategoryId, LayerSwitch } from '../../core/feature';
import type { Text } from '../../core/i18n/texts';
import type { OverlaySettings } from '../../core/session/overlays';
import { nav } from '../../core/settings/texts';
import { switchesOf } from '../features';

export interface LayerCategory {
  id: LayerCategoryId;
  title: Text;
  icon: LucideIcon;
  switches: readonly LayerSwitch[];
}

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
  },
  {
    id: 'navigation',
    title: ['Navigation', 'Navigation'],
    icon: Compass,
    switches: [
      {
        key: 'showSeaMarks',
        icon: Ship,
        colour: '#22c55e',
        label: nav.seaMarks,
        tooltip: nav.openSeaMapMarks,
        hint: nav.seaMarksZoomHint,
      },
      {
        key: 'showChartBounds',
        icon: SquareDashed,
        colour: '#38bdf8',
        label: nav.chartBounds,
        tooltip: nav.chartBoundsTooltip,
      },
    ],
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
  return categories.flatMap(({ switches }) => switches).filter(({ key }) => overlays[key]).length;
}
