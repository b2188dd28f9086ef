/*
 * Holds the English and French wordings for comparing weather models and wave models, each as a
 * pair with English first. The layers pick a text by its key and pass it to the translating
 * function, so a renamed key must change there too.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * The spread layer reports `selectTwo` and `notThen` as reasons for showing nothing. `onlyOne` is
 * a label here, unlike the text of the same key among the wave texts, which is a full message.
 */
export const modelComparison = defineTexts({
  tab: ['Models', 'Modèles'],
  intro: ['At the middle of the chart, at the time shown', 'Au centre de la carte, à l’heure affichée'],
  confidence: ['Confidence', 'Confiance'],
  spread: ['Spread', 'Écart'],
  mean: ['Mean', 'Moyenne'],
  divergenceWarning: ['Models disagree significantly', 'Divergence significative entre modèles'],
  selectTwo: ['Select at least 2 models to compare', 'Sélectionnez au moins 2 modèles'],
  loading: ['Loading model data...', 'Chargement des modèles...'],
  failed: ['The models could not be loaded', 'Les modèles n’ont pas pu être chargés'],
  nothing: ['None of these models covers this place.', 'Aucun de ces modèles ne couvre ce point.'],
  notThen: ['The models have no data for this time.', 'Les modèles n’ont pas de données pour cette heure.'],
  /** In place of a model's name, which the service leaves out if only one model has data. */
  onlyOne: ['One of the chosen models', 'Un des modèles choisis'],
  windSpeed: ['Wind speed', 'Vitesse du vent'],
  windTimeline: ['Wind 72h', 'Vent 72 h'],
  pressureTimeline: ['Pressure 72h', 'Pression 72 h'],
  refresh: ['Refresh', 'Rafraîchir'],
  old: ['{{age}} old', 'Date de {{age}}'],
});

/**
 * The keys `high`, `medium` and `low` must equal the values of `WaveConfidence`, because the
 * tooltip looks up the text by the confidence itself.
 */
export const waveModels = defineTexts({
  title: ['Multi-Model Comparison', 'Comparaison multi-modèles'],
  high: ['High confidence', 'Confiance élevée'],
  medium: ['Medium confidence', 'Confiance moyenne'],
  low: ['Low confidence', 'Confiance faible'],
  average: ['Avg wave', 'Houle moy.'],
  spread: ['spread', 'écart'],
  mostSpread: ['Max spread', 'Max écart'],
  most: ['max', 'max'],
  onlyOne: [
    'Fewer than two wave models cover this time here, so their confidence is unknown.',
    'Moins de deux modèles de vagues couvrent ce moment ici : la confiance est inconnue.',
  ],
});
