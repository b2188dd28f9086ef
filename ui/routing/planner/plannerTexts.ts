import { defineTexts } from '../../core/i18n/texts';

/** Texts of the departure planner's panel. */
export const departureTable = defineTexts({
  subtitle: [
    'Compare multiple departure dates side by side',
    'Comparer plusieurs dates de départ côte à côte',
  ],
  departures: ['Departure dates', 'Dates de départ'],
  departure: ['Departure', 'Départ'],
  autoGenerate: ['Auto-fill (12h)', 'Remplir (12 h)'],
  autoGenerateHint: [
    'Fill 6 departure slots starting from configured departure time, every 12 hours',
    'Propose 6 départs toutes les 12 heures à partir du départ configuré',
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
