import { defineTexts } from '../core/i18n/texts';
import { weatherNames } from '../core/i18n/weatherNames';

/** Names of the tabs, which load at the start. */
export const tabs = defineTexts({
  watch: ['Watch', 'Veille'],
  barometer: ['Barometer', 'Baromètre'],
  sea: ['Sea State', 'Mer'],
});

/** The layer "Comfort": its switch, tooltips and state. */
export const comfort = defineTexts({
  layer: ['Comfort', 'Confort'],
  layerTooltip: [
    'Sailing comfort index along active route (wave height, period, cross-sea)',
    'Indice de confort le long de la route active (hauteur, période, mer croisée)',
  ],
  noRoute: ['No active route', 'Aucune route active'],
  harboursOnly: [
    'There is no wave forecast for the harbours of this short route.',
    'Il n’y a pas de prévision des vagues pour les ports de cette courte route.',
  ],
  partly: ['known for part of the route', 'connu sur une partie de la route'],
  unknown: [
    'Wind or waves are not known along the route at this hour.',
    'Vent ou vagues ne sont pas connus sur la route à cette heure.',
  ],
  comfort: ['Comfort', 'Confort'],
  waves: weatherNames.waves,
  period: ['Period', 'Période'],
  swell: weatherNames.swell,
  wind: weatherNames.wind,
  sst: ['SST', 'SST'],
});
