import { defineTexts } from '../core/i18n/texts';

export const indicesLayer = defineTexts({
  layer: ['Climate indices', 'Indices climatiques'],
  tooltip: [
    'El Niño and the North Atlantic Oscillation (NOAA, monthly)',
    'El Niño et l’oscillation nord-atlantique (NOAA, chaque mois)',
  ],
});

export const heatwaveLayer = defineTexts({
  layer: ['Marine Heatwaves', 'Vagues de chaleur marines'],
  tooltip: [
    'Where the sea is unusually warm for the season (Hobday categories I–IV, NOAA Coral Reef Watch)',
    'Où la mer est inhabituellement chaude pour la saison (catégories Hobday I–IV, NOAA Coral Reef Watch)',
  ],
  hint: [
    'Coloured patches, with a circle in the middle of each large heatwave',
    'Zones colorées, avec un cercle au centre de chaque grande vague de chaleur',
  ],
});
