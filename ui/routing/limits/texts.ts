import { defineTexts } from '../../core/i18n/texts';

/** Texts of the weather limits and their editor. */
export const limits = defineTexts({
  title: ['Weather limits', 'Limites météo'],
  change: ['Change limits', 'Modifier les limites'],
  done: ['Done', 'Terminé'],
  warn: ['Warning', 'Alerte'],
  danger: ['Danger', 'Danger'],
  never: ['Never', 'Jamais'],
  sea: ['Sea', 'Mer'],
  hint: [
    'No computed route exceeds the “Never” limits. The grey gust limits are derived from the wind limits.',
    'Aucune route calculée ne dépasse les limites « Jamais ». Les limites de rafales en gris découlent de celles du vent.',
  ],
  outOfOrder: [
    'A limit is higher than the next one, so it has no effect. Lower it.',
    'Une limite dépasse la suivante et ne sert donc à rien. Baissez-la.',
  ],
  resetDefaults: ['Reset to defaults', 'Rétablir les valeurs par défaut'],
  modified: ['modified', 'modifié'],
  less: ['Lower: {{limit}}', 'Baisser : {{limit}}'],
  more: ['Raise: {{limit}}', 'Augmenter : {{limit}}'],
  pressureHint: [
    'The default pressure limit counts within 30° of the equator. Your own counts everywhere, and so does a fast fall.',
    'La limite de pression par défaut compte à moins de 30° de l’équateur. La vôtre compte partout, comme une chute rapide.',
  ],
});
