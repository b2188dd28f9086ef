import { defineTexts } from '../../core/i18n/texts';

export const groundingPanel = defineTexts({
  title: ['Grounding watch', "Veille d'échouement"],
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
  statusAnchored: ['Not aground: the anchor watch holds', 'Pas échoué : la veille au mouillage tient'],
  loadingPlan: ['Working out the tide', 'Calcul de la marée'],
  noTides: [
    'No tide data here: nobody can say when the boat floats again.',
    'Pas de données de marée ici : impossible de dire quand le bateau flottera.',
  ],
  tideFailed: [
    'The tide service doesn’t answer: nobody can say yet when the boat floats again.',
    'Le service de marée ne répond pas : impossible de dire encore quand le bateau flottera.',
  ],
  currentTide: ['Tide now', 'Marée actuelle'],
  rising: ['rising', 'monte'],
  falling: ['falling', 'descend'],
  required: ['Needed', 'Nécessaire'],
  goal: [
    'The height at which the boat stopped, and {{margin}} m more.',
    "La hauteur à laquelle le bateau s'est arrêté, plus {{margin}} m.",
  ],
  refloatWindow: ['The boat may float', 'Le bateau peut flotter'],
  refloatAt: ['from {{time}} (+{{in}})', 'à partir de {{time}} (+{{in}})'],
  refloatAbout: ['from about {{time}} (+{{in}})', 'à partir de {{time}} environ (+{{in}})'],
  windowEnds: ['until {{time}}, for {{duration}}', "jusqu'à {{time}}, pendant {{duration}}"],
  noWindow: [
    'The tide doesn’t reach that height within 24 h',
    "La marée n'atteint pas cette hauteur en 24 h",
  ],
  noWindowHint: [
    'Lighten the boat, or wait for higher tides.',
    'Allégez le bateau, ou attendez de plus grandes marées.',
  ],
  nextHighTide: ['Next high water {{time}} · {{height}} m', 'Prochaine pleine mer {{time}} · {{height}} m'],
  station: ['Tide at {{name}}, {{nm}} NM away', 'Marée : {{name}}, à {{nm}} NM'],
  elsewhere: ['About the tide at {{name}}, {{nm}} NM away', 'Marée approchée : {{name}}, à {{nm}} NM'],
  safetyMargin: ['Margin', 'Marge'],
  dismiss: ['Not aground', 'Pas échoué'],
  enableDetection: ['Watch for a grounding', "Surveiller l'échouement"],
});
