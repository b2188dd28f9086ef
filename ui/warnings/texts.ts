/*
 * Holds the names and tooltips for the warnings and for NAVTEX.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * In each pair English comes first, then French, so swapped entries would show the wrong language.
 */
export const nav = defineTexts({
  navWarnings: ['Nav Warnings', 'Avis nav.'],
  head: ['Warnings', 'Avis'],
  navWarningsTooltip: [
    'Navigational warnings in force, on the chart and in a list',
    'Avertissements de navigation en vigueur, sur la carte et en liste',
  ],
  navtex: ['NAVTEX', 'NAVTEX'],
  navtexTooltip: [
    'Puts NAVTEX messages into plain words: pasted, received or photographed',
    'Traduit les messages NAVTEX en clair : collés, reçus ou photographiés',
  ],
});
