import { defineTexts } from '../../core/i18n/texts';

/** The list of weather alerts along the route. */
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
  alertsClear: ['Clear to {{time}}', 'RAS jusqu’au {{time}}'],
  partlyUnknown: ['Partly unknown', 'En partie inconnu'],
  unknown: ['Unknown', 'Inconnu'],
  fetchingForecasts: ['Fetching the forecasts along the route…', 'Chargement des prévisions sur la route…'],
  fetchError: ['No forecast came for this route', 'Aucune prévision reçue pour cette route'],
  noAlertsDetail: [
    'Nothing reaches your limits. Looked at: {{looked}} of {{all}} NM, until {{time}}.',
    'Rien n’atteint vos seuils. Examiné : {{looked}} NM sur {{all}}, jusqu’au {{time}}.',
  ],
  tooEarly: [
    'No forecast reaches your departure yet: nothing of this passage can be judged.',
    'Aucune prévision n’atteint encore votre départ : rien de cette traversée ne peut être examiné.',
  ],
  thereThen: ['You are there then', 'Vous y serez à ce moment'],
  elsewhereThen: ['It blows there while you are elsewhere', 'Le mauvais temps y sera, vous serez ailleurs'],
  youMeet: ['You meet: {{reasons}}, {{at}}', 'Vous rencontrez : {{reasons}}, {{at}}'],
  notJudged: ['Not judged:', 'Non examiné :'],
  notJudgedAt: ['{{place}}: {{days}}', '{{place}} : {{days}}'],
  noGusts: [
    'Your forecast file has no gusts: your limit for them was not judged.',
    'Votre fichier n’a pas de rafales : votre seuil pour elles n’a pas été examiné.',
  ],
  thresholds: ['Thresholds', 'Seuils'],
  refreshAlerts: ['Refresh alerts', 'Actualiser les alertes'],
  gust: ['Gust', 'Rafales'],
  showOnChart: ['Show on the chart', 'Montrer sur la carte'],
});

/** The route watch: its button, its findings and its state. */
export const watch = defineTexts({
  start: ['Start', 'Démarrer'],
  stop: ['Stop', 'Arrêter'],
  title: ['Route weather watch', 'Veille météo de la route'],
  meets: ['{{place}}, {{at}}: {{reasons}}', '{{place}}, {{at}} : {{reasons}}'],
  announced: ['{{message}}, {{at}}', '{{message}}, {{at}}'],
  windIncrease: [
    'Wind +{{value}} kts in the new forecast: {{now}} kts',
    'Vent +{{value}} kts dans la nouvelle prévision : {{now}} kts',
  ],
  pressureDrop: [
    'Pressure -{{value}} hPa in the new forecast: {{now}} hPa',
    'Pression -{{value}} hPa dans la nouvelle prévision : {{now}} hPa',
  ],
  fromBoat: [
    'Every {{minutes}} min it looks at what you will meet from where the boat is.',
    'Toutes les {{minutes}} min, elle contrôle ce que vous rencontrerez depuis la position du bateau.',
  ],
  fromDeparture: [
    'Every {{minutes}} min it looks at what you will meet from the planned departure on.',
    'Toutes les {{minutes}} min, elle contrôle ce que vous rencontrerez à partir du départ prévu.',
  ],
  silent: [
    'Notifications are not allowed here: a danger shows in this window only.',
    'Les notifications ne sont pas autorisées ici : un danger ne s’affiche que dans cette fenêtre.',
  ],
  checking: ['Weather watch: checking the route…', 'Veille météo : contrôle de la route…'],
  notSeen: [
    'Weather watch: no forecast of today for {{days}}. Nothing is known to be safe there.',
    'Veille météo : pas de prévision du jour pour {{days}}. Rien n’y est connu comme sûr.',
  ],
  noRoute: [
    'Weather watch: no active route with two waypoints',
    'Veille météo : aucune route active de deux waypoints',
  ],
  inShort: ['{{time}}: {{what}}', '{{time}} : {{what}}'],
  notSeenInShort: ['Weather watch lacks a forecast of today', 'Veille météo sans prévision du jour'],
  tooEarlyInShort: ['Weather of your passage not known yet', 'Météo de la traversée pas encore connue'],
});
