import { defineTexts } from '../../core/i18n/texts';

/** Texts about where a passage begins. */
export const passageStart = defineTexts({
  boat: ['Boat', 'Bateau'],
  fromBoat: [
    'Under way: from where the boat is now.',
    'En route : à partir de la position actuelle du bateau.',
  ],
  fromBerth: [
    'The rest of the route, from where the boat lies.',
    'La suite de la route, à partir de l’escale.',
  ],
  fromEstimate: [
    'No position for {{age}}: from where the boat is probably now.',
    'Position perdue depuis {{age}} : à partir de la position estimée du bateau.',
  ],
  fromUnknown: [
    'The boat’s position is unknown: from the leg that she was last on.',
    'La position du bateau est inconnue : à partir du dernier tronçon où il se trouvait.',
  ],
  fromPlan: [
    'The boat’s position is unknown: from where she should be now if you left as planned.',
    'La position du bateau est inconnue : à partir de l’endroit où il devrait être si vous êtes parti comme prévu.',
  ],
  wholeRoute: [
    'The whole route, also what lies behind the boat.',
    'Toute la route, y compris la partie déjà parcourue.',
  ],
});
