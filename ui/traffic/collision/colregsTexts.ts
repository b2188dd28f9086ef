import { defineTexts } from '../../core/i18n/texts';

/** Rules of the collision regulations, and the advice that follows from them. */
export const colregs = defineTexts({
  rule13: ['Rule 13', 'Règle 13'],
  rule14: ['Rule 14', 'Règle 14'],
  rule15: ['Rule 15', 'Règle 15'],
  rule17: ['Rule 17', 'Règle 17'],
  rule18: ['Rule 18', 'Règle 18'],
  toStarboard: ['Alter course to starboard', 'Venir sur tribord'],
  keepClearOfOvertaken: [
    'Keep clear of the vessel being overtaken',
    'S’écarter de la route du navire rattrapé',
  ],
  maintain: ['Maintain course and speed', 'Maintenir cap et vitesse'],
  giveWay: [
    'Alter course to starboard or reduce speed — avoid crossing ahead',
    'Venir sur tribord ou ralentir — éviter de passer devant',
  ],
  slower: ['Reduce speed', 'Ralentir'],
  standOn: ['Maintain course and speed (stand-on vessel)', 'Maintenir cap et vitesse (navire privilégié)'],
  keepClear: ['Keep clear', 'S’écarter de sa route'],
  actAhead: [
    'The other doesn’t give way: act yourself. It is ahead',
    'L’autre ne s’écarte pas : manœuvrez vous-même. Il est devant',
  ],
  actToStarboard: [
    'The other doesn’t give way: act yourself. It is to starboard',
    'L’autre ne s’écarte pas : manœuvrez vous-même. Il est sur tribord',
  ],
  actAstern: [
    'The other doesn’t give way: act yourself. It is astern',
    'L’autre ne s’écarte pas : manœuvrez vous-même. Il est derrière',
  ],
  actToPort: [
    'The other doesn’t give way: act yourself. It is to port',
    'L’autre ne s’écarte pas : manœuvrez vous-même. Il est sur bâbord',
  ],
  lyingStill: ['Ship lying still ahead: keep clear', 'Navire immobile devant : s’en écarter'],
  actYourself: [
    'The vessel that should keep clear comes too close',
    'Le navire qui devrait s’écarter approche trop',
  ],
  headOn: [
    'Head-on situation — both vessels alter to starboard',
    'Routes opposées — les deux navires viennent sur tribord',
  ],
  overtaking: ['Overtaking — own vessel must keep clear', 'Rattrapant — notre navire doit s’écarter'],
  beingOvertaken: ['Being overtaken — maintain course and speed', 'Rattrapé — maintenir cap et vitesse'],
  crossingGiveWay: [
    'Crossing — target on starboard, own vessel gives way',
    'Routes qui se croisent — navire sur tribord, le nôtre s’écarte',
  ],
  crossingStandOn: [
    'Crossing — target on port, own vessel stands on',
    'Routes qui se croisent — navire sur bâbord, le nôtre est privilégié',
  ],
  lessAble: [
    'The other vessel is sailing, fishing or can’t manoeuvre freely',
    'L’autre navire est à la voile, en pêche ou manœuvre difficilement',
  ],
  perhapsLessAble: [
    'Type of vessel still unknown: it may be unable to keep clear',
    'Type de navire encore inconnu : il ne peut peut-être pas s’écarter',
  ],
  underEngineAdvice: ['Under engine: {{action}}', 'Au moteur : {{action}}'],
  engineAdvice: ['Between vessels under engine: {{action}}', 'Entre navires à moteur : {{action}}'],
  passes: ['Passes {{passing}}', 'Passe {{passing}}'],
  forEngine: [
    'For a vessel under engine, in sight of the other',
    'Pour un navire à moteur, en vue de l’autre',
  ],
  underEngine: [
    'Between vessels under engine, in sight of one another',
    'Entre navires à moteur, en vue l’un de l’autre',
  ],
});

/** How a ship will pass the boat. */
export const passing = defineTexts({
  near: ['at {{cpa}} NM', 'à {{cpa}} NM'],
  ahead: ['{{cpa}} NM ahead', 'à {{cpa}} NM devant'],
  toStarboard: ['{{cpa}} NM to starboard', 'à {{cpa}} NM sur tribord'],
  astern: ['{{cpa}} NM astern', 'à {{cpa}} NM derrière'],
  toPort: ['{{cpa}} NM to port', 'à {{cpa}} NM sur bâbord'],
});
