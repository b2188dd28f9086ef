import { defineTexts } from '../../core/i18n/texts';

/** Texts of the departure planner's panel. */
export const departureTable = defineTexts({
  subtitle: [
    'Compare multiple departure dates side by side',
    'Comparer plusieurs dates de départ côte à côte',
  ],
  departures: ['Departure dates', 'Dates de départ'],
  departure: ['Departure', 'Départ'],
  autoGenerate: [
    'Auto-fill (08:00 local time at the start, 6 days)',
    'Remplir (08:00 heure locale du départ, 6 jours)',
  ],
  autoGenerateHint: [
    'Fills in a departure at 08:00 for each of the next six days, by the clock where the route begins',
    'Propose un départ à 08:00 pour chacun des six prochains jours, à l’heure du lieu où la route commence',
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
