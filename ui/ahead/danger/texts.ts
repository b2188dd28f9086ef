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
  fetchError: ['No forecast received for this route', 'Aucune prévision reçue pour cette route'],
  noAlertsDetail: [
    'Nothing reaches your limits. Looked at: {{looked}} of {{all}} NM, until {{time}}.',
    'Rien n’atteint vos limites. Examiné : {{looked}} NM sur {{all}}, jusqu’au {{time}}.',
  ],
  tooEarly: [
    'No forecast reaches your departure yet: the weather of this passage is unknown.',
    'Aucune prévision n’atteint encore votre départ : la météo de cette traversée est inconnue.',
  ],
  thereThen: ['You will be there then', 'Vous y serez à ce moment'],
  elsewhereThen: [
    'Bad weather there, but not while you sail there',
    'Mauvais temps à cet endroit, mais pas quand vous y naviguez',
  ],
  youMeet: ['You meet: {{reasons}}, {{at}}', 'Vous rencontrez : {{reasons}}, {{at}}'],
  notJudged: ['Not checked:', 'Non examiné :'],
  notJudgedAt: ['{{place}}: {{days}}', '{{place}} : {{days}}'],
  thresholds: ['Limits', 'Limites'],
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
    'Checks the weather ahead of the boat every {{minutes}} min.',
    'Contrôle la météo à venir depuis la position du bateau, toutes les {{minutes}} min.',
  ],
  fromDeparture: [
    'Checks the weather on the way from the planned departure, every {{minutes}} min.',
    'Contrôle la météo de la route à partir du départ prévu, toutes les {{minutes}} min.',
  ],
  fromHere: [
    'Checks the weather where the boat is, every {{minutes}} min.',
    'Contrôle la météo là où se trouve le bateau, toutes les {{minutes}} min.',
  ],
  silent: [
    'Notifications are not allowed here: a danger shows in this window only.',
    'Les notifications ne sont pas autorisées ici : un danger ne s’affiche que dans cette fenêtre.',
  ],
  checking: ['Weather watch: checking the route…', 'Veille météo : contrôle de la route…'],
  notSeen: [
    'Weather watch: no up-to-date forecast for {{days}}. Don’t assume that it is safe there.',
    'Veille météo : pas de prévision à jour pour {{days}}. Rien ne dit que ce soit sans danger.',
  ],
  noRoute: [
    'Weather watch: no active route with two waypoints',
    'Veille météo : aucune route active de deux waypoints',
  ],
  inShort: ['{{time}}: {{what}}', '{{time}} : {{what}}'],
  cycloneNear: ['Cyclone {{name}} is forecast {{nm}} NM away', 'Le cyclone {{name}} est prévu à {{nm}} NM'],
  notSeenInShort: [
    'Weather watch: forecast incomplete or old',
    'Veille météo : prévision incomplète ou ancienne',
  ],
  tooEarlyInShort: ['Weather of your passage not known yet', 'Météo de la traversée pas encore connue'],
});
