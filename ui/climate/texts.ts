import { defineTexts } from '../core/i18n/texts';

export const indicesLayer = defineTexts({
  layer: ['Climate indices', 'Indices climatiques'],
  tooltip: [
    'El Niño and the North Atlantic Oscillation (NOAA, monthly)',
    'El Niño et l’oscillation nord-atlantique (NOAA, chaque mois)',
  ],
});
