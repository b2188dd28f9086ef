import { defineTexts } from '../../core/i18n/texts';

export const sim = defineTexts({
  title: ['Simulations', 'Simulations'],
});
