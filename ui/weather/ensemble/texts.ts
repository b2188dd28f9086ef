import { defineTexts } from '../../core/i18n/texts';

export const ensemble = defineTexts({
  title: ['Ensemble Forecast', 'Prévision d’ensemble'],
  intro: [
    'Many runs of one model, each started slightly differently. Where they diverge, the forecast is uncertain.',
    'De nombreux calculs d’un même modèle, aux conditions de départ légèrement différentes. Là où ils divergent, la prévision est incertaine.',
  ],
  refresh: ['Refresh ensemble data', 'Rafraîchir les données ensemble'],
  waypoint: ['Waypoint', 'Waypoint'],
  model: ['Model', 'Modèle'],
  loading: ['Loading ensemble data...', 'Chargement des données ensemble...'],
  error: ['Failed to load ensemble data', 'Échec du chargement des données ensemble'],
  nothing: ['This model has no ensemble here.', 'Ce modèle n’a pas d’ensemble ici.'],
  fieldUnknown: ['{{field}}: not known in this ensemble', '{{field}} : non fourni par cet ensemble'],
  notCovered: [
    "The ensemble in your file does not cover this waypoint. Shown instead: the forecast service's.",
    'L’ensemble de votre fichier ne couvre pas ce waypoint. Voici celui du service de prévision.',
  ],
  source: ['{{name}} ensemble, {{count}} members', 'Ensemble {{name}}, {{count}} membres'],
  old: ['{{age}} old', 'Date de {{age}}'],
  median: ['Median', 'Médiane'],
  members: ['Members', 'Membres'],
  windSpeed: ['Wind Speed', 'Vitesse du vent'],
  windGust: ['Wind Gusts', 'Rafales'],
  spread: ['Spread', 'Dispersion'],
  minMax: ['Min–Max', 'Min–Max'],
  hover: ['Point at a curve to read its values.', 'Survolez une courbe pour lire ses valeurs.'],
});
