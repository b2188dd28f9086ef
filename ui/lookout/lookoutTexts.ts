/*
 * Holds the lookout's wording as pairs, English first and French second. Some keys are values of
 * the detection program: the camera panel looks up `cameraBlindReasons` by the health's `blind`
 * and `faults` by its `fault`, so a new value there needs an entry here. Names in double braces
 * stay in the text for the code that shows it, and must be the same in both languages. Entries
 * with `one` and `other` hold the singular and the plural. Some texts go into others: the reasons
 * in `comparison` follow a colon, so they are fragments without a full stop, whereas each fault is
 * made of whole sentences.
 */
import { defineTexts } from '../core/i18n/texts';
import { SYSTEM } from '../core/system';

/** Reasons why the camera can't see ships now, by the `blind` field of the detection program. */
export const cameraBlindReasons = defineTexts({
  off: ['Switched off', 'Arrêtée'],
  noCamera: ['No camera is set up', 'Aucune caméra n’est réglée'],
  connecting: ['Connecting to the camera...', 'Connexion à la caméra...'],
  lost: [
    'Camera connection lost: ships aren’t detected',
    'Connexion à la caméra perdue : les navires ne sont pas détectés',
  ],
  dark: [
    'Too dark: the lookout is blind at night',
    'Trop sombre : la nuit, la veille par caméra est aveugle',
  ],
  noHorizon: [
    'No horizon visible: fog, or something on the lens. The lookout is blind',
    'Aucun horizon visible : brume, ou objectif sale ou couvert. La veille par caméra est aveugle',
  ],
  starting: [
    'The detector isn’t ready: it is starting, or this computer is busy',
    'Le détecteur n’est pas prêt : il démarre, ou cet ordinateur est surchargé',
  ],
});

/**
 * The object is indexed at once, so this constant is a single string, chosen when the module
 * loads. `faults` puts it into both languages with a template literal: on Linux, `ffmpegMissing`
 * reads "Install it (apt install ffmpeg) and connect again." That differs from the names in double
 * braces, which are still in the text after loading. `SYSTEM` has to be one of the three keys,
 * since any other value would give undefined and the message would show that word. The command is
 * only text for the user to run, so it must work as it stands when typed into a terminal.
 */
const INSTALL_FFMPEG = {
  linux: 'apt install ffmpeg',
  macos: 'brew install ffmpeg',
  windows: 'winget install Gyan.FFmpeg',
}[SYSTEM];

/** Reasons why the camera sends no image, and what to do. */
export const faults = defineTexts({
  ffmpegMissing: [
    `The program ffmpeg, which reads the camera, is missing. Install it (${INSTALL_FFMPEG}) and connect again. If it is still missing, restart Brivanta.`,
    `Il manque le programme ffmpeg, qui lit la caméra. Installez-le (${INSTALL_FFMPEG}) et reconnectez. S’il manque encore, relancez Brivanta.`,
  ],
  passwordNeeded: [
    'The camera needs its password, which this computer can’t store.',
    'La caméra demande son mot de passe, que cet ordinateur ne peut pas conserver.',
  ],
  passwordWrong: [
    'The camera refuses this user name or password.',
    'La caméra refuse ce nom d’utilisateur ou ce mot de passe.',
  ],
  unreachable: [
    'No picture comes from this address. Is the camera switched on, and in the same network?',
    'Aucune image ne vient de cette adresse. La caméra est-elle allumée, et sur le même réseau ?',
  ],
  noStream: ['The camera answers, but sends no picture.', 'La caméra répond, mais n’envoie pas d’image.'],
  noAnswer: ['The detector doesn’t answer.', 'Le détecteur ne répond pas.'],
});

/** Whether the ships in sight are compared with AIS, and why not. */
export const comparison = defineTexts({
  done: ['Compared with AIS within 10 NM', 'Comparé à l’AIS jusqu’à 10 NM'],
  none: [
    'Can’t tell which ships have no AIS: {{reason}}',
    'Impossible de dire quels navires sont sans AIS : {{reason}}',
  ],
  noBearings: ['No bearings: {{reason}}', 'Pas de relèvements : {{reason}}'],
  noAngle: ['the camera’s angle of view is unknown', 'l’angle de vue de la caméra est inconnu'],
  noHeading: ['the boat’s true heading is unknown', 'le cap vrai du bateau est inconnu'],
  noPosition: ['the boat’s position is unknown', 'la position du bateau est inconnue'],
  silent: [
    'AIS has received nothing for minutes, and may not be working',
    'l’AIS n’a rien reçu depuis plusieurs minutes et ne fonctionne peut-être pas',
  ],
  listening: ['AIS has listened for less than 3 minutes', 'l’AIS écoute depuis moins de 3 minutes'],
  demonstration: ['this is a demonstration', 'c’est une démo'],
});

/**
 * `hostHelp` offers two forms of address, and `withoutSecrets` takes both: a plain IP address only
 * loses outer spaces, while a stream address also loses the login or password in it. In `again`, a
 * new sentence follows `{{reason}}`, so the reason needs its own full stop. With `noAnswer` from
 * `faults` it reads "The detector doesn’t answer. A slow camera may need a second try."
 * `connectFailed` has no full stop and wouldn't fit there. The figures in `angleHelp` are written
 * out in each language, with a decimal comma in French, so a change has to be made in both.
 */
export const cameraConfig = defineTexts({
  title: ['Connect IP Camera', 'Connecter une caméra IP'],
  host: ['IP address', 'Adresse IP'],
  hostHelp: ['Or a whole stream address: rtsp://…', 'Ou l’adresse complète d’un flux : rtsp://…'],
  username: ['Username', 'Nom d’utilisateur'],
  password: ['Password', 'Mot de passe'],
  passwordKept: ['Unchanged', 'Inchangé'],
  port: ['ONVIF port', 'Port ONVIF'],
  angle: ['Angle of view', 'Angle de vue'],
  angleHelp: [
    'Horizontal, in degrees, from the data sheet: about 100 for a lens of 2.8 mm, 80 for 4 mm, 50 for 6 mm. Without it there are no bearings.',
    'Horizontal, en degrés, d’après la fiche technique : environ 100 pour un objectif de 2,8 mm, 80 pour 4 mm, 50 pour 6 mm. Sans lui, pas de relèvement.',
  ],
  confidence: ['Confidence', 'Confiance'],
  confidenceHelp: [
    'Lower finds more ships, but also waves',
    'Plus bas : plus de navires, mais aussi des vagues',
  ],
  autoTrack: ['Auto-track PTZ', 'Suivi automatique PTZ'],
  autoTrackHelp: [
    'Points a second, movable lens at the ship that looks largest, or at the one that you tap',
    'Tourne un second objectif vers le navire qui paraît le plus grand, ou vers celui que vous touchez',
  ],
  connect: ['Connect', 'Connecter'],
  connectFailed: ['Connection failed', 'Échec de la connexion'],
  again: [
    '{{reason}} A slow camera may need a second try.',
    '{{reason}} Une caméra lente peut demander un second essai.',
  ],
  notKept: [
    'This computer can’t store passwords: you will be asked for the camera’s at the next start.',
    'Cet ordinateur n’a pas de coffre à mots de passe : celui de la caméra sera redemandé au prochain démarrage.',
  ],
  note: [
    'The password is kept only in this computer’s own password store, if it has one.',
    'Le mot de passe n’est gardé que dans le coffre à mots de passe de cet ordinateur, s’il en a un.',
  ],
});

/**
 * Values must be converted to suit these texts. `toPort` and `toStarboard` give the side in words,
 * so a relative bearing of -30, which is to port, goes in as 30. `sure` has its own percent sign,
 * so a confidence of 0.87 goes in as 87. `{{bearings}}` is one ready string, in the singular and
 * the plural alike. `lost`, `tooDark`, `noHorizon` and `notReady` repeat reasons from
 * `cameraBlindReasons`, but mention the lookout, so that they can be understood away from the
 * picture. The camera panel takes `off` from here, not from `cameraBlindReasons`, because its
 * notice must say what is switched off.
 */
export const shipDetection = defineTexts({
  title: ['Ship Detection', 'Détection de navires'],
  running: ['Running', 'En marche'],
  stopped: ['Stopped', 'Arrêtée'],
  blind: ['Sees nothing', 'Ne voit rien'],
  waitingServer: ['Connecting to server...', 'Connexion au programme...'],
  start: ['Start Detection', 'Démarrer la détection'],
  stop: ['Stop Detection', 'Arrêter la détection'],
  aid: [
    'An aid in daylight, never a lookout: it sees a large ship to some 1.5 NM and a yacht to some 300 m, only ahead. What it misses is there all the same.',
    'Une aide de jour, jamais une veille : elle voit un grand navire jusqu’à environ 1,5 NM et un voilier jusqu’à environ 300 m, seulement devant. Ce qu’elle ne voit pas est là quand même.',
  ],
  webHint: [
    'Ship detection needs the desktop program: a web page can’t read a camera.',
    'La détection de navires demande le programme de bureau : une page web ne peut pas lire une caméra.',
  ],
  offer: ['The detector isn’t on this computer yet.', 'Le détecteur n’est pas encore sur cet ordinateur.'],
  install: ['Install ({{size}})', 'Installer ({{size}})'],
  installing: ['Installing the detector', 'Installation du détecteur'],
  notStarted: ['The detector could not be started', 'Le détecteur n’a pas pu démarrer'],
  noTargets: ['No vessels detected', 'Aucun navire détecté'],
  instructions: [
    'No camera yet. Any network camera with ONVIF or RTSP will do. Mount it as high as possible, facing straight ahead.',
    'Pas encore de caméra. Toute caméra réseau ONVIF ou RTSP convient. Fixez-la aussi haut que possible, face à l’avant, dans l’axe du bateau.',
  ],
  ship: ['Ship', 'Navire'],
  darkVessel: ['Ship without AIS', 'Navire sans AIS'],
  targets: {
    one: ['{{count}} ship in sight', '{{count}} navire en vue'],
    other: ['{{count}} ships in sight', '{{count}} navires en vue'],
  },
  darkVesselAlert: {
    one: ['{{count}} ship without AIS: {{bearings}}', '{{count}} navire sans AIS : {{bearings}}'],
    other: ['{{count}} ships without AIS: {{bearings}}', '{{count}} navires sans AIS : {{bearings}}'],
  },
  bearing: ['BRG', 'RLV'],
  noDistance: ['Distance unknown', 'Distance inconnue'],
  toPort: ['{{degrees}}° to port', '{{degrees}}° bâbord'],
  toStarboard: ['{{degrees}}° to starboard', '{{degrees}}° tribord'],
  ahead: ['right ahead', 'droit devant'],
  byAis: ['By AIS', 'D’après l’AIS'],
  pictures: {
    one: ['in {{count}} picture', 'sur {{count}} image'],
    other: ['in {{count}} pictures', 'sur {{count}} images'],
  },
  sure: ['{{percent}}% sure', 'sûr à {{percent}} %'],
  picture: ['What the camera sees', 'Ce que voit la caméra'],
  pictureAge: ['Picture {{age}} old', 'Image d’il y a {{age}}'],
  radar: ['Mini radar', 'Mini-radar'],
  capture: ['Capture screenshot', 'Capturer l’image'],
  captured: ['Saved as {{file}} in {{folder}}', 'Enregistrée sous {{file}} dans {{folder}}'],
  notCaptured: ['No picture to save', 'Aucune image à enregistrer'],
  sound: ['Sound alerts', 'Alertes sonores'],
  statistics: ['Statistics', 'Statistiques'],
  total: ['Total', 'Total'],
  darkTotal: ['Without AIS', 'Sans AIS'],
  perMinute: ['Det/min', 'Dét./min'],
  lost: [
    'Connection to the lookout’s camera lost: ships aren’t detected.',
    'Connexion à la caméra de veille perdue : les navires ne sont pas détectés.',
  ],
  tooDark: [
    'Too dark for the lookout’s camera: ships aren’t detected.',
    'Trop sombre pour la caméra de veille : les navires ne sont pas détectés.',
  ],
  notReady: [
    'The lookout’s camera doesn’t detect ships: its program isn’t ready, or this computer is busy.',
    'La veille par caméra ne détecte pas les navires : son programme n’est pas prêt, ou cet ordinateur est surchargé.',
  ],
  noHorizon: [
    'No horizon in the lookout’s picture: ships aren’t detected.',
    'Pas d’horizon sur l’image de la veille par caméra : les navires ne sont pas détectés.',
  ],
  off: ['Ship detection is switched off', 'La détection de navires est arrêtée'],
  offSinceStart: [
    'The lookout’s camera was watching when its program ended. It is off now: start it again under "Detection".',
    'La veille par caméra était en marche quand son programme s’est terminé. Elle est arrêtée : redémarrez-la sous « Détection ».',
  ],
  simulated: [
    'Demonstration: a drawn picture, not your camera',
    'Démo : une image dessinée, pas votre caméra',
  ],
  debugMode: ['Demonstration mode', 'Mode démo'],
  debugDescription: [
    'Try ship detection on a drawn sea, without a camera. Your own camera stays as it is set up.',
    'Essayez la détection sur une mer dessinée, sans caméra. Votre caméra reste réglée comme elle est.',
  ],
  debugStop: ['Stop demonstration', 'Arrêter la démo'],
  sailboat: ['Sailing boat', 'Voilier'],
  cargo: ['Cargo ship', 'Cargo'],
});

/**
 * The camera panel imports this group as `texts`. `cycleSource` and `cycleSize` are both tooltip
 * and accessible name of buttons that show only a short code, so they have to say what the button
 * does. `serverOffline`, `notConfigured` and `noStream` are titles for three different states: the
 * program gives no health, it reports `noCamera`, or the video fails to load while the connection
 * isn't reported as lost. `configureHint` stands below `notConfigured`, just above the button
 * `configure`. `reload` and `retry` do the same thing, but `retry` appears only after a failure,
 * whereas `reload` stays in the toolbar.
 */
export const cameraWindow = defineTexts({
  sourceAnnotated: ['Detection', 'Détection'],
  sourcePanoramic: ['Panoramic', 'Panoramique'],
  sourcePtz: ['PTZ', 'PTZ'],
  cycleSource: ['Switch camera source', 'Changer de source'],
  cycleSize: ['Resize', 'Changer la taille'],
  configure: ['Configure camera', 'Régler la caméra'],
  reload: ['Reload stream', 'Recharger le flux'],
  serverOffline: ['Camera server offline', 'Serveur de caméra arrêté'],
  serverStart: ['Start it', 'Le démarrer'],
  noStream: ['No camera stream available.', 'Aucun flux de caméra.'],
  notConfigured: ['No camera connected', 'Aucune caméra connectée'],
  configureHint: [
    'Enter your IP camera credentials to start streaming.',
    'Entrez les identifiants de votre caméra IP pour voir son image.',
  ],
  retry: ['Retry', 'Réessayer'],
});
