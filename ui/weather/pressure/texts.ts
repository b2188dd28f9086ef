/*
 * Holds the labels and tooltips for the isobar layer and the synoptic chart, for components to
 * look up by key.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * Each entry is a pair, English first and French second, so the order within a pair matters.
 */
export const pressure = defineTexts({
  analysis: ['Synoptic Analysis', 'Analyse synoptique'],
  isobars: ['Isobars', 'Isobares'],
  isobarsTooltip: [
    'Pressure isobar lines, H/L centers and atmospheric fronts (Open-Meteo)',
    'Isobares, centres de pression (H/L) et fronts (Open-Meteo)',
  ],
  synoptic: ['Synoptic Isobars', 'Isobares synoptiques'],
  synopticTooltip: [
    'Full-map pressure isobars with H/L centres and fronts (zoom 3-10)',
    'Isobares de toute la carte, avec centres de pression et fronts (zoom 3-10)',
  ],
  synopticZooms: ['shown at zoom 3 to 10', 'affichées du zoom 3 au zoom 10'],
});
