import { Building2, Scale, ShipWheel, TowerControl } from 'lucide-react';
import type { ChartLayer, Panel } from '../../core/feature';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useOverlays } from '../../core/session/overlays';
import { CELLS } from '../activeCharts';
import { showsObjects } from '../charted/showsObjects';
import { chartScale } from '../charted/texts';
import { useShownEncCharts } from '../enc/useShownEncCharts';
import { useActiveMbtilesCharts } from '../useActiveMbtilesCharts';
import { cellObjects, layers } from './texts';

/** Whether the program can convert ENC cells, which these layers need. Only the desktop program can. */
const useOffered = () => desktopBridge()?.enc !== undefined;

/** Whether the map shows any chart, or objects from cells. */
const useShowsCharts = () => {
  const hasChartOnMap = useActiveMbtilesCharts((s) =>
    s.activeEntries.some(({ id, visible }) => visible && id !== CELLS),
  );
  return useOverlays(showsObjects) || hasChartOnMap;
};

/**
 * Whether the popup on the water shows the rules that apply there: if the chart cells are drawn, or the layer of their
 * regulated areas.
 */
function useShowsRules() {
  const hasCharts = useShownEncCharts().length > 0;
  return useOverlays((s) => s.showRegulation || (s.showENC && hasCharts));
}

/** The layers that draw objects from the sailor's ENC cells, and the hatching of waters without a chart. */
export const objectLayers: readonly ChartLayer[] = [
  {
    id: 'unknownWaters',
    order: 17.9,
    name: cellObjects.name,
    useShown: useShowsCharts,
    view: async () => (await import('../charted/UnknownWaters')).UnknownWaters,
  },
  {
    id: 'chartScale', // a note on a chart that is enlarged too far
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
    id: 'rulesAt', // draws nothing: adds a section to the popup on the water
    order: 22.1,
    useShown: useShowsRules,
    view: async () => (await import('./RulesInPopup')).RulesInPopup,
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
