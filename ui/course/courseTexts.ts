/*
 * Holds the wording of four course tools as constants in English and French. An entry is either a
 * pair, English first and French second, or an object with the forms `one` and `other` whose
 * values are such pairs. Components hand an entry to the function they get from `useText`,
 * together with the values for its placeholders in double braces. A placeholder needs the same
 * name in both languages and in the caller's values, so renaming one means changing all three
 * places.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * The keys `upwind`, `downwind`, `fetched`, `none` and `calm` are spelled like the values of
 * `result` that the laylines test expects from `wayToMark`, so a rename on one side has to be
 * matched on the other. These five texts start in lower case because they are fragments:
 * `nextMark` takes such a wording as `{{result}}` in the middle of its own sentence.
 */
export const laylines = defineTexts({
  port: ['Port tack', 'Bâbord amures'],
  stbd: ['Starboard tack', 'Tribord amures'],
  portGybe: ['Port gybe', 'Portant, bâbord amures'],
  stbdGybe: ['Starboard gybe', 'Portant, tribord amures'],
  info: ['Laylines', 'Laylines'],
  layer: ['laylines', 'laylines'],
  upwind: ['Upwind', 'Au près'],
  downwind: ['Downwind', 'Au portant'],
  fetched: ['can be fetched on one tack', 'se fait sur un seul bord'],
  none: ['can’t be sailed to against the current', 'ne peut être atteinte contre le courant'],
  calm: ['too little wind to sail', 'trop peu de vent pour avancer'],
  nextMark: ['the next mark: {{result}}', 'prochaine marque : {{result}}'],
  noCurrent: ['without current', 'sans le courant'],
  wind: ['Wind from', 'Direction du vent'],
  overshoot: ['Overshoot', 'Layline dépassée'],
  sourceBoat: ['Source: Signal K', 'Source : Signal K'],
  sourceFile: ['GRIB', 'GRIB'],
  sourceForecast: ['Source: Open-Meteo forecast', 'Source : prévision Open-Meteo'],
  noWind: {
    one: ['The wind at one mark is unknown', 'Le vent est inconnu à une marque'],
    other: ['The wind at {{count}} marks is unknown', 'Le vent est inconnu à {{count}} marques'],
  },
});

/**
 * The 30 NM in `none` is plain text in both languages and not a placeholder, so it doesn't follow
 * a search distance that is changed in code. In `partly`, the form `one` spells the number out,
 * and only `other` contains `{{count}}`.
 */
export const tideGate = defineTexts({
  favorable: ['Favorable current', 'Courant favorable'],
  adverse: ['Adverse current', 'Courant contraire'],
  cross: ['Cross current', 'Courant traversier'],
  route: ['Route', 'Route'],
  slack: ['Slack water', 'Étale'],
  none: [
    'No tidal stream predictions within 30 NM of the marks',
    'Aucune prédiction de courant de marée à moins de 30 NM des marques',
  ],
  partly: {
    one: ['The tidal stream is unknown at one of the marks', 'Courant de marée inconnu à l’une des marques'],
    other: [
      'The tidal stream is unknown at {{count}} of the marks',
      'Courant de marée inconnu à {{count}} des marques',
    ],
  },
});

/**
 * `help` holds two paragraphs separated by a line break, which whatever shows it has to preserve.
 * The warning that the depths are unchecked stands in `help`, `inLine` and `disclaimer`, because
 * two marks in line give a direction and say nothing about the water along it; a change of wording
 * should keep it in all three. `source` names one chart cell through `{{cell}}`, while `sources`
 * ends at its colon and leaves the rest to the caller.
 */
export const coastalApproach = defineTexts({
  title: ['Coastal approach', 'Approche côtière'],
  subtitle: [
    'Bearings of the marks around a place, from your own chart cells',
    'Relèvements des amers autour d’un lieu, d’après vos propres cellules de cartes',
  ],
  help: [
    'Gives the bearing of each sea mark from a chosen place, to find the way in without GPS.\nWhen you see two marks in line, you are on that line. Nobody has checked the depths there.',
    'Donne le relèvement de chaque amer depuis un lieu choisi, pour trouver l’entrée sans GPS.\nQuand vous voyez deux amers alignés, vous êtes sur leur alignement. Personne n’y a vérifié les fonds.',
  ],
  onChart: ['Show on the chart', 'Afficher sur la carte'],
  enableHint: [
    'Show it on the chart, then click near a harbour',
    'Affichez-le sur la carte, puis cliquez près d’un port',
  ],
  clickMapHint: ['Click the chart near a harbour', 'Cliquez sur la carte près d’un port'],
  center: ['Show', 'Montrer'],
  clear: ['Clear the place', 'Effacer le lieu'],
  radius: ['Radius', 'Rayon'],
  amers: ['Marks', 'Amers'],
  transits: ['In line', 'Alignés'],
  inLine: ['Marks in line, depth unknown', 'Amers alignés, profondeur inconnue'],
  bearing: ['Bearing', 'Relèvement'],
  bearings: ['Bearings', 'Relèvements'],
  bothLit: ['both lit', 'tous deux allumés'],
  disclaimer: [
    'Bearings from the chosen place. Nobody has checked the depths on the way: use the chart.',
    'Relèvements depuis le lieu choisi. Personne n’a vérifié les fonds en chemin : consultez la carte.',
  ],
  sources: ['Source:', 'Source :'],
  source: ['Source: your chart cell {{cell}}', 'Source : votre cellule {{cell}}'],
  noCharts: [
    'Your charts contain no sea marks. Convert official chart cells in the settings, under Charts',
    'Vos cartes ne contiennent aucun amer. Convertissez des cellules officielles dans les réglages, sous Cartes',
  ],
  unread: [
    'Some of your charts can’t be read: marks may be missing',
    'Certaines de vos cartes sont illisibles : des amers peuvent manquer',
  ],
  noMarks: [
    'Your chart cells show no mark within this radius',
    'Vos cellules de cartes ne montrent aucun amer dans ce rayon',
  ],
  light: ['Light', 'Feu'],
  beacon: ['Beacon', 'Tourelle'],
  landmark: ['Landmark', 'Amer'],
  buoy: ['Buoy', 'Bouée'],
});

/**
 * Units are part of these texts: `notReached` and `windEnds` add "h" or "NM" after the
 * placeholder, and the labels `heading` and `horizon` end in their unit. Callers therefore pass
 * bare numbers; a value already formatted with its unit would show it twice. `windEnds` is for a
 * track that has at least one point, `windNever` for one that has none, which is why only the
 * first takes `{{hours}}`.
 */
export const gribEstimate = defineTexts({
  modeFixed: ['Fixed heading', 'Cap fixe'],
  modeChase: ['To destination', 'Vers destination'],
  chaseNeedsRoute: [
    'Needs an active route with a destination',
    'Nécessite une route active avec une destination',
  ],
  clickStart: ['Click the map to set a start point.', 'Cliquez sur la carte pour fixer le départ.'],
  noPolar: [
    'No polar selected — pick a boat polar first.',
    'Aucune polaire sélectionnée — choisissez d’abord une polaire.',
  ],
  noWind: ['No GRIB loaded and no current wind available.', 'Aucun GRIB chargé et vent actuel inconnu.'],
  heading: ['Heading °', 'Cap °'],
  steering: ['Steering', 'Barre'],
  destination: ['destination', 'destination'],
  horizon: ['Horizon h', 'Horizon h'],
  distance: ['Distance', 'Distance'],
  eta: ['ETA', 'ETA'],
  arrival: ['Arrival', 'Arrivée'],
  reached: ['Reached', 'Atteint'],
  notReached: ['Not reached in {{h}}h — {{nm}} NM short', 'Pas atteint en {{h}} h — reste {{nm}} NM'],
  windEnds: [
    'The estimate ends after {{hours}} h: the wind beyond is unknown',
    'L’estime s’arrête après {{hours}} h : le vent au-delà est inconnu',
  ],
  windNever: [
    'The wind at the start point is unknown now',
    'Le vent au point de départ est inconnu à cette heure',
  ],
  sourceGrib: ['Source: loaded GRIB', 'Source : GRIB chargé'],
  sourceStatic: ['Source: current wind (static)', 'Source : vent actuel (constant)'],
  clear: ['Clear', 'Effacer'],
});
