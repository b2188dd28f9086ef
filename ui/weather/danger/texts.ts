import { defineTexts } from '../../core/i18n/texts';

export const weather = defineTexts({
  realTimeAlerts: ['Weather alerts along the route', 'Alertes météo sur la route'],
  alertsDanger: {
    one: ['{{count}} danger', '{{count}} danger'],
    other: ['{{count}} dangers', '{{count}} dangers'],
  },
  alertsWarning: {
    one: ['{{count}} warning', '{{count}} avertissement'],
    other: ['{{count}} warnings', '{{count}} avertissements'],
  },
  alertsClear: ['All clear (7 days)', 'RAS (7 jours)'],
  clearAt: ['Clear at {{time}}', 'RAS le {{time}}'],
  partlyUnknown: ['Partly unknown', 'En partie inconnu'],
  unknown: ['Unknown', 'Inconnu'],
  fetchingForecasts: ['Fetching the forecasts along the route…', 'Chargement des prévisions sur la route…'],
  fetchError: ['No forecast came for this route', 'Aucune prévision reçue pour cette route'],
  noAlertsDetail: [
    'Nothing reaches your limits on any of the next 7 days, at any point of the route.',
    'Rien n’atteint vos seuils, sur aucun des 7 prochains jours, en aucun point de la route.',
  ],
  noAlertsAt: [
    'Nothing reaches your limits at {{time}}, the moment of your forecast file that the chart shows.',
    'Rien n’atteint vos seuils le {{time}}, le moment de votre fichier que montre la carte.',
  ],
  judged: [
    'Judged: {{judged}} of {{all}} points and days. Nothing else is known to be safe.',
    'Examinés : {{judged}} sur {{all}} points et jours. Le reste n’est pas connu comme sûr.',
  ],
  notJudged: ['Not judged:', 'Non examiné :'],
  notJudgedAt: ['{{place}}: {{days}}', '{{place}} : {{days}}'],
  allDays: ['all days', 'tous les jours'],
  thresholds: ['Thresholds', 'Seuils'],
  refreshAlerts: ['Refresh alerts', 'Actualiser les alertes'],
  gust: ['Gust', 'Rafales'],
  showOnChart: ['Show on the chart', 'Montrer sur la carte'],
  wind: ['Wind', 'Vent'],
  gusts: ['Gusts', 'Rafales'],
  waves: ['Waves', 'Vagues'],
  swell: ['Swell', 'Houle'],
  pressure: ['Pressure', 'Pression'],
});

/** Why a day is listed. */
export const reasons = defineTexts({
  windKn: ['Wind {{value}} kts (>{{limit}})', 'Vent {{value}} kts (>{{limit}})'],
  gustKn: ['Gusts {{value}} kts', 'Rafales {{value}} kts'],
  wavesM: ['Waves {{value}}m (>{{limit}})', 'Vagues {{value}} m (>{{limit}})'],
  pressureHpa: ['Low pressure {{value}} hPa', 'Basse pression {{value}} hPa'],
  crossSeaHigh: ['Cross sea {{value}}° (high risk)', 'Mer croisée {{value}}° (risque élevé)'],
  crossSea: ['Cross sea {{value}}°', 'Mer croisée {{value}}°'],
  breaking: ['Breaking waves (steepness 1/{{value}})', 'Déferlantes (cambrure 1/{{value}})'],
});

/** The watch over the active route. */
export const watch = defineTexts({
  start: ['Start', 'Démarrer'],
  stop: ['Stop', 'Arrêter'],
  title: ['Route weather watch', 'Veille météo de la route'],
  wind: ['Wind {{value}} kts at WPT {{wpt}}', 'Vent {{value}} kts au WPT {{wpt}}'],
  windIncrease: ['Wind +{{value}} kts at WPT {{wpt}}', 'Vent +{{value}} kts au WPT {{wpt}}'],
  pressureDrop: ['Pressure -{{value}} hPa at WPT {{wpt}}', 'Pression -{{value}} hPa au WPT {{wpt}}'],
  checkedAt: ['as of {{time}} UTC', 'à {{time}} UTC'],
  checking: ['Weather watch: checking the route…', 'Veille météo : contrôle de la route…'],
  noForecast: [
    'Weather watch: no new forecast for {{places}}. Nothing is known to be safe there.',
    'Veille météo : pas de nouvelle prévision pour {{places}}. Rien n’y est connu comme sûr.',
  ],
  noRoute: [
    'Weather watch: no active route with two waypoints',
    'Veille météo : aucune route active de deux waypoints',
  ],
  notification: ['Brivanta Weather Alert', 'Alerte météo Brivanta'],
  showMore: ['more', 'de plus'],
  showLess: ['Show less', 'Voir moins'],
});
