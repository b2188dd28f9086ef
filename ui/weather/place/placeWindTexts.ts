/*
 * Holds the words of the wind table in English and French; zone, speed and from are placeholders
 * that the table fills in when it shows them.
 */
import { defineTexts } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';

export const placeWind = defineTexts({
  wind: weatherNames.wind,
  units: ['kts, gusts below, {{zone}}', 'kts, rafales dessous, {{zone}}'],
  today: ['Today', 'Aujourd’hui'],
  tomorrow: ['Tomorrow', 'Demain'],
  loading: ['Fetching the wind', 'Chargement du vent'],
  failed: ['No wind forecast for this place', 'Pas de prévision de vent pour ce lieu'],
  cell: ['{{speed}} kts from {{from}}', '{{speed}} kts de {{from}}'],
});
