/*
 * Registers two chart layers, a sidebar tab and two panels. The fishing layer and its panel are
 * tied together by the switch key `showFishingZones`, and the atlas panel finds its tab through
 * `ATLAS_TAB`, so each pair must change together. Each `view` imports its component when called.
 */
import { Fish, FishSymbol } from 'lucide-react';
import type { Feature } from '../core/feature';
import { ATLAS_TAB, useAtlas } from './atlas/useAtlas';
import { atlasTab, fishingLayer } from './texts';

/** Fishing scores, and an atlas of the marine animals recorded in an area. */
export const feature: Feature = {
  layers: [
    {
      id: 'fishing',
      order: 46,
      switch: {
        key: 'showFishingZones',
        category: 'fishing',
        order: 1,
        icon: FishSymbol,
        colour: '#22d3ee',
        label: fishingLayer.layer,
        tooltip: fishingLayer.tooltip,
        hint: fishingLayer.hint,
      },
      view: async () => (await import('./fishing/FishingLayer')).FishingLayer,
    },
    {
      id: 'speciesRecords',
      order: 47,
      name: atlasTab.records,
      // Both are needed: the page sets `shownBox` to null while it is hidden, but the species
      // stays in the store. With one check alone, records could show without their page or without
      // a species.
      useShown: () => useAtlas((s) => s.species !== null && s.shownBox !== null),
      view: async () => (await import('./atlas/SpeciesOccurrenceOverlay')).SpeciesOccurrenceOverlay,
    },
  ],
  tabs: [{ id: ATLAS_TAB, order: 10, icon: Fish, label: atlasTab.tab, description: atlasTab.tabDesc }],
  panels: [
    {
      id: 'speciesAtlas',
      place: `tab:${ATLAS_TAB}`,
      order: 1,
      view: async () => (await import('./atlas/MarineAtlasPanel')).MarineAtlasPanel,
    },
    {
      id: 'fishing',
      place: 'chart',
      order: 31,
      icon: FishSymbol,
      label: fishingLayer.layer,
      width: 340,
      switch: 'showFishingZones',
      view: async () => (await import('./fishing/FishingZonesPanel')).FishingZonesPanel,
    },
  ],
};
