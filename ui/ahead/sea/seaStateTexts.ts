import { defineTexts } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';

/** The tab "Sea State". */
export const seaTexts = defineTexts({
  fetching: ['Fetching the forecast for {{name}}…', 'Chargement des prévisions pour {{name}}…'],
  fetchError: ['Failed to fetch weather data', 'Échec du chargement des données météo'],
  noData: [
    'No sea state data available for this waypoint.',
    'Aucune donnée d’état de la mer pour ce waypoint.',
  ],
  inShort: ['In short', 'En bref'],
  chart: ['Height of the waves, hour by hour', 'Hauteur des vagues, heure par heure'],
  pointAtHour: ['Point at the chart to read an hour.', 'Pointez le graphique pour lire une heure.'],
  total: ['Total sea', 'Mer totale'],
  windWaves: ['Wind waves', 'Mer du vent'],
  swell: weatherNames.swell,
  swell2: ['Swell 2', 'Houle 2'],
  youAreThere: ['You are there', 'Vous y êtes'],
  notYet: [
    'You will be there on {{day}}, which no forecast reaches yet. Shown instead: the coming days.',
    'Vous y serez le {{day}}, au-delà des prévisions actuelles. Voici les prochains jours.',
  ],
  comfort: ['Comfort', 'Confort'],
  roughestHour: ['at its roughest hour', 'à l’heure la plus dure'],
  partly: ['known for {{known}} of {{hours}} hours', 'connu {{known}} heures sur {{hours}}'],
  unknownDay: ['Sea state unknown on this day.', 'État de la mer inconnu ce jour-là.'],
  energy: ['Energy', 'Énergie'],
  waveSpeed: ['Wave speed', 'Vitesse des vagues'],
  current: weatherNames.current,
  currentTo: ['{{speed}} kts towards {{to}}', '{{speed}} kts vers {{to}}'],
  waterTemperature: ['Water', 'Eau'],
  aiTitle: ['AI Sea Analysis', 'Analyse IA de la mer'],
  onTheWay: ['On your way: {{reasons}}, {{at}}', 'Sur votre route : {{reasons}}, {{at}}'],
});

/** Risks of a day's sea. */
export const seaRisks = defineTexts({
  crossHigh: ['Dangerous cross sea {{angle}}°', 'Mer croisée dangereuse {{angle}}°'],
  crossModerate: ['Moderate cross sea {{angle}}°', 'Mer croisée modérée {{angle}}°'],
  breaking: ['Breaking wave risk (1/{{n}})', 'Risque de déferlantes (1/{{n}})'],
  high: ['{{sea}} {{height}}m', '{{sea}} {{height}} m'],
  wind: [
    '{{speed}} kts of wind: the sea can be higher than forecast',
    '{{speed}} kts de vent : la mer peut être plus forte que prévu',
  ],
  shortPeriod: ['Very short period (choppy)', 'Période très courte (clapot)'],
});

/** The sentences that sum up the coming days. */
export const seaTrend = defineTexts({
  nothing: ['No marine data available.', 'Aucune donnée marine disponible.'],
  improving: ['improving', 'en amélioration'],
  deteriorating: ['deteriorating', 'en dégradation'],
  stable: ['stable', 'stable'],
  trend: [
    'Trend {{trend}} over {{n}} days. Best day: {{day}} (comfort {{score}}/100 — {{label}}).',
    'Tendance {{trend}} sur {{n}} jours. Meilleur jour : {{day}} (confort {{score}}/100 — {{label}}).',
  ],
  oneDay: ['{{day}}: comfort {{score}}/100 — {{label}}.', '{{day}} : confort {{score}}/100 — {{label}}.'],
  risks: {
    one: ['{{count}} risk identified.', '{{count}} risque identifié.'],
    other: ['{{count}} risks identified.', '{{count}} risques identifiés.'],
  },
  noRisks: ['No major risks.', 'Aucun risque majeur.'],
  notKnown: {
    one: ['Sea data are incomplete for {{count}} day.', 'Données de mer incomplètes pour {{count}} jour.'],
    other: [
      'Sea data are incomplete for {{count}} days.',
      'Données de mer incomplètes pour {{count}} jours.',
    ],
  },
});
