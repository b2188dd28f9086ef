/*
 * Names the fishing layer and the species atlas tab, each text in English, then French.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * The tooltip lists the five weighted factors; fronts and heatwaves change a score too, as terms
 * added to their mean.
 */
export const fishingLayer = defineTexts({
  layer: ['Fishing Intelligence', 'Intelligence pêche'],
  tooltip: [
    'SST + chlorophyll + depth + season + moon → probability per species',
    'Température + chlorophylle + profondeur + saison + lune → probabilité par espèce',
  ],
  hint: ['Click anywhere at sea to query', 'Cliquez n’importe où en mer'],
});

export const atlasTab = defineTexts({
  tab: ['Species atlas', 'Atlas des espèces'],
  tabDesc: ['The animals recorded around you', 'Les animaux recensés autour de vous'],
  records: ['Records of a species', 'Observations d’une espèce'],
});
