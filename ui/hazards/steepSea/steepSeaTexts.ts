import { defineTexts } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';

export const steepSea = defineTexts({
  severe: ['Wind against current: dangerous sea', 'Vent contre courant : mer dangereuse'],
  moderate: ['Wind against current: short, steep sea', 'Vent contre courant : mer courte et creuse'],
  wind: weatherNames.wind,
  current: weatherNames.current,
  opposition: ['Opposition', 'Opposition'],
  noWind: ['not checked, wind unknown', 'non évalué, vent inconnu'],
  noCurrent: ['not checked, current unknown', 'non évalué, courant inconnu'],
  racesOnly: ['only tidal races checked, current unknown', 'évalué dans les raz seulement, courant inconnu'],
  partly: ['checked in part, wind unknown elsewhere', 'évalué en partie, vent inconnu ailleurs'],
  noRaces: ['not all tidal races checked, tide unknown', 'raz pas tous évalués, marée inconnue'],
});
