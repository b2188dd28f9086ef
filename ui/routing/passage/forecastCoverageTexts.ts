import { defineTexts } from '../../core/i18n/texts';

/** Texts on how much of a passage the forecast covers. */
export const forecastCoverage = defineTexts({
  noData: ['No weather data along route', 'Aucune donnée météo le long de la route'],
  knownAllTheWay: ['Wind and sea are known all the way.', 'Vent et mer connus sur toute la route.'],
  noWind: ['No wind known on the way.', 'Vent inconnu sur toute la route.'],
  noSea: ['No sea known on the way.', 'Mer inconnue sur toute la route.'],
  windUnknown: [
    'Wind unknown for {{hours}}, from {{from}}.',
    'Vent inconnu pendant {{hours}}, à partir du {{from}}.',
  ],
  seaUnknown: [
    'Sea unknown for {{hours}}, from {{from}}.',
    'Mer inconnue pendant {{hours}}, à partir du {{from}}.',
  ],
  tooEarly: ['Forecasts reach {{days}} days ahead.', 'Les prévisions vont jusqu’à {{days}} jours.'],
  fetchFailed: [
    'The forecast could not be fetched. Brivanta will try again automatically.',
    'Les prévisions n’ont pas pu être chargées. Brivanta réessaiera automatiquement.',
  ],
});
