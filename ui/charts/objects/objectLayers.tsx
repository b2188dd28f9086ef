import { Building2, Scale, ShipWheel, TowerControl } from 'lucide-react';
import type { ChartLayer, Panel } from '../../core/feature';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useOverlays } from '../../core/session/overlays';
import { CELLS } from '../activeCharts';
import { showsObjects } from '../charted/showsObjects';
import { chartScale } from '../charted/texts';
import { useShownEncCharts } from '../enc/useShownEncCharts';
import { useActiveMbtilesCharts } from '../useActiveMbtilesCharts';
import { known, layers } from './texts';

/** Only the desktop program converts cells. */
const useOffered = () => desktopBridge()?.enc !== undefined;

const useShowsCharts = () => {
  const hasChartOnMap = useActiveMbtilesCharts((s) =>
    s.activeEntries.some(({ id, visible }) => visible && id !== CELLS),
  );
  return useOverlays(showsObjects) || hasChartOnMap;
};

/** On the charts themselves, and with the layer of their regulated areas. */
function useTellsRules() {
  const hasCharts = useShownEncCharts().length > 0;
  return useOverlays((s) => s.showRegulation || (s.showENC && hasCharts));
}

/** What the sailor's own chart cells tell, each subject as a layer of its own. */
export const objectLayers: readonly ChartLayer[] = [
  {
    id: 'unknownWaters',
    order: 17.9,
    name: known.name,
    useShown: useShowsCharts,
    view: async () => (await import('../charted/UnknownWaters')).UnknownWaters,
  },
  {
    id: 'chartScale',
    order: 17.91,
    name: chartScale.name,
    useShown: useShowsCharts,
    view: async () => (await import('../charted/ChartScale')).ChartScale,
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
  {
    id: 'wrecks',
    order: 20,
    switch: {
      key: 'showWrecks',
      category: 'navigation',
      order: 8,
      useOffered,
      icon: ShipWheel,
      colour: '#ef4444',
      label: layers.wrecks,
      tooltip: layers.wrecksTooltip,
      hint: layers.zoom11,
    },
    view: async () => (await import('./WrecksLayer')).WrecksLayer,
  },
  {
    id: 'regulatedAreas',
    order: 22,
    switch: {
      key: 'showRegulation',
      category: 'navigation',
      order: 9,
      useOffered,
      icon: Scale,
      colour: '#a78bfa',
      label: layers.regulation,
      tooltip: layers.regulationTooltip,
      hint: layers.zoom10,
    },
    view: async () => (await import('./RegulatedAreasLayer')).RegulatedAreasLayer,
  },
  {
    id: 'rulesHere',
    order: 22.1,
    useShown: useTellsRules,
    view: async () => (await import('./RulesHere')).RulesHere,
  },
  {
    id: 'portFeatures',
    order: 23,
    switch: {
      key: 'showPorts',
      category: 'navigation',
      order: 10,
      useOffered,
      icon: Building2,
      colour: '#3b82f6',
      label: layers.ports,
      tooltip: layers.portsTooltip,
      hint: layers.zoom11,
    },
    view: async () => (await import('./PortFeaturesLayer')).PortFeaturesLayer,
  },
];

export const objectLegends: readonly Panel[] = [
  {
    id: 'regulationLegend',
    place: 'legends',
    order: 8,
    switch: 'showRegulation',
    view: async () => (await import('./RegulationLegend')).RegulationLegend,
  },
  {
    id: 'portsLegend',
    place: 'legends',
    order: 9,
    switch: 'showPorts',
    view: async () => (await import('./PortsLegend')).PortsLegend,
  },
];
