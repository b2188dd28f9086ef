import { defineTexts } from '../core/i18n/texts';

/** Of the tabs and the chart's layers, which are there from the start. */
export const tabs = defineTexts({
  passages: ['Passages', 'Traversées'],
  voyages: ['Voyages', 'Grands voyages'],
  harboursAlong: ['Harbours along the way', 'Ports le long de la route'],
});
