import { defineTexts } from '../core/i18n/texts';

/** Why the lookout sees nothing now. */
export const blindness = defineTexts({
  off: ['Switched off', 'Arrêtée'],
  noCamera: ['No camera is set up', 'Aucune caméra n’est réglée'],
  connecting: ['Connecting to the camera...', 'Connexion à la caméra...'],
  lost: ['The camera is lost: nobody sees ships', 'La caméra est perdue : personne ne voit les navires'],
  dark: [
    'Too dark: the lookout is blind at night',
    'Trop sombre : la nuit, la veille par caméra est aveugle',
  ],
  noHorizon: [
    'No horizon to be seen: fog, or something on the lens. The lookout is blind',
    'Aucun horizon visible : brume, ou objectif sale ou couvert. La veille par caméra est aveugle',
  ],
  starting: [
    'The detector isn’t ready: it is starting, or this computer is busy',
    'Le détecteur n’est pas prêt : il démarre, ou cet ordinateur est surchargé',
  ],
});

/** Why no picture comes, and what to do. */
export const faults = defineTexts({
  ffmpegMissing: [
    'The program ffmpeg is missing, which reads the camera. Install it (apt install ffmpeg) and connect again.',
    'Il manque le programme ffmpeg, qui lit la caméra. Installez-le (apt install ffmpeg) et reconnectez.',
  ],
  passwordNeeded: [
    'The camera asks for its password. This computer doesn’t keep it.',
    'La caméra demande son mot de passe. Cet ordinateur ne le conserve pas.',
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

/** Why of no ship in sight can be said that it has no transponder. */
export const comparison = defineTexts({
  done: ['Compared with AIS within 10 NM', 'Comparé à l’AIS jusqu’à 10 NM'],
  none: [
    'Which ships are without AIS can’t be told: {{reason}}',
    'Impossible de dire quels navires sont sans AIS : {{reason}}',
  ],
  noBearings: ['No bearings: {{reason}}', 'Pas de relèvements : {{reason}}'],
  noAngle: ['the camera’s angle of view is unknown', 'l’angle de vue de la caméra est inconnu'],
  noHeading: ['the boat’s true heading is unknown', 'le cap vrai du bateau est inconnu'],
  noPosition: ['the boat’s position is unknown', 'la position du bateau est inconnue'],
  silent: [
    'AIS has heard nothing for minutes, so nobody knows whether it works',
    'l’AIS n’a rien entendu depuis plusieurs minutes : impossible de savoir s’il fonctionne',
  ],
  listening: ['AIS has listened for less than 3 minutes', 'l’AIS écoute depuis moins de 3 minutes'],
  demonstration: ['this is a demonstration', 'c’est une démonstration'],
});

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
  confidenceHelp: ['Less finds more, also waves', 'Moins en trouve plus, même des vagues'],
  connect: ['Connect', 'Connecter'],
  connectFailed: ['Connection failed', 'Échec de la connexion'],
  again: ['A slow camera may want a second try.', 'Une caméra lente peut demander un second essai.'],
  notKept: [
    'This computer has no store for passwords: the camera’s will be asked for at the next start.',
    'Cet ordinateur n’a pas de coffre à mots de passe : celui de la caméra sera redemandé au prochain démarrage.',
  ],
  note: [
    'The password is kept in this computer’s own store of secrets, if it has one, and nowhere else.',
    'Le mot de passe est gardé dans le coffre à secrets de cet ordinateur, s’il en a un, et nulle part ailleurs.',
  ],
});
