/** French for the host's own progress and error messages. Messages of the system, of servers and of other programs stay as they are. */
const TRANSLATIONS: readonly (readonly [english: RegExp, french: string])[] = [
  [
    /No room: it takes (\d+) MB, and (\d+) MB can be used/,
    'Place insuffisante : il faut $1 Mo, et $2 Mo sont disponibles',
  ],
  [
    /The network sent a web page instead of the data\. Does it need a login\?/,
    'Le réseau a renvoyé une page web au lieu des données. Faut-il s’y identifier ?',
  ],
  [/The network sent a web page instead of the data/, 'Le réseau a renvoyé une page web au lieu des données'],
  [/The download has stalled/, 'Le téléchargement n’avance plus'],
  [/The connection broke off/, 'La connexion a été coupée'],
  [/Too many redirects/, 'Trop de redirections'],
  [
    /The forecast (\S+) is still incomplete: (\S+) is missing/,
    'La prévision $1 est encore incomplète : il manque $2',
  ],
  [/There are no climate data at (\S+)/, 'Aucune donnée climatique à l’adresse $1'],
  [/Checksum mismatch: .*/, 'le fichier est arrivé endommagé'],
  [/exited unexpectedly/, 'arrêt inattendu'],
  [/no answer within (\d+) s/, 'pas de réponse en $1 s'],
  [/(\S+) is damaged in (.+)/, '$1 est endommagé dans $2'],
  [/(.+) is being converted already/, '$1 est déjà en cours de conversion'],
  [/Another chart is called (.+) already: /, 'Une autre carte s’appelle déjà $1 : '],
  [
    /(\d+) cells are too many for one chart: add them in parts, state by state/,
    '$1 cellules sont trop pour une seule carte : ajoutez-les en plusieurs fois, par région',
  ],
  [/Failed to start conversion: /, 'La conversion n’a pas pu démarrer : '],
  [/Conversion failed \(exit code (.+)\)/, 'La conversion a échoué (code $1)'],
  [/Conversion completed but output file not found/, 'La conversion s’est terminée sans laisser de carte'],
  [/^Downloading (.+)\.\.\.$/, 'Téléchargement de $1...'],
  [/^Extracting \.000 cells\.\.\.$/, 'Extraction des cellules .000...'],
  [/^(\d+\/\d+) cells$/, '$1 cellules'],
  [/^Converting (\d+) cells\.\.\.$/, 'Conversion de $1 cellules...'],
  [/^Reading cell (\d+\/\d+)$/, 'Lecture de la cellule $1'],
  [/^Drawing the chart: (\d+)%$/, 'Dessin de la carte : $1 %'],
  [/^No start handler$/, 'Ce service ne se démarre pas'],
  [/^No stop handler$/, 'Ce service ne s’arrête pas'],
  [/^Refusing to kill PID (.+)$/, 'Refus d’arrêter le processus $1'],
  [
    /^Cannot kill the Brivanta main process from here$/,
    'Le processus principal de Brivanta ne s’arrête pas d’ici',
  ],
  [/^PID (\d+) holds none of Brivanta's ports$/, 'Le processus $1 n’occupe aucun port de Brivanta'],
];

/** Translates the known parts of a message of the host, and keeps the rest. */
export const hostWordsInFrench = (reason: string): string =>
  TRANSLATIONS.reduce((text, [english, french]) => text.replace(english, french), reason);
