/*
 * Holds the texts of the meteogram in English and French, from the menu item to the legend. The
 * names of wind and pressure are taken from `weatherNames`, so a change there also shows up here.
 */
import { defineTexts } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';

export const meteogram = defineTexts({
  menuItem: ['Meteogram here', 'Météogramme ici'],
  title: ['Meteogram', 'Météogramme'],
  loading: ['Loading forecast…', 'Chargement de la prévision…'],
  error: ['Forecast unavailable for this point.', 'Prévision indisponible pour ce point.'],
  wind: weatherNames.wind,
  gust: ['Gust', 'Rafales'],
  dir: ['Dir', 'Dir'],
  pressure: weatherNames.pressure,
  precip: ['Precip', 'Précip.'],
  hoverHint: [
    'Hover the chart to read values at any hour',
    'Survolez le graphique pour lire les valeurs à toute heure',
  ],
  zone: ['Days and hours are UTC', 'Jours et heures UTC'],
});
