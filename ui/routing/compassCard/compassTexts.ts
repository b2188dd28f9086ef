import { defineTexts } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';

/** Texts of the card that shows the planned boat from above. */
export const compass = defineTexts({
  label: [
    'The boat on the planned passage, seen from above',
    'Le bateau sur la traversée prévue, vu de dessus',
  ],
  planned: ['Planned for {{time}}', 'Prévu pour {{time}}'],
  speed: ['Speed', 'Vitesse'],
  course: ['Course', 'Route'],
  toGo: ['To go', 'Restant'],
  wind: weatherNames.wind,
  waves: weatherNames.waves,
  current: weatherNames.current,
  unknown: ['unknown', 'inconnu'],
  unknownWaves: ['unknown', 'inconnues'],
  none: ['none', 'nul'],
  fair: ['fair', 'portant'],
  foul: ['foul', 'contraire'],
  cross: ['cross', 'traversier'],
  from: ['{{value}} from {{angle}}°', '{{value}} du {{angle}}°'],
  before: ['Not under way yet: she leaves {{time}}', 'Pas encore partie : départ {{time}}'],
  arrived: ['Arrived {{time}}', 'Arrivée {{time}}'],
  assumed: ['No forecast here: at the planned speed', 'Sans prévision ici : à la vitesse prévue'],
  waiting: ['Waiting', 'En attente'],
  shownLeg: ['Chosen leg', 'Étape choisie'],
});
