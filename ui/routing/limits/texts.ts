import { defineTexts } from '../../core/i18n/texts';

/** Texts of the weather limits and their editor. */
export const limits = defineTexts({
  title: ['Weather limits', 'Limites météo'],
  change: ['Change limits', 'Modifier les limites'],
  done: ['Done', 'Terminé'],
  warn: ['Warns', 'Prévient'],
  danger: ['Danger', 'Danger'],
  never: ['Never', 'Jamais'],
  sea: ['Sea', 'Mer'],
  hint: [
    'No computed route leads through more than “Never”. For gusts, the grey figures follow from those for wind.',
    'Aucune route calculée ne traverse plus que « Jamais ». Pour les rafales, les chiffres gris découlent de ceux du vent.',
  ],
  outOfOrder: [
    'A limit lies above the next one, so it tells nothing. Lower it.',
    'Une limite dépasse la suivante et ne sert donc à rien. Baissez-la.',
  ],
  resetDefaults: ['Reset to defaults', 'Rétablir les valeurs par défaut'],
  modified: ['modified', 'modifié'],
  less: ['Lower: {{limit}}', 'Baisser : {{limit}}'],
  more: ['Raise: {{limit}}', 'Augmenter : {{limit}}'],
});
