/*
 * Holds the wording of the model timeline and the names of the sky's conditions, each as a pair of
 * English and French. Components pass an entry to the function from `useText`, which returns the
 * text to show. Words in double braces are placeholders that the caller fills by the same name, as
 * the model picker does with `name` for its handles. The keys of `skies` are the same words that
 * `skyOf` returns, so a change to one set needs the same change in the other.
 */
import { defineTexts } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';

/**
 * The names of wind, waves and currents are shared with other weather displays through
 * `weatherNames`; a change of wording there shows here too.
 */
export const timeline = defineTexts({
  buttonLabel: ['Model timeline', 'Prévisions multi-modèles'],
  open: ['Multi-model forecast timeline', 'Frise des prévisions multi-modèles'],
  wind: weatherNames.wind,
  waves: weatherNames.waves,
  currents: weatherNames.currents,
  clearPoint: ['Back to the boat or the route', 'Retour à la position bateau/route'],
  modelSettings: ['Model settings', 'Choix des modèles'],
  order: ['Models · drag to order', 'Modèles · glisser pour ordonner'],
  move: ['Move {{name}}', 'Déplacer {{name}}'],
  noPosition: [
    'No position selected — click on the map to place a point',
    'Aucune position — cliquez sur la carte pour placer un point',
  ],
  point: [
    'Place of the forecast timeline. Drag it, or Alt-click elsewhere.',
    'Point de la frise de prévisions. Glissez-le, ou Alt-clic ailleurs.',
  ],
  boat: ['Your boat', 'Votre bateau'],
  dragPlace: ['Drag its mark for another place', 'Glissez son repère pour un autre point'],
  otherPlace: ['Alt-click the chart for another place', 'Alt-clic sur la carte pour un autre point'],
  loading: ['Loading forecasts…', 'Chargement des prévisions…'],
  failed: ['The forecasts could not be loaded', 'Les prévisions n’ont pas pu être chargées'],
  noData: [
    'No forecast data available for this metric at this location',
    'Pas de prévision de ce type à cet endroit',
  ],
  noModels: ['No model is chosen.', 'Aucun modèle n’est choisi.'],
  old: ['{{age}} old', 'Date de {{age}}'],
  unit: ['kts, below it the gusts', 'kts, les rafales en dessous'],
  waveUnit: ['m, below it the period', 'm, la période en dessous'],
});

/** Names of the sky's conditions. */
export const skies = defineTexts({
  clear: ['Clear', 'Dégagé'],
  fair: ['Mostly clear', 'Peu nuageux'],
  cloudy: ['Partly cloudy', 'Nuageux'],
  overcast: ['Overcast', 'Couvert'],
  fog: ['Fog', 'Brouillard'],
  drizzle: ['Drizzle', 'Bruine'],
  rain: ['Rain', 'Pluie'],
  snow: ['Snow', 'Neige'],
  thunder: ['Thunderstorm', 'Orage'],
});
