import { defineTexts } from '../../core/i18n/texts';

/** Texts of the tab that compares the boat speed with the polar. */
export const performance = defineTexts({
  noPolar: [
    'Choose your boat’s polar in the Route tab to compare her speed with it.',
    'Choisissez la polaire du bateau dans l’onglet Route pour y comparer sa vitesse.',
  ],
  infoBox: [
    'The speed that your boat’s polar gives for each leg in the forecast, compared with the speed through the water that you enter here.',
    'La vitesse que la polaire donne pour chaque étape dans la météo prévue, comparée à la vitesse surface que vous entrez ici.',
  ],
  boatSpeed: ['Boat speed', 'Vitesse surface'],
  slower: ['Slower', 'Moins vite'],
  faster: ['Faster', 'Plus vite'],
  target: ['Target', 'Cible'],
  heel: ['Heel', 'Gîte'],
  heelHint: [
    'Estimated from hull and sails. When it is highlighted, it is time to reef.',
    'Estimée d’après la coque et les voiles. En surbrillance, il est temps de réduire.',
  ],
  bestLeg: ['Best leg: {{leg}}', 'Meilleure étape : {{leg}}'],
  worstLeg: ['Worst leg: {{leg}}', 'Moins bonne étape : {{leg}}'],
  perLeg: ['Leg by leg', 'Étape par étape'],
  leg: ['Leg', 'Étape'],
  motor: ['Motor', 'Moteur'],
  motorHours: ['Under engine {{hours}}', 'Au moteur {{hours}}'],
  unknownHours: ['No forecast {{hours}}', 'Sans prévision {{hours}}'],
  unknown: [
    'No forecast for this passage yet: nothing can be compared.',
    'Pas encore de prévision pour cette traversée : rien à comparer.',
  ],
  allMotoring: [
    'All of it goes under engine: nothing can be compared.',
    'Tout se fait au moteur : rien à comparer.',
  ],
  fetching: ['Fetching the forecast along the way', 'Récupération des prévisions sur la route'],
  poor: ['Poor', 'Faible'],
  belowTarget: ['Below target', 'Sous la cible'],
  good: ['Good', 'Bon'],
  onTarget: ['On target', 'Dans la cible'],
  aboveTarget: ['Above target', 'Au-dessus de la cible'],
});
