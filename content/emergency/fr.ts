import type { emergencyHelp as english } from './en';

export const emergencyHelp: typeof english = {
  howTo: {
    sun: [
      'Tournez le bateau jusqu’à avoir le soleil à l’azimut indiqué ici : l’angle entre l’étrave et le soleil donne alors n’importe quel cap. L’azimut change, surtout autour de midi : relisez-le toutes les dix minutes.',
      'Au midi vrai, le soleil est exactement au sud ou au nord. À son lever et à son coucher, il est aux deux azimuts indiqués.',
      'Sans ce programme : la pointe de l’ombre d’un bâton va d’ouest en est, et l’ombre la plus courte est exactement nord-sud.',
    ],
    compass: [
      'Mettez l’étrave vers le soleil, ou relevez-le par-dessus le compas, de préférence quand il est bas. Protégez vos yeux. Saisissez ce que le compas indique.',
      'Ce qui reste après la déclinaison magnétique est la déviation, due au fer du bord. Elle change avec le cap : contrôlez-la au cap que vous suivez.',
      'Pas de soleil ? Jetez un objet qui flotte, éloignez-vous à un cap et revenez au cap opposé. Si celui-ci ne vous ramène pas, en eau calme, le compas est faux de la moitié de l’écart.',
    ],
    lat: [
      'Soleil à midi : commencez bien avant, mesurez la hauteur plusieurs fois et gardez la plus grande. Ne regardez jamais le soleil : servez-vous d’une ombre, égale au bâton quand il est à 45°.',
      'Polaire : sa hauteur sur l’horizon est la latitude. À bout de bras, un poing fait environ 10°, un petit doigt environ 1°.',
      'Au sud de l’équateur, prenez le soleil à midi. La Croix du Sud donne le sud, pas la latitude.',
    ],
    lng: [
      'À midi, le soleil semble immobile. Notez l’heure à une hauteur le matin, puis quand il est redescendu à la même hauteur l’après-midi : midi est au milieu.',
      'La montre doit être juste, et vous devez savoir son écart avec UTC. Une minute fait un quart de degré, jusqu’à 15 milles.',
    ],
    range: [
      'D’une côte, on voit d’abord le sommet. Si vous connaissez sa hauteur, la distance indiquée ici est celle où il passe l’horizon.',
      'Un nuage immobile pendant que les autres dérivent marque souvent une île encore sous l’horizon.',
    ],
    dr: [
      'Notez chaque heure le cap, la vitesse et l’heure. 6° d’erreur font un dixième de la distance : 10 milles sur 100.',
      'Dérive : laissez traîner un fil fin à l’arrière et lisez son angle avec l’axe du bateau.',
      'Tracez la route sur un papier quadrillé et, autour de chaque position, un cercle d’un dixième de la distance depuis la dernière position sûre. Vous pouvez être n’importe où dedans.',
    ],
  },
  captions: {
    sunPath: 'Course du soleil vue des latitudes nord : hauteurs à midi et azimuts du lever et du coucher',
    solarTime: 'Au nord des tropiques : petite aiguille vers le soleil, le sud est à mi-chemin du 12',
    shadowTip: 'La pointe de l’ombre va vers l’est : elle indique l’est',
    compassCheck: 'Contrôler le compas en s’éloignant d’un objet flottant, puis en revenant',
    compassCard: 'Rose de fortune en papier, avec une épingle dont l’ombre montre le soleil',
    handAngles: 'Angles à bout de bras : petit doigt 1°, poing 10°, main ouverte 20°',
    findPolaris: 'Trouver la Polaire : 5 fois la distance des gardes de la Grande Ourse',
    southernCross: 'Croix du Sud : 4 fois et demie sa longueur, puis tout droit vers l’horizon : le sud',
    sunDeclination: 'Déclinaison du soleil au fil de l’année (N 23,4° à S 23,4°)',
    sunGlobe: 'Le point au-dessous du soleil va vers l’ouest de 15° par heure',
    measureLan: 'Midi est au milieu de deux hauteurs égales du soleil',
    visibleRange: 'La portée visible dépend de la hauteur de l’œil et de celle de l’objet',
    cloudCaps: 'Nuage posé sur une île : signe de terre au-delà de l’horizon',
    courseErrors: 'Erreur de cap → écart de route (6° font 10 %)',
    leeway: 'Mesurer la dérive : laisser filer une ligne à l’arrière',
    drPlot: 'Estime de fortune : chaque cercle est l’incertitude de la position',
  },
};
