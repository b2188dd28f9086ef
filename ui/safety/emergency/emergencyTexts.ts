/*
 * Holds the labels, hints and warnings of the emergency navigation panel, and the questions its
 * assistant suggests. An entry written out here is a pair, English first and French second, and
 * the search test relies on that order when it picks the pattern for each question. Names in
 * double braces are placeholders for computed values, so both languages of an entry must keep the
 * same names. Some texts state limits that code elsewhere applies, and the two must change
 * together: the equinox message goes with `MIN_DECLINATION_DEG`, and the end of the magnetic model
 * with `OUTDATED_MS`.
 */
import { defineTexts } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';

/**
 * The numbers in these texts follow from the geometry. The sun moves 15° an hour, so a minute
 * makes 15 / 60 = 0.25° of longitude. A current of 1 kt across 6 kts turns the course by atan(1/6)
 * = 9.5°, given as about 10°. A compass that reads too high has a westerly error: 188° for a true
 * 180° is 8° W. The range formula takes feet: 2.5 m and 30 m are 8.2 and 98.4 ft, which gives 1.17
 * × (2.86 + 9.92) = 14.96 NM. French texts write the decimal comma, also in the fixed zero of
 * `noError`.
 */
export const emergency = defineTexts({
  title: ['Emergency Navigation', 'Navigation d’urgence'],
  subtitle: [
    'Direction and position from sun, stars and a watch, as in the handbook.',
    'Direction et position par le soleil, les étoiles et une montre, comme dans le manuel.',
  ],
  source: [
    'Help and answers come from Brivanta’s own handbook on finding the way without instruments.',
    'L’aide et les réponses viennent du manuel de Brivanta sur la navigation sans instruments.',
  ],
  expandAll: ['Expand all', 'Tout déplier'],
  collapseAll: ['Collapse all', 'Tout replier'],
  showHelp: ['How to use', 'Mode d’emploi'],
  hideHelp: ['Hide help', 'Masquer l’aide'],
  forBoat: ['Calculated for the boat’s position', 'Calculé pour la position du bateau'],
  withoutFix: [
    '(without a fix, it may be {{miles}} miles off)',
    '(sans point GPS, elle peut être fausse de {{miles}} milles)',
  ],
  forChart: [
    'The boat’s position is unknown: calculated for the middle of the chart. Move the chart to where you think you are.',
    'Position du bateau inconnue : calculé pour le centre de la carte. Placez la carte là où vous pensez être.',
  ],

  sunCompass: ['Sun Compass', 'Compas solaire'],
  sunAzimuth: ['Sun bears (true)', 'Azimut du soleil (vrai)'],
  sunAltitude: ['Height above the horizon', 'Hauteur sur l’horizon'],
  declination: ['Declination', 'Déclinaison'],
  eot: ['Equation of time', 'Équation du temps'],
  lanUTC: ['Local noon (UTC)', 'Midi vrai (UTC)'],
  lanLocal: ['Local noon (this computer)', 'Midi vrai (cet ordinateur)'],
  sunriseBearing: ['Sun rises at', 'Le soleil se lève au'],
  sunsetBearing: ['Sun sets at', 'Le soleil se couche au'],
  amplitude: ['Amplitude from east and west', 'Amplitude depuis l’est et l’ouest'],
  sunrise: ['Sunrise', 'Lever'],
  sunset: ['Sunset', 'Coucher'],
  dayLength: ['Length of the day', 'Durée du jour'],
  horizon: ['Horizon from 2.5 m', 'Horizon depuis 2,5 m'],

  compassCheck: ['Compass Check', 'Contrôle du compas'],
  compassBearing: ['The compass shows the sun at', 'Le compas donne le soleil au'],
  variation: ['Variation (east +, west −)', 'Déclinaison magnétique (est +, ouest −)'],
  wmmVariation: ['WMM2025', 'WMM2025'],
  wmmDip: ['dip', 'inclinaison'],
  wmmApply: ['Use', 'Utiliser'],
  wmmOutdated: [
    'The magnetic model was valid until the end of 2029: the variation may be off by a degree or more. Take it from a recent chart.',
    'Le modèle magnétique n’était valable que jusqu’à fin 2029 : la déclinaison peut être fausse d’un degré ou plus. Prenez celle d’une carte récente.',
  ],
  sunTrueBearing: ['The sun bears (true)', 'Azimut vrai du soleil'],
  compassError: ['Total error', 'Variation totale du compas'],
  deviation: ['Deviation', 'Déviation'],
  tooHigh: ['{{size}}° W (reads {{size}}° too high)', '{{size}}° O (indique {{size}}° de trop)'],
  tooLow: ['{{size}}° E (reads {{size}}° too low)', '{{size}}° E (indique {{size}}° de moins)'],
  noError: ['0.0°', '0,0°'],
  bearingDoubt: [
    'If you are 60 miles from the place above, this bearing can be off by {{degrees}}°.',
    'Si vous êtes à 60 milles du lieu indiqué en haut, cet azimut peut être faux de {{degrees}}°.',
  ],
  sunTooHigh: ['Wait until the sun stands lower.', 'Attendez que le soleil soit plus bas.'],
  sunIsDown: [
    'The sun is below the horizon there now: there is nothing to check against.',
    'Le soleil est sous l’horizon à cet endroit : aucun contrôle possible.',
  ],

  latitude: ['Latitude Calculator', 'Calcul de latitude'],
  lat_noon: ['Noon Sun', 'Soleil à midi'],
  lat_polaris: ['Polaris', 'Polaire'],
  lat_dayLength: ['Day Length', 'Durée du jour'],
  noonHint: [
    'Measure the sun’s greatest height, at local noon (about {{time}} UTC), and see to which side it stands.',
    'Mesurez la plus grande hauteur du soleil, au midi vrai (vers {{time}} UTC), et voyez de quel côté il est.',
  ],
  noonAlt: ['Greatest height', 'Plus grande hauteur'],
  hemisphere: ['Sun is to', 'Soleil vers'],
  declinationToday: ['Declination at that noon', 'Déclinaison à ce midi'],
  polarisHint: [
    'Measure the height of Polaris above the horizon. North of the equator only.',
    'Mesurez la hauteur de la Polaire sur l’horizon. Seulement au nord de l’équateur.',
  ],
  polarisAlt: ['Height of Polaris', 'Hauteur de la Polaire'],
  polarisOff: [
    'Polaris stands up to 0.7° from the pole: the latitude can be off by as much.',
    'La Polaire est à 0,7° du pôle au plus : la latitude peut être fausse d’autant.',
  ],
  dayLengthHint: [
    'Time from the first sight of the sun’s upper edge in the morning to the last in the evening.',
    'Durée entre la première apparition du bord supérieur du soleil le matin et la dernière le soir.',
  ],
  observedDayLength: ['Length of the day', 'Durée du jour'],
  equinox: [
    'No result: within ten days of an equinox the day is equally long at all latitudes. Use the noon sun or Polaris.',
    'Aucun résultat : à moins de dix jours d’un équinoxe, le jour a la même durée à toutes les latitudes. Utilisez le soleil à midi ou la Polaire.',
  ],
  latitudePerMinute: [
    'One minute more or less makes {{degrees}}° of latitude.',
    'Une minute de plus ou de moins fait {{degrees}}° de latitude.',
  ],
  calculatedLat: ['Calculated latitude', 'Latitude calculée'],

  longitude: ['Longitude Calculator', 'Calcul de longitude'],
  longitudeHint: [
    'The UTC time at which the sun stood highest gives the longitude.',
    'L’heure UTC à laquelle le soleil était le plus haut donne la longitude.',
  ],
  lanObservedUTC: ['Sun was highest at', 'Soleil au plus haut à'],
  hours: ['Hours', 'Heures'],
  minutes: ['Minutes', 'Minutes'],
  eotToday: ['Equation of time', 'Équation du temps'],
  longitudePerMinute: [
    'One minute more or less makes a quarter of a degree.',
    'Une minute de plus ou de moins fait un quart de degré.',
  ],
  calculatedLng: ['Calculated longitude', 'Longitude calculée'],

  visibleRange: ['Visible Range', 'Portée visible'],
  eyeHeight: ['Height of eye', 'Hauteur de l’œil'],
  objectHeight: ['Height of the object', 'Hauteur de l’objet'],
  horizonDist: ['Distance to the horizon', 'Distance de l’horizon'],
  geoRange: ['The object shows from', 'L’objet est visible à'],
  visibleRangeFormula: [
    'D = 1.17 × (√h_eye + √h_obj) NM (heights in feet)',
    'D = 1,17 × (√h_œil + √h_objet) NM (hauteurs en pieds)',
  ],

  drErrors: ['DR Errors & Leeway', 'Erreurs d’estime et dérive'],
  courseErrorInput: ['Course error', 'Erreur de cap'],
  distanceTraveled: ['Distance sailed', 'Distance parcourue'],
  offTrack: ['Off track by', 'Écart de route'],
  leeway: ['Leeway', 'Dérive due au vent'],
  windSpeedInput: weatherNames.wind,
  boatSpeedInput: ['Boat speed', 'Vitesse du bateau'],
  estimatedLeeway: ['Estimated leeway', 'Dérive estimée'],
  leewayCloseHauled: [
    'To windward it is often 5°, in a rough sea 10° and more: measure it.',
    'Au près, elle est souvent de 5°, par mer formée de 10° et plus : mesurez-la.',
  ],
  currentSet: ['Current on the beam', 'Courant de travers'],
  beamCurrent: weatherNames.current,
  setAngle: ['Turns the course by', 'Dévie la route de'],
  currentRule: [
    'Rule: 1 kt beam current at 6 kts ≈ 10° off course',
    'Règle : 1 nœud de courant de travers à 6 nœuds ≈ 10° d’écart',
  ],

  aiAssistant: ['Emergency AI Assistant', 'Assistant IA d’urgence'],
  aiHint: [
    'Answers are based on passages of the handbook, shown below them. Without a language model, you see only the passages.',
    'Chaque réponse s’appuie sur des passages du manuel, affichés dessous. Sans modèle de langage, vous ne voyez que ces passages.',
  ],
  ragOnline: ['The handbook is available', 'Le manuel est disponible'],
  ragOffline: [
    'Handbook search is off: answers come from the built-in handbook, without your own files',
    'La recherche dans le manuel est arrêtée : seul le manuel intégré est consulté, pas vos fichiers',
  ],
  ragChecking: ['Opening the handbook…', 'Ouverture du manuel…'],
  aiPlaceholder: ['Describe your situation…', 'Décrivez votre situation…'],
  nearestPorts: ['Nearest known ports', 'Ports connus les plus proches'],
  nearestPort: [
    '{{name}}: course {{bearing}} true, {{miles}} NM',
    '{{name}} : cap vrai {{bearing}}, {{miles}} NM',
  ],
  portsFrom: [
    'Nearest port and course from {{place}}, in a straight line, land may lie between:',
    'Port le plus proche et cap à suivre depuis {{place}}, en ligne droite, une terre peut être entre les deux :',
  ],
});

/** Questions that the assistant suggests. */
export const starters = defineTexts({
  position: ['My GPS is dead, how do I find my position?', 'Mon GPS est mort, comment trouver ma position ?'],
  compass: ['How do I check my compass with the sun?', 'Comment vérifier mon compas avec le soleil ?'],
  island: ['I see an island, how far away is it?', 'Je vois une île, comment estimer la distance ?'],
  port: ['What course to the nearest port?', 'Quel cap suivre vers le port le plus proche ?'],
});
