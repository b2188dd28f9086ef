import { defineTexts } from '../core/i18n/texts';

export const instruments = defineTexts({
  title: ['Instruments', 'Instruments'],
  toggle: ['Toggle instrument panel', 'Afficher/masquer les instruments'],
  clickMapToClose: ['Close panel', 'Fermer le panneau'],
  debug: ['Toggle debug mode (mock data)', 'Activer/désactiver le mode démo (données simulées)'],
  connecting: ['Connecting to Signal K...', 'Connexion à Signal K...'],
  disconnected: ['Signal K disconnected', 'Signal K déconnecté'],
  notConfigured: [
    'No boat is connected yet. Its Signal K server is chosen in the settings, under Services, Boat.',
    'Aucun bateau connecté. Son serveur Signal K se choisit dans les réglages, sous Services, Bateau.',
  ],
  lastHeard: ['Last heard {{age}} ago', 'Dernières données il y a {{age}}'],
  enableDebug: ['Enable debug mode', 'Activer le mode démo'],
  wind: ['Wind', 'Vent'],
  navigation: ['Navigation', 'Navigation'],
  depth: ['Depth', 'Profondeur'],
  keel: ['Keel', 'Quille'],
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
    'True Wind Direction — compass bearing the wind blows FROM',
    'Direction du vent réel — d’où vient le vent',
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
    'Heading — compass direction the bow points to',
    'Cap — direction vers laquelle pointe l’étrave',
  ],
  cogTooltip: [
    'Course Over Ground — GPS direction of travel',
    'Route sur le fond — direction suivie d’après le GPS',
  ],
  posTooltip: ['Current GPS position (latitude / longitude)', 'Position GPS actuelle (latitude / longitude)'],
  depthTooltip: ['Water depth below the transducer', 'Profondeur d’eau sous la sonde'],
  keelTooltip: [
    'Under-keel clearance — depth minus your draft',
    'Pied de pilote — profondeur moins le tirant d’eau',
  ],
  baroTooltip: [
    'Atmospheric pressure — rising = fair, falling = weather change',
    'Pression atmosphérique — en hausse = beau temps, en baisse = changement',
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

/** What a tank holds. */
export const tankTypes = defineTexts({
  fuel: ['FUEL', 'GASOIL'],
  freshWater: ['WATER', 'EAU'],
  blackWater: ['BLACK', 'NOIRES'],
  wasteWater: ['WASTE', 'GRISES'],
});

export const autopilot = defineTexts({
  title: ['Autopilot', 'Pilote auto'],
  notConnected: ['Signal K not connected', 'Signal K non connecté'],
  route: ['Route', 'Route'],
  standby: ['Standby', 'Veille'],
  auto: ['Auto', 'Auto'],
  wind: ['Wind Vane', 'Girouette'],
  heading: ['HDG', 'CAP'],
  windAngle: ['AWA', 'AWA'],
  set: ['Set', 'Régler'],
  confirmEngage: ['Engage autopilot in {{mode}} mode?', 'Engager le pilote en mode {{mode}} ?'],
  confirmDisengage: ['Disengage autopilot?', 'Désengager le pilote ?'],
  confirm: ['Confirm', 'Confirmer'],
  cancel: ['Cancel', 'Annuler'],
  sendRoute: ['Send Route to MFD', 'Envoyer la route au traceur'],
  waypoints: ['wpts', 'wpts'],
  sendRouteConfirm: ['Send {{count}} waypoints to MFD?', 'Envoyer {{count}} waypoints au traceur ?'],
  carriedOut: ['Carried out', 'Exécuté'],
  underWay: ['Under way', 'En cours'],
  notCarriedOut: ['Not carried out', 'Non exécuté'],
  reported: ['The boat reports {{mode}}', 'Le bateau indique {{mode}}'],
});

export const pypilot = defineTexts({
  notConfigured: ['PyPilot not configured', 'PyPilot non configuré'],
  configHint: ['Set endpoint in Config > PyPilot', 'Définir l’adresse dans Config > PyPilot'],
  connecting: ['Connecting to pypilot...', 'Connexion à pypilot...'],
  disconnected: ['PyPilot disconnected', 'PyPilot déconnecté'],
  enable: ['Enable autopilot', 'Activer le pilote'],
  disable: ['Disable autopilot', 'Désactiver le pilote'],
  confirmEnable: ['Enable pypilot autopilot?', 'Activer le pilote pypilot ?'],
  confirmDisable: ['Disable pypilot autopilot?', 'Désactiver le pilote pypilot ?'],
  notTaken: [
    'The autopilot has not confirmed the last command.',
    'Le pilote n’a pas confirmé la dernière commande.',
  ],
  tabControl: ['Control', 'Contrôle'],
  tabGains: ['Gains', 'Gains'],
  tabServo: ['Servo', 'Servo'],
  tabCalibration: ['Cal', 'Cal'],
  tabProfiles: ['Profiles', 'Profils'],
  currentMode: ['Mode', 'Mode'],
  modeCompass: ['Compass', 'Compas'],
  modeGps: ['GPS', 'GPS'],
  modeWind: ['Wind', 'Vent'],
  modeTrueWind: ['True Wind', 'Vent réel'],
  headingCommand: ['Heading Command', 'Consigne de cap'],
  tacking: ['Tack / Gybe', 'Virer / Empanner'],
  port: ['Port', 'Bâbord'],
  starboard: ['Starboard', 'Tribord'],
  confirmTack: ['Tack to {{direction}}?', 'Virer à {{direction}} ?'],
  tackAngle: ['Tack angle', 'Angle de virement'],
  tackInProgress: ['Tacking', 'Virement en cours'],
  gains: ['PID Gains', 'Gains PID'],
  reset: ['Reset', 'Réinitialiser'],
  resetDefaults: ['Reset to defaults', 'Revenir aux valeurs par défaut'],
  profile: ['Profile', 'Profil'],
  responsePreview: ['Response', 'Réponse'],
  aggressiveness: ['Aggressiveness', 'Agressivité'],
  gentle: ['Gentle', 'Douce'],
  moderate: ['Moderate', 'Modérée'],
  aggressive: ['Aggressive', 'Agressive'],
  noGains: [
    'The pilot "{{pilot}}" has its gains on the autopilot itself.',
    'Les gains du pilote « {{pilot}} » se règlent sur le pilote lui-même.',
  ],
  servo: ['Servo Monitor', 'Moniteur servo'],
  servoEngaged: ['Engaged', 'Engagé'],
  servoDisengaged: ['Idle', 'Au repos'],
  alarmOverCurrent: ['Over-current detected', 'Surintensité détectée'],
  alarmOverTemp: ['Over-temperature', 'Surchauffe'],
  alarmNoMotor: ['No motor detected', 'Aucun moteur détecté'],
  alarmFault: ['Fault pin active', 'Broche de défaut active'],
  motorCurrent: ['Motor current', 'Courant moteur'],
  voltage: ['Voltage', 'Tension'],
  power: ['Power', 'Puissance'],
  ctrlTemp: ['Ctrl', 'Ctrl'],
  motorTemp: ['Motor', 'Moteur'],
  runtime: ['Runtime', 'Durée'],
  calibration: ['Compass Calibration', 'Calibration du compas'],
  calGood: ['Compass calibrated', 'Compas calibré'],
  calNeeded: ['Calibration needed', 'Calibration nécessaire'],
  calAge: ['Last cal', 'Dernière cal'],
  pitch: ['Pitch', 'Tangage'],
  roll: ['Roll', 'Roulis'],
  heel: ['Heel', 'Gîte'],
  calStartBtn: ['Start Calibration', 'Démarrer la calibration'],
  calConfirmMsg: [
    'Rotate the boat 360° slowly. Keep the boat level during calibration.',
    'Faites tourner lentement le bateau sur 360°. Gardez-le à plat pendant la calibration.',
  ],
  calStart: ['Start', 'Démarrer'],
  profiles: ['Pilot Profiles', 'Profils de pilote'],
  active: ['Active', 'Actif'],
  profileBasicDesc: [
    'Simple heading hold, good for calm conditions',
    'Simple tenue de cap, adaptée au temps calme',
  ],
  profileAbsoluteDesc: ['Absolute heading with GPS correction', 'Cap absolu avec correction GPS'],
  profileWindDesc: ['Wind angle hold for sailing', 'Tenue de l’angle au vent, sous voiles'],
});

export const sim = defineTexts({
  title: ['Simulations', 'Simulations'],
  hint: [
    'Test features with simulated data — no instruments required.',
    'Testez les fonctions avec des données simulées — aucun instrument requis.',
  ],
  start: ['Start simulation', 'Démarrer la simulation'],
  stop: ['Stop simulation', 'Arrêter la simulation'],
  stopAll: ['Stop', 'Arrêter'],
  navigation: ['Navigation', 'Navigation'],
  navigationDesc: [
    'Simulates a sailing vessel underway in the Mediterranean with heading, COG, SOG and dead reckoning vectors.',
    'Simule un voilier en route en Méditerranée, avec cap, COG, SOG et vecteurs d’estime.',
  ],
});

export const ownShip = defineTexts({
  unnamed: ['Own Ship', 'Mon navire'],
  drift: ['Drift', 'Dérive'],
  old: ['{{age}} old', 'il y a {{age}}'],
});

/** In the settings, below the address of the Signal K server. */
export const config = defineTexts({
  discoveryTitle: ['Discovered Servers', 'Serveurs découverts'],
  discoveryRefresh: ['Refresh', 'Actualiser'],
  discoveryScanning: ['Scanning local network...', 'Recherche sur le réseau local...'],
  discoveryNone: ['No Signal K servers found', 'Aucun serveur Signal K trouvé'],
  discoveryNoneHint: ['Enter server address manually above', 'Saisissez l’adresse du serveur ci-dessus'],
  discoverySetupTitle: ['Not installed yet? A few options:', 'Pas encore installé ? Quelques pistes :'],
  discoverySetupNpm: [
    'Signal K server for Linux or macOS, with npm',
    'Serveur Signal K pour Linux ou macOS, avec npm',
  ],
  discoverySetupOpenplotter: [
    'OpenPlotter (ready-to-use Raspberry Pi image with Signal K included)',
    'OpenPlotter (image Raspberry Pi prête à l’emploi, Signal K inclus)',
  ],
  discoverySetupDemo: [
    'Try with the online demo server',
    'Essayer avec le serveur de démonstration en ligne',
  ],
  discoveryConnect: ['Connect', 'Connecter'],
});
