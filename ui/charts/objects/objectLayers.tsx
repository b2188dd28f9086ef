import { TowerControl } from 'lucide-react';
import type { ChartLayer } from '../../core/feature';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useOverlays } from '../../core/session/overlays';
import { known, layers } from './texts';

/** Only the desktop program converts cells. */
const useOffered = () => desktopBridge()?.enc !== undefined;

/** What the sailor's own chart cells tell, each subject as a layer of its own. */
export const objectLayers: readonly ChartLayer[] = [
  {
    id: 'unknownWaters',
    order: 17.9,
    name: known.name,
    useShown: () => useOverlays((s) => s.showBuoyage),
    view: async () => (await import('./UnknownWaters')).UnknownWaters,
  },
  {
    id: 'buoyage',
    order: 18,
    switch: {
      key: 'showBuoyage',
      category: 'navigation',
      order: 7,
      useOffered,
      icon: TowerControl,
      colour: '#4ade80',
      label: layers.buoyage,
      tooltip: layers.buoyageTooltip,
      hint: layers.zoom11,
    },
    view: async () => (await import('./SeamarksLayer')).SeamarksLayer,
  },
];
