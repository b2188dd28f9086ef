/*
 * Holds the English and French wording of three climate layers, each group passed through
 * `defineTexts`. Every text is a pair in which the position decides the language, English first
 * and French second, so a changed sentence needs its counterpart changed too.
 */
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

/**
 * The hint has to say that the colours show a departure from the month's norm, since the tooltip
 * alone reads like absolute values.
 */
export const seasonalLayer = defineTexts({
  layer: ['Seasonal Forecast', 'Prévision saisonnière'],
  tooltip: [
    'How windy, warm and high in pressure the coming months are expected (ECMWF SEAS5)',
    'Vent, température de la mer et pression attendus pour les prochains mois (ECMWF SEAS5)',
  ],
  hint: [
    'Colours: more or less than usual for the month',
    'Couleurs : plus ou moins que d’habitude pour le mois',
  ],
});
