import { defineTexts } from '../core/i18n/texts';

/** Names of the tabs and map layers, loaded with the page. */
export const tabs = defineTexts({
  passages: ['Passages', 'Traversées'],
  voyages: ['Voyages', 'Grands voyages'],
  harboursAlong: ['Harbours along the way', 'Ports le long de la route'],
});
