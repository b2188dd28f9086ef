/*
 * Holds the wording of the grounding panel and of its tide plan, each as a pair of English and
 * French. The components pass an entry to `t` together with the values for the names in double
 * braces, so those names must agree in both languages and with the calls in `GroundingPanel` and
 * `Refloat`.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * Units written in a text, as in "{{sec}} s" or "{{margin}} m", mean that the caller passes the
 * bare number, while `in` and `duration` arrive already formatted. `{{time}}` is a length of time
 * in `detected`, but a time of day in `refloatAt`, `refloatAbout`, `windowEnds` and
 * `nextHighTide`. `rising` and `falling` are in lower case because they follow a comma: "Tide now,
 * rising". The 24 h in `noWindow` are fixed text and have to match the day ahead that `useTide`
 * requests.
 */
export const groundingPanel = defineTexts({
  title: ['Grounding watch', 'Veille d’échouement'],
  detected: [
    'The boat may be aground: it has stood still for {{time}}.',
    'Le bateau est peut-être échoué : immobile depuis {{time}}.',
  ],
  statusDisabled: ['The watch is off', 'La veille est arrêtée'],
  statusStationary: ['Standing still for {{sec}} s', 'Immobile depuis {{sec}} s'],
  statusMonitoring: ['Watching the boat’s speed', 'Surveillance de la vitesse du bateau'],
  statusUnknown: [
    'The boat’s speed is unknown: nothing is watched',
    'La vitesse du bateau est inconnue : rien n’est surveillé',
  ],
  statusAnchored: [
    'Not aground: at anchor, and the anchor holds',
    'Pas échoué : au mouillage, et l’ancre tient',
  ],
  loadingPlan: ['Working out the tide', 'Calcul de la marée'],
  noTides: [
    'No tide data here: it isn’t known when the boat will float again.',
    'Pas de données de marée ici : impossible de dire quand le bateau flottera.',
  ],
  tideFailed: [
    'The tide service doesn’t answer: it isn’t known yet when the boat will float again.',
    'Le service de marée ne répond pas : impossible de dire encore quand le bateau flottera.',
  ],
  currentTide: ['Tide now', 'Marée actuelle'],
  rising: ['rising', 'monte'],
  falling: ['falling', 'descend'],
  required: ['Needed', 'Nécessaire'],
  goal: [
    'Height of tide when the boat stopped, plus {{margin}} m.',
    'La hauteur à laquelle le bateau s’est arrêté, plus {{margin}} m.',
  ],
  refloatWindow: ['The boat may float', 'Le bateau peut flotter'],
  refloatUnsure: ['The boat may float, not for certain', 'Le bateau flottera peut-être, sans certitude'],
  unsureWhy: [
    'The tide isn’t high enough at every station around you, or none tells the depth here.',
    'La marée ne suffit pas à toutes les stations voisines, ou aucune ne donne la hauteur d’eau ici.',
  ],
  refloatAt: ['from {{time}} (+{{in}})', 'à partir de {{time}} (+{{in}})'],
  refloatAbout: ['from about {{time}} (+{{in}})', 'à partir de {{time}} environ (+{{in}})'],
  windowEnds: ['until {{time}}, for {{duration}}', 'jusqu’à {{time}}, pendant {{duration}}'],
  noWindow: [
    'The tide doesn’t reach that height within 24 h',
    'La marée n’atteint pas cette hauteur en 24 h',
  ],
  noWindowHint: [
    'Lighten the boat, or wait for higher tides.',
    'Allégez le bateau, ou attendez de plus grandes marées.',
  ],
  nextHighTide: ['Next high water {{time}} · {{height}} m', 'Prochaine pleine mer {{time}} · {{height}} m'],
  station: ['Tide at {{name}}, {{nm}} NM away', 'Marée : {{name}}, à {{nm}} NM'],
  elsewhere: ['Approximate: tide at {{name}}, {{nm}} NM away', 'Marée approchée : {{name}}, à {{nm}} NM'],
  safetyMargin: ['Margin', 'Marge'],
  dismiss: ['Not aground', 'Pas échoué'],
  enableDetection: ['Watch for a grounding', 'Surveiller l’échouement'],
});
