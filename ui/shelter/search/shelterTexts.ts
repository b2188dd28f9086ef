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
    'Reckoned from the route’s start, until the boat is on it.',
    'Calculé depuis le départ de la route, tant que le bateau n’y est pas.',
  ],
  watchOff: [
    'The weather watch over the route is off: nobody looks out for danger.',
    'La veille météo de la route est arrêtée : personne ne guette le danger.',
  ],
  startWatch: ['Start the watch', 'Démarrer la veille'],
  checking: ['Looking at the weather ahead...', 'Examen de la météo à venir...'],
  noAlerts: ['No weather alerts on route', 'Aucune alerte météo sur la route'],
  monitoring: ['Active monitoring — {{width}} NM corridor', 'Surveillance active — corridor {{width}} NM'],
  notAllKnown: [
    'No danger known, but not all of the weather ahead is:',
    'Aucun danger connu, mais toute la météo à venir ne l’est pas :',
  ],
  tooEarly: ['No forecast reaches the departure yet.', 'Aucune prévision n’atteint encore le départ.'],
  dismissed: ['Put away until another danger comes.', 'Ignoré jusqu’à un autre danger.'],
  searching: ['Searching for shelter...', 'Recherche d’abris...'],
  error: ['Search error', 'Erreur lors de la recherche'],
  none: [
    'No shelter known in the corridor: there may be others.',
    'Aucun abri connu dans le corridor : il peut y en avoir d’autres.',
  ],
  found: {
    one: ['{{count}} shelter — {{width}} NM corridor', '{{count}} abri — corridor {{width}} NM'],
    other: ['{{count}} shelters — {{width}} NM corridor', '{{count}} abris — corridor {{width}} NM'],
  },
  dangerAhead: ['Danger ahead', 'Danger devant'],
  warningAhead: ['Warning ahead', 'Alerte devant'],
  fromArrival: [
    'Wind, sea and protection at worst in the 24 h from the arrival on.',
    'Vent, mer et protection au pire dans les 24 h après l’arrivée.',
  ],
  approximate: ['approximate position', 'position approximative'],
  notJudged: ['entrance not judged', 'entrée non évaluée'],
  arrival: ['Arrival after {{hours}}, {{time}}', 'Arrivée après {{hours}}, {{time}}'],
  metOnWay: ['On the way there: {{reasons}}', 'En chemin : {{reasons}}'],
  wayUnknown: [
    'Not all of the weather on the way there is known from a forecast of today.',
    'Toute la météo en chemin n’est pas connue par une prévision du jour.',
  ],
  stayUnknown: [
    'The wind there isn’t known through the next 24 h from a forecast of today.',
    'Le vent sur place n’est pas connu pour les 24 h suivantes par une prévision du jour.',
  ],
  go: ['Route to shelter', 'Route vers cet abri'],
  isGoal: ['The active route leads there.', 'La route active y mène.'],
  noGo: ['In the simulation no route is made.', 'Aucune route n’est créée pendant la simulation.'],
  wind: weatherNames.wind,
  sea: ['Sea', 'Mer'],
  protection: ['Protection', 'Protection'],
  port: ['Port → {{name}}', 'Port → {{name}}'],
  marina: ['Marina → {{name}}', 'Marina → {{name}}'],
  anchorage: ['Shelter → {{name}}', 'Abri → {{name}}'],
  start: ['Present position', 'Position actuelle'],
  debugOn: ['Debug: simulated gale off Sète', 'Debug : coup de vent simulé au large de Sète'],
  debugOff: ['Disable debug', 'Désactiver le debug'],
  simulated: [
    'Simulation: boat, route and gale are made up, the harbours are real.',
    'Simulation : bateau, route et coup de vent sont inventés, les ports sont réels.',
  ],
  interval: ['Weather monitoring interval (min)', 'Intervalle surveillance météo (min)'],
  intervalHelp: [
    'How often to check weather alerts on the active route (5-360 min)',
    'Fréquence de vérification des alertes météo sur la route active (5-360 min)',
  ],
});
