import { defineTexts } from '../../core/i18n/texts';

/** Messages of the departure planner, which are needed before its panel is loaded. */
export const departurePlanner = defineTexts({
  cleared: ['Departure plan cleared', 'Plan de départ effacé'],
  tooFew: [
    'Fewer than two different departures are still ahead. Choose later ones to compare.',
    'Moins de deux départs différents restent à venir. Choisissez-en de plus tardifs à comparer.',
  ],
});
