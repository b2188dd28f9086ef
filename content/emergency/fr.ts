/*
 * French texts for finding direction and position without instruments: paragraphs of instructions
 * by method, and one caption for each drawing. The English object gives the type, which makes a
 * missing or misspelt key a compile error. It doesn’t count paragraphs, because each method is a
 * plain list of strings there: a paragraph left out here goes unnoticed. Keep them in the order of
 * the English ones, as each list moves from one way of measuring to the next. Some say “indiqué
 * ici” and make sense only beside the computed bearing or distance.
 */
import type { emergencyHelp as english } from './en';

/**
 * “Variation” is a false friend: in French it is the total compass error, while the English
 * “variation” is “déclinaison magnétique”. With 5° west in total, a true course of 90° is steered
 * as 95°; if 3° west of that is magnetic, 2° west of deviation remains. The figures for the stick
 * are tangents: 1 m of stick and 1.73 m of shadow give 0.58, so 30°. Two degrees sailed west
 * lengthen the day by 8 minutes, to be taken off. One minute of time is 15 miles on the equator,
 * but half of that at 60° of latitude.
 */
export const emergencyHelp: typeof english = {
  howTo: {
    sun: [
      'Le soleil est en ce moment à l’azimut indiqué ici. Étrave vers lui, c’est votre cap. Pour un autre cap, tournez de la différence, vers la droite s’il est plus grand. Relisez l’azimut toutes les dix minutes : il change, surtout autour de midi.',
      'Au midi vrai, le soleil est exactement au sud ou au nord. À son lever et à son coucher, il est aux deux azimuts indiqués.',
      'Sans ce programme : la pointe de l’ombre d’un bâton va d’ouest en est, et l’ombre la plus courte est exactement nord-sud. Au nord des tropiques elle pointe vers le nord, au sud des tropiques vers le sud.',
    ],
    compass: [
      'Gardez le cap que vous suivez et relevez le soleil par-dessus le compas, de préférence quand il est bas. Ne le regardez jamais en face : tenez une tige fine droite au-dessus du centre de la rose. Son ombre tombe à l’opposé du soleil : tournez de 180° ce qu’elle indique.',
      'La variation totale sert à gouverner : ajoutez-la au cap vrai si elle est ouest, retranchez-la si elle est est, et vous avez le cap au compas. Ce qu’il en reste après la déclinaison magnétique est la déviation, due au fer du bord. Elle change avec le cap.',
      'Pas de soleil ? Par temps calme, jetez un objet qui flotte, éloignez-vous tout droit au moteur, puis remettez l’étrave vers lui. Si le compas n’indique pas le cap opposé, il a une déviation : votre cap magnétique à l’aller était à mi-chemin entre la première lecture et l’opposé de la seconde. Cela ne révèle pas un compas monté de travers.',
    ],
    lat: [
      'Soleil à midi : commencez bien avant, mesurez la hauteur plusieurs fois et gardez la plus grande. Au sextant, sur le bord inférieur du soleil, ajoutez 0,2°.',
      'Ne regardez jamais le soleil, servez-vous d’une ombre : dressez un bâton sur une planche horizontale et divisez sa hauteur par la longueur de l’ombre. 0,27 signifie 15°, 0,58 30°, 0,84 40°, 1,00 45°, 1,19 50°, 1,73 60°, 2,75 70°, 5,67 80°.',
      'Polaire : sa hauteur sur l’horizon est la latitude. À bout de bras, un poing fait environ 10°, un petit doigt environ 1°.',
      'Durée du jour : notez l’heure à laquelle le bord supérieur du soleil apparaît le matin, et celle à laquelle il disparaît le soir, sur un horizon net. Un bateau qui va vers l’ouest a un jour plus long : ôtez 4 minutes par degré de longitude parcouru vers l’ouest, ajoutez-en autant vers l’est.',
      'La Croix du Sud donne le sud, pas la latitude. Les deux étoiles brillantes à côté d’elle la distinguent de la Fausse Croix.',
    ],
    lng: [
      'À midi, le soleil semble immobile. Notez l’heure à une hauteur le matin, puis quand il est redescendu à la même hauteur l’après-midi : midi est au milieu. Aller au nord ou au sud entre-temps le décale de deux minutes et plus : mettez à la cape, ou gouvernez à l’est ou à l’ouest.',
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
    solarTime:
      'Montre à l’heure solaire locale. Au nord des tropiques : petite aiguille vers le soleil, le sud est à mi-chemin du 12. Au sud des tropiques : le 12 vers le soleil, le nord est à mi-chemin de la petite aiguille',
    shadowTip: 'La pointe de l’ombre va vers l’est : elle indique l’est',
    compassCheck: 'Contrôler le compas en s’éloignant d’un objet flottant, puis en revenant',
    compassCard: 'Rose de fortune en papier, avec une épingle dont l’ombre montre le soleil',
    handAngles: 'Angles à bout de bras : petit doigt 1°, poing 10°, main ouverte 20°',
    findPolaris: 'Trouver la Polaire : 5 fois la distance des gardes de la Grande Ourse',
    southernCross:
      'Croix du Sud : prolongez son grand axe de 4 fois et demie au-delà du pied. Le sud est juste en dessous de ce point, sur l’horizon',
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
