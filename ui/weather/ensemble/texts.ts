import { defineTexts } from '../../core/i18n/texts';

export const ensemble = defineTexts({
  title: ['Ensemble Forecast', "Prévision d'ensemble"],
  intro: [
    'Many runs of one model, each begun a little differently. Where they part, the forecast is unsure.',
    "De nombreux calculs d'un même modèle, chacun parti un peu autrement. Là où ils s'écartent, la prévision est incertaine.",
  ],
  refresh: ['Refresh ensemble data', 'Rafraîchir les données ensemble'],
  waypoint: ['Waypoint', 'Waypoint'],
  model: ['Model', 'Modèle'],
  loading: ['Loading ensemble data...', 'Chargement des données ensemble...'],
  error: ['Failed to load ensemble data', 'Échec du chargement des données ensemble'],
  nothing: ['This model has no ensemble here.', "Ce modèle n'a pas d'ensemble ici."],
  fieldUnknown: ['{{field}}: not known in this ensemble', '{{field}} : non fourni par cet ensemble'],
  notCovered: [
    'The ensemble of your file does not cover this waypoint. The forecast service has these.',
    "L'ensemble de votre fichier ne couvre pas ce waypoint. Voici ceux du service de prévision.",
  ],
  source: ['{{name}} ensemble, {{count}} members', 'Ensemble {{name}}, {{count}} membres'],
  old: ['{{age}} old', 'Date de {{age}}'],
  median: ['Median', 'Médiane'],
  members: ['Members', 'Membres'],
  windSpeed: ['Wind Speed', 'Vitesse du vent'],
  windGust: ['Wind Gusts', 'Rafales'],
  spread: ['Spread', 'Dispersion'],
  minMax: ['Min–Max', 'Min–Max'],
  hover: ['Point at a curve to read an hour.', 'Survolez une courbe pour lire une heure.'],
});
