import { defineTexts } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';

export const steepSea = defineTexts({
  severe: ['Severe rip risk', 'Clapot sévère'],
  moderate: ['Moderate rip', 'Clapot modéré'],
  wind: weatherNames.wind,
  current: weatherNames.current,
  opposition: ['Opposition', 'Opposition'],
  noWind: ['not judged, no wind is known', 'non évalué, vent inconnu'],
  noCurrent: ['not judged, no current is known', 'non évalué, courant inconnu'],
  racesOnly: [
    'judged in the races only, no current is known',
    'évalué dans les raz seulement, courant inconnu',
  ],
  partly: ['judged in parts only, no wind is known elsewhere', 'évalué en partie, vent inconnu ailleurs'],
  noRaces: ['not all races judged, their tide isn’t known', 'raz pas tous évalués, marée inconnue'],
});
