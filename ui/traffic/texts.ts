/*
 * Holds the words for ships, beacons, settings and alarms, grouped by where they appear. An entry
 * is a pair, English first and French second. Names in double braces are filled in from the values
 * given at lookup, so they must be spelt alike in both languages and in the calling code. Texts
 * can be nested: distress.place with range 1.4 and bearing 180° gives "1.4 NM off, bearing 180°",
 * which then becomes the place in distress.heard and distress.told. Where the wording depends on a
 * number, as in collision.others, the entry has the forms one and other, and the caller passes
 * count.
 */
import { defineTexts } from '../core/i18n/texts';

/** Types of ships and of distress beacons. */
export const vesselTypes = defineTexts({
  cargo: ['Cargo', 'Cargo'],
  tanker: ['Tanker', 'Pétrolier'],
  passenger: ['Passenger', 'Passagers'],
  sailing: ['Sailing', 'Voilier'],
  fishing: ['Fishing', 'Pêche'],
  highSpeed: ['HSC', 'NGV'],
  pilot: ['Pilot/SAR', 'Pilote/SAR'],
  other: ['Other', 'Autre'],
  searchTransmitter: ['Distress: search transmitter (SART)', 'Détresse : transpondeur de recherche (SART)'],
  manOverboard: ['Distress: person in the water', 'Détresse : personne à la mer'],
  emergencyBeacon: ['Distress: emergency beacon (EPIRB)', 'Détresse : balise de détresse (EPIRB)'],
  beaconTest: ['Beacon test, no distress', 'Essai de balise, pas une détresse'],
});

/** The AIS layer and the tooltips of ships. */
export const ais = defineTexts({
  layer: ['AIS', 'AIS'],
  layerTooltip: [
    'Ships nearby, from the boat’s own AIS receiver (Signal K) or an online AIS service',
    'Navires alentour : récepteur AIS du bord (Signal K) ou service AIS en ligne',
  ],
  unknown: ['Unknown', 'Inconnu'],
  live: ['LIVE', 'EN DIRECT'],
  secondsAgo: ['{{count}}s ago', 'il y a {{count}} s'],
  minutesAgo: ['{{count}}m ago', 'il y a {{count}} min'],
  noSource: [
    'No AIS source: enter the boat’s Signal K server in the settings, under Services, Boat',
    'Aucune source AIS : indiquez le serveur Signal K du bord dans les réglages, sous Services, Bateau',
  ],
  signalKLost: ['The boat’s Signal K server doesn’t answer', 'Le serveur Signal K du bord ne répond pas'],
  feedLost: [
    'No ships from the online AIS service: {{reason}}',
    'Aucun navire du service AIS en ligne : {{reason}}',
  ],
  connecting: ['Connecting to the AIS service', 'Connexion au service AIS'],
  nobodyHeard: ['No ship heard in the last 10 minutes', 'Aucun navire entendu depuis 10 minutes'],
});

/**
 * Labels, placeholders and help for the three fields that feature.tsx registers, which all use the
 * same section text. The help for the endpoint tells the sailor that it is used when no WebSocket
 * key is set, so it has to be changed along with any change to which source goes first. Browsers
 * aren't offered the stream key, and there the endpoint and the boat's own MMSI are the only two
 * of these fields. A placeholder that needs no translation is still given twice, since an entry is
 * a pair.
 */
export const settings = defineTexts({
  section: ['AIS Vessel Traffic', 'Trafic AIS'],
  streamKey: ['AISstream API Key (real-time)', 'Clé API AISstream (temps réel)'],
  streamKeyPlaceholder: ['Your AISstream API key', 'Votre clé API AISstream'],
  streamKeyHelp: [
    'Free API key from AISstream — enables real-time AIS via WebSocket with vessel trails. It covers coastal waters only',
    'Clé API gratuite depuis AISstream — active l’AIS temps réel via WebSocket avec trajectoires. Ne couvre que les eaux côtières',
  ],
  ownMmsi: ['Own MMSI', 'MMSI du bord'],
  ownMmsiHelp: [
    'The MMSI of the boat’s own transponder, so that it isn’t taken for another ship',
    'Le MMSI du transpondeur du bord, pour qu’il ne soit pas pris pour un autre navire',
  ],
  endpoint: ['AIS API Endpoint (polling fallback)', 'Endpoint API AIS (polling, fallback)'],
  endpointPlaceholder: ['https://example.org/vessels', 'https://example.org/vessels'],
  endpointHelp: [
    'JSON API returning vessel positions — used when no WebSocket key is set',
    'API JSON retournant les positions des navires — utilisé si pas de clé WebSocket',
  ],
});

/** The alarm for distress beacons. */
export const distress = defineTexts({
  layer: ['Distress beacons', 'Balises de détresse'],
  notification: ['Brivanta — Distress', 'Brivanta — Détresse'],
  told: ['{{what}}: {{place}}', '{{what}} : {{place}}'],
  heard: ['{{what}}, {{place}}', '{{what}}, {{place}}'],
  place: ['{{range}} NM off, bearing {{bearing}}', 'à {{range}} NM, relèvement {{bearing}}'],
});

/** The collision watch and its alarms. */
export const collision = defineTexts({
  layer: ['CPA/TCPA', 'CPA/TCPA'],
  layerTooltip: [
    'Closest point of approach & time to CPA for AIS targets (red < 0.5 NM)',
    'Point de passage au plus près et délai pour les cibles AIS (rouge < 0,5 NM)',
  ],
  layerHint: [
    'Watches 40 NM round the boat, whatever the chart shows. Needs AIS and the boat’s position, course and speed',
    'Veille sur 40 NM autour du bateau, quoi que montre la carte. Requiert l’AIS et la position, la route et la vitesse du bateau',
  ],
  notification: ['Brivanta — Collision Alarm', 'Brivanta — Alarme anti-abordage'],
  comesNear: ['{{name}}: {{cpa}} NM in {{tcpa}} min', '{{name}} : {{cpa}} NM dans {{tcpa}} min'],
  watchNotification: ['Brivanta — Collision Watch', 'Brivanta — Veille anti-abordage'],
  blindReason: ['{{reason}}', '{{reason}}'],
  none: ['No collision watch', 'Pas de veille anti-abordage'],
  blind: ['No collision watch: {{reason}}', 'Pas de veille anti-abordage : {{reason}}'],
  isOff: [
    'Ships are near, but the watch is switched off',
    'Des navires sont proches, mais la veille est arrêtée',
  ],
  notWatched: [
    'No collision watch from {{from}} to {{to}}: the computer was asleep, or the clock was changed.',
    'Pas de veille anti-abordage de {{from}} à {{to}} : ordinateur endormi ou heure modifiée.',
  ],
  noPosition: ['the boat’s position is unknown', 'position du bateau inconnue'],
  noSpeed: ['the boat’s speed is unknown', 'vitesse du bateau inconnue'],
  atAnchor: ['the boat is at anchor', 'le bateau est au mouillage'],
  tooSlow: [
    'the boat makes less than 0.5 kts, as in a harbour',
    'le bateau fait moins de 0,5 kts, comme au port',
  ],
  noCourse: ['the boat’s course is unknown', 'route du bateau inconnue'],
  noShips: ['no AIS source is connected', 'aucune source AIS connectée'],
  fellSilent: [
    'a ship must be near, but AIS receives nothing: check the receiver and its aerial',
    'un navire doit être proche, mais l’AIS ne reçoit rien : vérifiez le récepteur et son antenne',
  ],
  onlyOwnHeard: [
    'AIS has received only the boat’s own transponder in the last hour',
    'depuis une heure, l’AIS ne reçoit que le transpondeur du bord',
  ],
  nothingHeard: [
    'nothing received by AIS near the boat in the last hour',
    'rien reçu par l’AIS près du bateau depuis une heure',
  ],
  danger: [
    'Collision risk: {{name}}, {{range}} NM off, bearing {{bearing}}, passes {{passing}} in {{tcpa}} min. {{advice}}',
    'Risque d’abordage : {{name}}, à {{range}} NM, relèvement {{bearing}}, passe {{passing}} dans {{tcpa}} min. {{advice}}',
  ],
  unheard: [
    '{{name}}: no AIS signal for {{age}} min. Estimated {{range}} NM off, bearing {{bearing}}, passes {{passing}} in {{tcpa}} min',
    '{{name}} : aucun signal AIS depuis {{age}} min. Estimé à {{range}} NM, relèvement {{bearing}}, passe {{passing}} dans {{tcpa}} min',
  ],
  hide: ['Hide', 'Masquer'],
  others: {
    one: ['+{{count}} more', '+{{count}} autre'],
    other: ['+{{count}} more', '+{{count}} autres'],
  },
  silence: ['Silence alarm', 'Couper l’alarme'],
  show: ['Show', 'Montrer'],
  isOwn: ['This is my boat', 'C’est mon bateau'],
  adopted: [
    'MMSI {{mmsi}} is now set as your boat’s own',
    'Le MMSI {{mmsi}} est maintenant celui de votre bateau',
  ],
  watch: ['Collision watch', 'Veille anti-abordage'],
});
