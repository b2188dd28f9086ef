import { defineTexts } from '../../core/i18n/texts';

/** Texts of the departure planner's panel. */
export const departureTable = defineTexts({
  subtitle: [
    'Compare multiple departure dates side by side',
    'Comparer plusieurs dates de départ côte à côte',
  ],
  departures: ['Departure dates', 'Dates de départ'],
  departure: ['Departure', 'Départ'],
  autoGenerate: ['Auto-fill (08:00 local time, 6 days)', 'Remplir (08:00 heure locale, 6 jours)'],
  autoGenerateHint: [
    'Fills in a departure at 08:00 local time for each of the next six days',
    'Propose un départ à 08:00, heure locale, pour chacun des six prochains jours',
  ],
  addDeparture: ['Add departure', 'Ajouter un départ'],
  remove: ['Remove {{departure}}', 'Retirer {{departure}}'],
  maxDepartures: ['Maximum 6 departures', '6 départs au maximum'],
  minDepartures: [
    'Add at least 2 departure dates to compare',
    'Ajoutez au moins 2 dates de départ à comparer',
  ],
  enableEnsemble: ['Ensemble for distant departures', 'Ensemble pour les départs lointains'],
  days: ['days', 'jours'],
  compute: ['Compare Departures', 'Comparer les départs'],
  computing: ['Computing', 'Calcul en cours'],
  formerPlan: ['The plan below is the previous one.', 'Le plan ci-dessous est le précédent.'],
  clear: ['Clear plan', 'Effacer le plan'],
});
