/*
 * Describes the charts feature as one plain object: its map layers, its panels, its settings and
 * the work to begin in a session. The components listed here are given as functions that import
 * their module when called, so reading this object loads none of their code. A layer and its
 * legend are tied together by the switch key: both name the same string, such as `showSeaMarks`.
 * The object layers and legends are spread in from their own module and follow the same form.
 */
import { Leaf, Map as MapIcon, ScrollText, Ship, SquareDashed } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { useOverlays } from '../core/session/overlays';
import { objectLayers, objectLegends } from './objects/objectLayers';
import { amp } from './protected/texts';
import { ping } from './regulations/texts';
import {
  isRegulationDataAvailable,
  useIsRegulationDataAvailable,
  useRegulationZones,
} from './regulations/useRegulationZones';
import { settings } from './settings';
import { seamark } from './texts';

/** The sailor's chart library, electronic charts with their objects, OpenSeaMap's seamarks, and protected and regulated areas. */
export const feature: Feature = {
  layers: [
    { id: 'libraryCharts', order: 0.5, view: async () => (await import('./LibraryCharts')).LibraryCharts },
    {
      id: 'encCharts',
      order: 0.55,
      switch: {
        key: 'showENC',
        category: 'navigation',
        order: 2,
        icon: MapIcon,
        colour: '#38bdf8',
        label: ['ENC Charts', 'Cartes ENC'],
        tooltip: [
          'S-57 Electronic Navigational Charts — vector rendering with S-52 symbology',
          'Cartes électroniques de navigation S-57 — rendu vectoriel en symbologie S-52',
        ],
        hint: ['Vector tiles', 'Tuiles vectorielles'],
        // A separate import from the one in `view`, so the details and the chart layer can each be
        // requested without the other.
        details: async () => (await import('./enc/EncDetails')).EncDetails,
      },
      // The two `order` values of a layer are independent. By layer order, ENC charts (0.55) come
      // between the library charts (0.5) and the seamarks (0.6). By switch order, the seamarks (1)
      // come before ENC charts (2).
      view: async () => (await import('./enc/EncCharts')).EncCharts,
    },
    {
      id: 'seamarks',
      order: 0.6,
      switch: {
        key: 'showSeaMarks',
        category: 'navigation',
        order: 1,
        icon: Ship,
        colour: '#22c55e',
        label: seamark.layer,
        tooltip: ['OpenSeaMap nautical marks', 'Marques nautiques OpenSeaMap'],
        hint: [
          'Zoom in (level 9+) to see nautical marks',
          'Zoomez (niveau 9+) pour voir les marques nautiques',
        ],
        hintBelowZoom: 9,
      },
      // The 9 in `hintBelowZoom` is also written out in both hint texts above, so the three have
      // to change together.
      view: async () => (await import('./SeamarkTiles')).SeamarkTiles,
    },
    {
      id: 'chartBounds',
      order: 60,
      switch: {
        key: 'showChartBounds',
        category: 'navigation',
        order: 5,
        icon: SquareDashed,
        colour: '#38bdf8',
        label: ['Chart Bounds', 'Zones cartes'],
        tooltip: [
          'Show coverage rectangles for imported offline charts',
          'Afficher les zones couvertes par les cartes hors-ligne importées',
        ],
      },
      view: async () => (await import('./MBTilesBoundsLayer')).MBTilesBoundsLayer,
    },
    ...objectLayers,
    {
      id: 'protectedAreas',
      order: 25,
      switch: {
        key: 'showAMP',
        category: 'navigation',
        order: 11,
        icon: Leaf,
        colour: '#22c55e',
        label: amp.layer,
        tooltip: amp.tooltip,
        hint: amp.zoomHint,
        hintBelowZoom: 7,
      },
      // The hint's words come from `amp.zoomHint` in another module, while its zoom limit, 7, is
      // set here. Changing one means checking the other.
      view: async () => (await import('./protected/ProtectedAreasLayer')).ProtectedAreasLayer,
    },
    {
      id: 'regulationZones',
      order: 26,
      switch: {
        key: 'showPingRegulation', // PING is the French service for local rules at sea
        category: 'navigation',
        order: 12,
        useOffered: useIsRegulationDataAvailable,
        icon: ScrollText,
        colour: '#f59e0b',
        label: ping.layer,
        tooltip: ping.tooltip,
        hint: ping.zoomHint,
        hintBelowZoom: 11,
      },
      // `useOffered` is given the hook itself, not its result. It has to be called during
      // rendering, under React's rules for hooks.
      view: async () => (await import('./regulations/RegulationZonesLayer')).RegulationZonesLayer,
    },
  ],
  panels: [
    ...objectLegends,
    {
      id: 'protectedAreasLegend',
      place: 'legends',
      order: 7,
      switch: 'showAMP',
      // The key has to equal the one in the `protectedAreas` layer, so that the legend goes with
      // that layer's switch.
      view: async () => (await import('./protected/AmpLegend')).AmpLegend,
    },
    {
      id: 'regulationZonesLegend',
      place: 'legends',
      order: 11,
      // A hook in place of a plain `switch` key, because this legend depends on two things: the
      // switch and the presence of regulation data.
      useShown: () => {
        // Called on a line of its own, before the `&&` below. To the right of it, the hook would
        // be skipped while the overlay is off, and React needs the same hooks in every render.
        const hasZones = useRegulationZones(isRegulationDataAvailable);
        return useOverlays((s) => s.showPingRegulation) && hasZones;
      },
      view: async () => (await import('./regulations/PingRegulationLegend')).PingRegulationLegend,
    },
    {
      id: 'seamarkLegend',
      place: 'legends',
      order: 1,
      switch: 'showSeaMarks',
      view: async () => (await import('./SeamarkLegend')).SeamarkLegend,
    },
    {
      id: 'chartLibrary',
      place: 'settings:charts',
      order: 1,
      view: async () => (await import('./MBTilesManager')).MBTilesManager,
    },
    {
      id: 'chartCatalogue',
      place: 'settings:charts',
      order: 1.5,
      // The order 1.5 puts the catalogue between the chart library (1) and the ENC conversion (2)
      // in the same settings place.
      view: async () => (await import('./catalogue/ChartCatalogue')).ChartCatalogue,
    },
    {
      id: 'encConversion',
      place: 'settings:charts',
      order: 2,
      view: async () => (await import('./enc/EncChartsTab')).EncChartsTab,
    },
  ],
  settings,
  session: [
    beginLater(async () => (await import('./openChartLibrary')).openChartLibrary),
    beginLater(async () => (await import('./enc/useEncConversion')).followEncConversions),
  ],
};
