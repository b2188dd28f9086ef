import { defineTexts } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';

/** Texts of the tab "Watch", its alerts and its notifications. */
export const predictive = defineTexts({
  title: ['Weather Watch', 'Veille météo'],
  none: ['No weather watch', 'Pas de veille météo'],
  isOff: [
    'Bad weather lies ahead on your route, but the watch is switched off',
    'Du mauvais temps vous attend sur la route, mais la veille est arrêtée',
  ],
  refresh: ['Refresh scan', 'Relancer le contrôle'],
  clear: ['Clear alerts', 'Ranger les alertes'],
  read: {
    one: ['{{count}} alert that you have read still holds', '{{count}} alerte déjà lue est toujours valable'],
    other: [
      '{{count}} alerts that you have read still hold',
      '{{count}} alertes déjà lues sont toujours valables',
    ],
  },
  start: ['Start', 'Démarrer'],
  stop: ['Stop', 'Arrêter'],
  typeWay: ['On the way', 'Sur la route'],
  inactive: [
    'Start weather watch for proactive alerts along your route',
    'Démarrez la veille météo pour être alerté en avance sur votre route',
  ],
  statusDanger: ['DANGER', 'DANGER'],
  statusWarning: ['WARNING', 'VIGILANCE'],
  statusClear: ['CLEAR', 'OK'],
  statusPartly: ['PARTLY UNKNOWN', 'EN PARTIE INCONNU'],
  statusUnknown: ['UNKNOWN', 'INCONNU'],
  alerts: {
    one: ['{{count}} alert', '{{count}} alerte'],
    other: ['{{count}} alerts', '{{count}} alertes'],
  },
  ago: ['{{age}} ago', 'il y a {{age}}'],
  alertsSection: ['Alerts along the whole route', 'Alertes sur toute la route'],
  listedBelow: {
    one: ['{{count}} more in the list below', '{{count}} autre dans la liste ci-dessous'],
    other: ['{{count}} more in the list below', '{{count}} autres dans la liste ci-dessous'],
  },
  allow: ['Allow notifications', 'Autoriser les notifications'],
  windowsSection: ['Windows', 'Fenêtres'],
  profileSection: ['Profile', 'Profil'],
  endsEarly: [
    'The forecast ends {{time}}, before you arrive: nothing is known of the rest of your way.',
    'La prévision finit le {{time}}, avant votre arrivée : rien n’est connu du reste de votre route.',
  ],
  more: ['+{{count}} more', '+{{count}} de plus'],

  windRise: [
    'Wind rises by {{rise}} kts within 6 h, to {{speed}} kts',
    'Le vent monte de {{rise}} kts en 6 h, à {{speed}} kts',
  ],
  pressureFall: [
    'Pressure falls by {{fall}} hPa within 6 h, to {{pressure}} hPa',
    'La pression baisse de {{fall}} hPa en 6 h, à {{pressure}} hPa',
  ],
  exposure: [
    'The wind turns by {{shift}}°: {{speed}} kts from the {{from}} where you lie',
    'Le vent tourne de {{shift}}° : {{speed}} kts de secteur {{from}} à votre mouillage',
  ],
  galeAtAnchor: [
    'Up to {{speed}} kts from the {{from}} where you lie',
    'Jusqu’à {{speed}} kts de secteur {{from}} là où vous êtes',
  ],
  weatherHere: ['Where you are: {{reasons}}', 'Là où vous êtes : {{reasons}}'],
  coneHere: [
    'You are in the forecast cone of cyclone {{name}}',
    'Vous êtes dans le cône de prévision du cyclone {{name}}',
  ],
  unknownHere: ['Weather unknown where you are ({{parts}})', 'Météo inconnue là où vous êtes ({{parts}})'],
  anomaly: ['{{title}} ({{figure}})', '{{title}} ({{figure}})'],
  divergence: [
    'The new forecast differs much from the one before: confidence {{score}}%',
    'La nouvelle prévision diffère beaucoup de la précédente : confiance {{score}} %',
  ],
  typeDegradation: ['Degradation', 'Dégradation'],
  typeAnchorage: ['Anchorage exposure', 'Exposition du mouillage'],
  typeHere: ['Your position', 'Votre position'],
  typePressure: ['Pressure anomaly', 'Anomalie de pression'],
  typeChange: ['Worse in the new forecast', 'Pire dans la nouvelle prévision'],
  typeConfidence: ['Forecast uncertainty', 'Prévision incertaine'],

  departureWindows: ['Departure windows ({{count}})', 'Fenêtres de départ ({{count}})'],
  weatherWindows: ['Weather windows ({{count}})', 'Fenêtres météo ({{count}})'],
  bestWindow: ['Best', 'Optimal'],
  windowExcellent: ['Excellent', 'Excellente'],
  windowGood: ['Good', 'Bonne'],
  windowModerate: ['Moderate', 'Moyenne'],
  windowNow: ['Now', 'Maintenant'],
  windowIn: ['In {{hours}}h', 'Dans {{hours}} h'],
  leave: ['Leave {{time}}', 'Partir {{time}}'],
  spell: [
    '{{hours}}h, avg {{wind}} kts, max {{max}} kts',
    '{{hours}} h, {{wind}} kts en moyenne, {{max}} kts au plus',
  ],
  windowDuration: ['Duration: {{hours}}h', 'Durée : {{hours}} h'],
  windowWaves: ['Waves: {{mean}}m', 'Vagues : {{mean}} m'],
  windowWavesMax: ['Waves: {{mean}}m (max {{max}}m)', 'Vagues : {{mean}} m (max {{max}} m)'],
  fromTo: ['{{from}} → {{to}}', '{{from}} → {{to}}'],
  atPlace: [
    'Hours of fair weather at {{place}}, until {{time}}. The whole way is judged for the departure beside “Leave”, not for the other hours.',
    'Heures de beau temps à {{place}}, jusqu’au {{time}}. Toute la route est jugée pour le départ indiqué après « Partir », pas pour les autres heures.',
  ],
  onTheWay: [
    'You are under way: these are the hours of fair weather ahead, until {{time}}.',
    'Vous êtes en route : voici les heures de beau temps à venir, jusqu’au {{time}}.',
  ],
  windowsUnknown: [
    'Weather windows unknown: the forecast lacks wind, gusts or sea here, or is old.',
    'Fenêtres météo inconnues : la prévision est ancienne, ou n’a pas le vent, les rafales ou la mer ici.',
  ],
  arrivesSoon: [
    'You arrive in less than six hours: there are no longer spells to look for.',
    'Vous arrivez dans moins de six heures : il n’y a plus de longue période à chercher.',
  ],
  noWindows: [
    'No six hours in a row stay within your limits for wind, gusts and sea.',
    'Aucune période de six heures ne reste dans vos limites de vent, de rafales et de mer.',
  ],
  rejectedWindows: {
    one: [
      '{{count}} fair spell isn’t listed: the advice for leaving in it is WAIT.',
      '{{count}} belle période n’est pas listée : partir alors est à éviter (ATTENTE).',
    ],
    other: [
      '{{count}} fair spells aren’t listed: the advice for leaving in them is WAIT.',
      '{{count}} belles périodes ne sont pas listées : partir alors est à éviter (ATTENTE).',
    ],
  },
  tooEarly: [
    'No forecast reaches your departure yet: weather windows are unknown.',
    'Aucune prévision n’atteint encore votre départ : les fenêtres météo sont inconnues.',
  ],

  confidence: ['Model stability', 'Stabilité des modèles'],
  trend_converging: ['Models converging', 'Les modèles convergent'],
  trend_stable: ['Models stable', 'Modèles stables'],
  trend_diverging: ['Models diverging — forecast uncertain', 'Les modèles divergent — prévision incertaine'],
  notCompared: [
    'Shown as soon as a new forecast can be compared with the previous one.',
    'Indiquée dès qu’une nouvelle prévision peut être comparée à la précédente.',
  ],
  windProfile: ['Wind profile along route', 'Profil du vent sur la route'],
  wind: weatherNames.wind,
  gusts: weatherNames.gusts,
  waves: weatherNames.waves,
  current: weatherNames.current,
  noProfile: ['The wind on your way isn’t known.', 'Le vent sur votre route n’est pas connu.'],
  generateAi: ['AI analysis', 'Analyse IA'],

  notification: ['Brivanta Weather Watch', 'Veille météo Brivanta'],
  danger: ['[DANGER] {{message}}', '[DANGER] {{message}}'],
  until: [', until {{time}}', ', jusqu’au {{time}}'],
  warn: ['[WARN] {{message}}', '[AVIS] {{message}}'],
  windowExcellentTitle: ['✨ Brivanta — Excellent Weather Window', '✨ Brivanta — Excellente fenêtre météo'],
  windowGoodTitle: ['✅ Brivanta — Good Weather Window', '✅ Brivanta — Bonne fenêtre météo'],
  windowSummary: [
    '{{when}}: {{wind}} kts {{from}}, waves <{{waves}}m for {{hours}}h',
    '{{when}} : vent {{wind}} kts {{from}}, vagues <{{waves}} m pendant {{hours}} h',
  ],
  windowDeparture: [' · leave {{time}}: {{verdict}}', ' · départ {{time}} : {{verdict}}'],
  favourableIn: [
    'Favourable window in {{hours}}h ({{time}})',
    'Fenêtre favorable dans {{hours}} h ({{time}})',
  ],
});
