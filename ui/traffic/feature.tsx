import { Ship } from 'lucide-react';
import type { Feature } from '../core/feature';
import { hearVesselNews } from '../onboard/signalk/vesselNews';
import { hearSignalKShip } from './ais/signalKShips';
import { keepAisVessels } from './ais/useAisVessels';
import { ais } from './texts';

/** The ships around the boat. */
export const feature: Feature = {
  layers: [
    {
      id: 'ais',
      order: 33,
      switch: {
        key: 'showAIS',
        category: 'ship',
        order: 2,
        icon: Ship,
        colour: '#60a5fa',
        label: ais.layer,
        tooltip: ais.layerTooltip,
      },
      view: async () => (await import('./ais/AisLayer')).AisLayer,
    },
  ],
  session: [keepAisVessels, () => hearVesselNews(hearSignalKShip)],
};
