import { defineTexts } from '../core/i18n/texts';
import { weatherNames } from '../core/i18n/weatherNames';

/** Names of the parts of weather that are compared with the sailor's limits. */
export const judgedParts = defineTexts({
  wind: weatherNames.wind,
  gusts: weatherNames.gusts,
  sea: weatherNames.waves,
  pressure: weatherNames.pressure,
});

/** Reasons for a warning: limits that the weather has reached, and dangerous seas. */
export const beyondLimit = defineTexts({
  windKn: ['Wind {{value}} kts (>{{limit}})', 'Vent {{value}} kts (>{{limit}})'],
  gustKn: ['Gusts {{value}} kts', 'Rafales {{value}} kts'],
  wavesM: ['Waves {{value}}m (>{{limit}})', 'Vagues {{value}} m (>{{limit}})'],
  pressureHpa: ['Low pressure {{value}} hPa', 'Basse pression {{value}} hPa'],
  crossSea: ['Cross sea {{value}}° (high risk)', 'Mer croisée {{value}}° (risque élevé)'],
  breaking: ['Breaking waves (steepness 1/{{value}})', 'Déferlantes (cambrure 1/{{value}})'],
  steep: ['Steep waves (1/{{value}})', 'Vagues cambrées (1/{{value}})'],
});

/** Introduces the reasons, by the worst severity among them. */
export const reached = defineTexts({
  danger: ['Beyond your limits: {{reasons}}', 'Au-delà de vos limites : {{reasons}}'],
  warning: ['Reaches your warning limits: {{reasons}}', 'Atteint vos limites d’alerte : {{reasons}}'],
});

/** The verdict on weather that reaches no limit, but whose gusts no source has. */
export const withoutGusts = defineTexts({
  withinLimits: ['Within your limits, gusts unknown', 'Dans vos limites, rafales inconnues'],
  notChecked: [
    'No recent forecast has gusts everywhere: your gust limit was not checked.',
    'Aucune prévision récente n’a de rafales partout : votre limite de rafales n’a pas été vérifiée.',
  ],
});
