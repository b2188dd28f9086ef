import { defineTexts } from '../../core/i18n/texts';

export const instruments = defineTexts({
  title: ['Instruments', 'Instruments'],
  toggle: ['Toggle instrument panel', 'Afficher/masquer les instruments'],
  clickMapToClose: ['Close panel', 'Fermer le panneau'],
  debug: ['Toggle demonstration mode (mock data)', 'Activer/désactiver le mode démo (données simulées)'],
  connecting: ['Connecting to Signal K...', 'Connexion à Signal K...'],
  disconnected: ['Signal K disconnected', 'Signal K déconnecté'],
  notConfigured: [
    'No boat is connected yet. Its Signal K server is chosen in the settings, under Services, Boat.',
    'Aucun bateau connecté. Son serveur Signal K se choisit dans les réglages, sous Services, Bateau.',
  ],
  loginNeeded: [
    'The server sends its readings only after a login. Allow read-only access in its security settings.',
    'Le serveur ne donne ses mesures qu’après connexion. Autorisez l’accès en lecture dans ses réglages de sécurité.',
  ],
  noServer: [
    'No Signal K server answers at {{address}}. The address must include the port, usually 3000.',
    'Aucun serveur Signal K ne répond à {{address}}. L’adresse doit comporter le port, le plus souvent 3000.',
  ],
  blocked: [
    'This page came over https, from which the browser allows no connection to {{address}}. Use an https address, such as that of this page’s own web server.',
    'Cette page est venue en https : le navigateur interdit alors toute connexion à {{address}}. Utilisez une adresse en https, par exemple celle du serveur de cette page.',
  ],
  lastReceived: ['Last data {{age}} ago', 'Dernières données il y a {{age}}'],
  enableDebug: ['Enable demonstration mode', 'Activer le mode démo'],
  navigation: ['Navigation', 'Navigation'],
  depth: ['Depth', 'Profondeur'],
  keel: ['Draught', 'Tirant d’eau'],
  keelAssumed: ['Draught not set, {{keel}} assumed', 'Tirant d’eau non saisi, {{keel}} supposés'],
  shallow: ['SHALLOW', 'PEU D’EAU'],
  environment: ['Environment', 'Environnement'],
  waterTemp: ['Water', 'Eau'],
  airTemp: ['Air', 'Air'],
  batteries: ['Batteries', 'Batteries'],
  tanks: ['Tanks', 'Réservoirs'],
  windTooltip: [
    'Wind compass — gold arrow: true wind, cyan dashed: apparent wind',
    'Rose du vent — flèche dorée : vent réel, cyan pointillé : vent apparent',
  ],
  twsTooltip: [
    'True Wind Speed — wind speed corrected for boat movement',
    'Vitesse du vent réel — corrigée du mouvement du bateau',
  ],
  twdTooltip: [
    'True Wind Direction — where the wind blows FROM\nDegrees true',
    'Direction du vent réel — d’où vient le vent\nDegrés vrais',
  ],
  twdCompassTooltip: [
    'True Wind Direction — compass bearing the wind blows FROM',
    'Direction du vent réel — d’où vient le vent, au compas',
  ],
  awsTooltip: [
    'Apparent Wind Speed — wind as felt on deck (true + boat speed)',
    'Vitesse du vent apparent — le vent ressenti sur le pont',
  ],
  awaTooltip: [
    'Apparent Wind Angle — wind angle relative to the bow',
    'Angle du vent apparent — par rapport à l’étrave',
  ],
  sogTooltip: [
    'Speed Over Ground — GPS speed relative to the seabed',
    'Vitesse sur le fond — vitesse GPS par rapport au fond',
  ],
  stwTooltip: ['Speed Through Water — paddlewheel/log speed', 'Vitesse surface — vitesse au loch'],
  hdgTooltip: [
    'Heading — direction the bow points to\nDegrees true',
    'Cap — direction vers laquelle pointe l’étrave\nDegrés vrais',
  ],
  hdgCompassTooltip: [
    'Heading — compass direction the bow points to',
    'Cap — direction vers laquelle pointe l’étrave, au compas',
  ],
  degreesTrue: ['Degrees true', 'Degrés vrais'],
  cogTooltip: [
    'Course Over Ground — GPS direction of travel',
    'Route sur le fond — direction suivie d’après le GPS',
  ],
  heel: ['Heel', 'Gîte'],
  heelTooltip: ['Heel — how far the boat leans over', 'Gîte — inclinaison du bateau'],
  posTooltip: ['Current GPS position (latitude / longitude)', 'Position GPS actuelle (latitude / longitude)'],
  depthTooltip: ['Water depth below the transducer', 'Profondeur d’eau sous la sonde'],
  keelTooltip: [
    'Your draught from the settings, not the water under the keel. SHALLOW shows when the sounder reads less',
    'Votre tirant d’eau, saisi dans les réglages, pas l’eau sous la quille. PEU D’EAU s’affiche quand le sondeur indique moins',
  ],
  baroTooltip: [
    'Atmospheric pressure — a fast fall or a fast rise brings wind',
    'Pression atmosphérique — une baisse ou une hausse rapide amène du vent',
  ],
  waterTempTooltip: [
    'Sea water temperature from hull sensor',
    'Température de l’eau de mer, capteur de coque',
  ],
  airTempTooltip: ['Outside air temperature', 'Température de l’air extérieur'],
  socTooltip: [
    'State of Charge — remaining battery capacity',
    'État de charge — capacité restante de la batterie',
  ],
  voltageTooltip: ['Battery terminal voltage', 'Tension aux bornes de la batterie'],
  currentTooltip: [
    'Current flow — positive = charging, negative = discharging',
    'Courant — positif = charge, négatif = décharge',
  ],
  tankLevelTooltip: [
    'Tank fill level as percentage of capacity',
    'Niveau du réservoir en pourcentage de sa capacité',
  ],
  autopilotTooltip: ['Autopilot mode and course control', 'Mode du pilote automatique et contrôle du cap'],
});

/** Contents of a tank, by their names in Signal K. */
export const tankTypes = defineTexts({
  fuel: ['FUEL', 'GASOIL'],
  freshWater: ['WATER', 'EAU'],
  blackWater: ['BLACK', 'NOIRES'],
  wasteWater: ['WASTE', 'GRISES'],
});
