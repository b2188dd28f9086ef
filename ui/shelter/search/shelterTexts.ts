import { defineTexts } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';

/** The tab "Shelter", the cards of shelters and the settings field. */
export const shelterTexts = defineTexts({
  title: ['Shelter Route', 'Route d’abri'],
  refresh: ['Refresh', 'Actualiser'],
  dismiss: ['Dismiss', 'Ignorer'],
  noRoute: [
    'Create a route to enable weather monitoring',
    'Créez une route pour activer la surveillance météo',
  ],
  noPosition: [
    'Connect instruments or enable GPS to monitor the route',
    'Connectez les instruments ou activez le GPS pour surveiller la route',
  ],
  fromDeparture: [
    'Calculated from where the passage begins, until the boat has left.',
    'Calculé depuis le début de la traversée, tant que le bateau n’est pas parti.',
  ],
  fromReckoning: ['Calculated from your estimated position.', 'Calculé depuis votre position estimée.'],
  fromPlan: [
    'Your position is unknown: calculated from where you should be if you left as planned.',
    'Votre position est inconnue : calculé depuis l’endroit où vous devriez être si vous êtes parti comme prévu.',
  ],
  allTheSame: ['If you need shelter all the same:', 'S’il vous faut un abri malgré tout :'],
  weatherUnknown: ['weather unknown', 'météo inconnue'],
  watchOff: [
    'The weather watch for the route is off: you won’t be warned of danger.',
    'La veille météo de la route est arrêtée : vous ne serez averti d’aucun danger.',
  ],
  startWatch: ['Start the watch', 'Démarrer la veille'],
  checking: ['Checking the weather ahead...', 'Examen de la météo à venir...'],
  noAlerts: ['No weather alerts on route', 'Aucune alerte météo sur la route'],
  monitoring: ['Active monitoring — {{width}} NM corridor', 'Surveillance active — corridor {{width}} NM'],
  notAllKnown: [
    'No danger known, but part of the weather ahead is unknown:',
    'Aucun danger connu, mais la météo à venir est en partie inconnue :',
  ],
  tooEarly: ['No forecast covers the departure yet.', 'Aucune prévision ne couvre encore le départ.'],
  dismissed: ['Dismissed until another danger comes up.', 'Ignoré jusqu’au prochain danger.'],
  searching: ['Searching for shelter...', 'Recherche d’abris...'],
  error: ['Search error', 'Erreur lors de la recherche'],
  none: [
    'No shelter known in the corridor: there may be others.',
    'Aucun abri connu dans le corridor : il peut y en avoir d’autres.',
  ],
  others: ['There may be others.', 'Il peut y en avoir d’autres.'],
  found: {
    one: ['{{count}} shelter — {{width}} NM corridor', '{{count}} abri — corridor {{width}} NM'],
    other: ['{{count}} shelters — {{width}} NM corridor', '{{count}} abris — corridor {{width}} NM'],
  },
  dangerAhead: ['Danger ahead', 'Danger devant'],
  warningAhead: ['Warning ahead', 'Alerte devant'],
  fromArrival: [
    'Worst wind, sea and protection in the 24 h after arrival.',
    'Vent, mer et protection au pire dans les 24 h après l’arrivée.',
  ],
  approximate: ['approximate position', 'position approximative'],
  notJudged: ['entrance not judged', 'entrée non évaluée'],
  isOpen: ['open to the gale', 'ouvert au coup de vent'],
  barUnknown: [
    'Breaks in an onshore sea, and the sea there is unknown: look before you enter.',
    'Déferle par mer du large, et la mer y est inconnue : regardez avant d’entrer.',
  ],
  arrival: ['Arrival after {{hours}}, {{time}}', 'Arrivée après {{hours}}, {{time}}'],
  metOnWay: ['On the way there: {{reasons}}', 'En chemin : {{reasons}}'],
  wayUnknown: [
    'No up-to-date forecast for the whole way there.',
    'Pas de prévision à jour pour toute la route.',
  ],
  stayUnknown: [
    'No up-to-date wind forecast there for the whole 24 h after arrival.',
    'Pas de prévision de vent à jour sur place pour toutes les 24 h après l’arrivée.',
  ],
  go: ['Route to shelter', 'Route vers cet abri'],
  isThere: ['You are there', 'Vous y êtes'],
  isThereByPlan: ['You are there if you left as planned', 'Vous y êtes si vous êtes parti comme prévu'],
  isStart: ['The route starts there', 'La route en part'],
  isGoal: ['The active route leads there.', 'La route active y mène.'],
  noGo: ['No route is created in the demonstration.', 'Aucune route n’est créée pendant la démo.'],
  wind: weatherNames.wind,
  sea: ['Sea', 'Mer'],
  protection: ['Protection', 'Protection'],
  port: ['Port → {{name}}', 'Port → {{name}}'],
  marina: ['Marina → {{name}}', 'Marina → {{name}}'],
  anchorage: ['Shelter → {{name}}', 'Abri → {{name}}'],
  start: ['Present position', 'Position actuelle'],
  estimatedStart: ['Estimated position', 'Position estimée'],
  debugOn: ['Demonstration: simulated gale off Sète', 'Démo : coup de vent simulé au large de Sète'],
  debugOff: ['Stop demonstration', 'Arrêter la démo'],
  simulated: [
    'Demonstration: boat, route and gale are made up, the harbours are real.',
    'Démo : bateau, route et coup de vent sont inventés, les ports sont réels.',
  ],
  interval: ['Weather monitoring interval (min)', 'Intervalle surveillance météo (min)'],
  intervalHelp: [
    'How often to check weather alerts on the active route (5-360 min)',
    'Fréquence de vérification des alertes météo sur la route active (5-360 min)',
  ],
});
